#include "app/program.h"

#include <cstdlib>

#include "app/boot.h"
#include "base/dates.h"
#include "core/alert_view_manager.h"
#include "core/preferences.h"
#include "core/testers.h"
#include "engine/device.h"
#include "engine/guard.h"
#include "engine/screen/window.h"
#include "engine/store.h"
#include "platform/ads_stand_in.h"
#include "platform/http.h"
#include "platform/services.h"
#include "platform/share_sheet.h"
#include "platform/stand_ins.h"
#include "policy/rules/experiments.h"

namespace QV {
namespace {

// Gone before a share is counted, which may show words of its own.
void Show_Toast(const std::string& words) {
  constexpr float kSeconds = 2.5f;
  const auto state = FindPreferences();
  if (state && state->qv_alert_view_manager) state->qv_alert_view_manager->Show_Toast(words, kSeconds);
}

// A day less, since the builder's may have begun further east.
std::int64_t Built_On() {
  std::string date = __DATE__;  // "Mar  6 2026"
  if (date[4] == ' ') date[4] = '0';
  const auto day = Policy::ParseDate(date, "MMM dd yyyy");
  return day ? day->DayNumber() - 1 : 0;
}

}  // namespace

int Run_Program(bool for_testers) {
  engine::SetConsole(for_testers);
  engine::Device::Get().development_build = for_testers;
  engine::Device::Get().built_on = Built_On();
  QVTesters::Compiled_On = Policy::AdminPanel::EnabledFor(false, for_testers);
  if (for_testers || std::getenv("JJ2_TEST_ADS")) {
    auto& ads = platform::StandIns::Get().ads;
    ads.exists = ads.drawn = true;
  }
  platform::StandIns::Get().device.browser = platform::OpenInBrowser;
  platform::Services::Get().http = platform::MakeNetwork();  // in place of their stand-ins
  platform::Services::Get().share_sheet = platform::MakeShareSheet(Show_Toast);
  return engine::RunWindow("jj 2", {.store_path = engine::DataFolder() + "/player", .boot = Boot},
                           engine::Picture::Load("Launch/icon"));
}

}  // namespace QV
