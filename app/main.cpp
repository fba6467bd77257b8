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

// Gone before a share is counted, which may show words of its own.
static void Show_Toast(const std::string& words) {
  constexpr float kSeconds = 2.5f;
  const auto state = QV::FindPreferences();
  if (state && state->qv_alert_view_manager) state->qv_alert_view_manager->Show_Toast(words, kSeconds);
}

#ifdef JJ2_DEVELOPMENT_BUILD
constexpr bool kForTesters = true;
#else
constexpr bool kForTesters = false;
#endif

// A day less, since the builder's may have begun further east.
static std::int64_t Built_On() {
  std::string date = __DATE__;  // "Mar  6 2026"
  if (date[4] == ' ') date[4] = '0';
  const auto day = QV::Policy::ParseDate(date, "MMM dd yyyy");
  return day ? day->DayNumber() - 1 : 0;
}

int main() {
  engine::SetConsole(kForTesters);
  engine::Device::Get().development_build = kForTesters;
  engine::Device::Get().built_on = Built_On();
  QV::QVTesters::Compiled_On = QV::Policy::AdminPanel::EnabledFor(false, kForTesters);
  if (kForTesters || std::getenv("JJ2_TEST_ADS")) {
    auto& ads = platform::StandIns::Get().ads;
    ads.exists = ads.drawn = true;
  }
  platform::StandIns::Get().device.browser = platform::OpenInBrowser;
  platform::Services::Get().http = platform::MakeNetwork();  // in place of their stand-ins
  platform::Services::Get().share_sheet = platform::MakeShareSheet(Show_Toast);
  return engine::RunWindow("jj 2", {.store_path = engine::DataFolder() + "/player", .boot = QV::Boot},
                           engine::Picture::Load("Launch/icon"));
}
