#include "social/rate_box.h"

#include "base/numbers.h"
#include "core/build_settings.h"
#include "core/links.h"
#include "engine/device.h"
#include "engine/store.h"
#include "engine/time.h"
#include "platform/http.h"
#include "platform/services.h"
#include "social/rate_box_view.h"
#include "social/rules/rate_box.h"

namespace RX {
namespace {

namespace Build = QV::Build;
using QV::Policy::RateBoxRules, QV::Policy::SaturatingAdd, QV::Policy::Text;

namespace Prefs {
constexpr const char *SessionCount = "RX_RB_SessionCount", *EventCount = "RX_RB_EventCount", *Rated = "RX_RB_Rated",
                     *Postponed = "RX_RB_Postponed", *PostponeTime = "RX_RB_PostponeTime", *OptedOut = "RX_RB_OptedOut",
                     *AppVersion = "RX_RB_AppVersion";
}  // namespace Prefs
constexpr const char* kNoVersion = "-1";

std::int64_t Kept(const char* key) {
  return QV::Policy::ParseLong(engine::Store::Get().get(key).value_or("")).value_or(0);
}
int Count(const char* key) { return QV::Policy::ParseInt(engine::Store::Get().get(key).value_or("")).value_or(0); }
void Keep(const char* key, std::int64_t value) { engine::Store::Get().set(key, Text(value)); }

std::int64_t Now() { return engine::Clock::Utc().ticks / 10'000'000; }  // seconds since the year 1

}  // namespace

void RateBox::OnCreate() {
  if (instance) return object().Destroy();
  instance = this;
  object().Keep();
  if (Updated() && Kept(Prefs::Rated) && showAfterUpdateOnAndroid) ResetPrefs();
  if (Kept(Prefs::Rated) || Kept(Prefs::OptedOut)) object().Destroy();
}

bool RateBox::Updated() {
  const std::string version = engine::Device::Get().app_version;
  const std::string last = engine::Store::Get().get(Prefs::AppVersion).value_or(kNoVersion);
  engine::Store::Get().set(Prefs::AppVersion, version);
  return last != kNoVersion && last != version;
}

// --- launches

void RateBox::OnStart() {
  eventCount = refreshCountEverySession ? 0 : Count(Prefs::EventCount);
  const int launches = SaturatingAdd(Count(Prefs::SessionCount), 1);
  Keep(Prefs::SessionCount, launches);
  if (showOnAlternateSessions && !RateBoxRules::Due(launches, alternateSessionCount)) return;
  if (!showOnAlternateSessions || !requireInternetConnection) return Launch_Display();
  IsNetworkAvailable([launches](RateBox& prompt, bool available) {
    available ? prompt.Launch_Display() : Keep(Prefs::SessionCount, launches - 1);
  });
}

void RateBox::Launch_Display() {
  rightSession = true;
  if (!displayOnLaunch || (Kept(Prefs::Postponed) && Rests())) return;
  Keep(Prefs::Postponed, 0);
  After(delayAfterLaunch * 60, Show);
}

bool RateBox::Rests() const { return RateBoxRules::Rests(Now(), Kept(Prefs::PostponeTime), postponeCooldownInMinutes); }

// --- events

void RateBox::IncreaseEventCount() {
  if (instance) instance->Count_Event();
}

void RateBox::Count_Event() {
  eventCount = SaturatingAdd(eventCount, 1);
  Keep(Prefs::EventCount, eventCount);
  if (!rightSession || !RateBoxRules::Due(eventCount, customEventCount)) return;
  if (!requireInternetConnection) return Show();
  if (Rests()) return;
  IsNetworkAvailable(
      [](RateBox& prompt, bool available) { available ? Show() : Keep(Prefs::EventCount, --prompt.eventCount); });
}

void RateBox::IsNetworkAvailable(std::function<void(RateBox&, bool)> then) {
  platform::HttpRequest request;
  request.url = Build::kReachable;
  platform::Services::Get().http->Send(
      request, [self = engine::Ref(this), then = std::move(then)](const platform::HttpAnswer& answer) {
        if (self) then(*self, answer.ok());
      });
}

// --- the box and its answers

void RateBox::Show() {
  if (instance && !instance->box) instance->SpawnRateBox();
}

void RateBox::SpawnRateBox() {
  RateBoxUI& view = RateBoxUI::Make(rateBoxStyles);
  view.SetUIText(title, message, optOutButton, postponeButton, rateButton);
  box = view.object();
}

void RateBox::Rate(int rating) {
  if (!instance) return;
  if (rating < instance->minRatingToPublish) return instance->Mail(rating);
  Keep(Prefs::Rated, 1);
  QV::Open_Link(std::string(Build::kStore) + "/store/apps/details?id=" + Build::kPackage);
}

void RateBox::Mail(int rating) const {
  const std::string stars = includeGivenRating ? " [" + Text(rating) + " Stars]" : "";
  QV::Open_Link("mailto:" + toEmail + "?subject=" + QV::Escape_Url(subject + stars) + "&body=" + QV::Escape_Url(text));
}

void RateBox::Later() {
  if (!instance) return;
  Keep(Prefs::Postponed, 1);
  Keep(Prefs::PostponeTime, Now());
}

void RateBox::OptOut() {
  if (!instance) return;
  Keep(Prefs::OptedOut, 1);
  instance->object().Destroy();
}

void RateBox::ResetPrefs() {
  for (const char* key : {Prefs::SessionCount, Prefs::EventCount, Prefs::Rated, Prefs::Postponed, Prefs::PostponeTime})
    Keep(key, 0);
}

void RateBox::HardResetPrefs() {
  if (!instance) return;
  ResetPrefs();
  Keep(Prefs::OptedOut, 0);
  engine::Store::Get().set(Prefs::AppVersion, kNoVersion);
}

}  // namespace RX
