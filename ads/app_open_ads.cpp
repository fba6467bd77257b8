/*
 * Keeps an app-open ad loaded and fresh, and shows it, or a house ad in its place, when the
 * policy, daily count and gap allow. Loads come from the first request, a check each minute, a
 * move to the background and retry timers, and all meet in Request_App_Open. Show_App_Open_Ad
 * settles on the paid ad, a house ad or none; each way leads to App_Open_Over, at once or when the
 * ad ends, because the menu may be waiting for it. The stored count and time are written at
 * showing and taken back if the presentation fails.
 */
#include "ads/app_open_ads.h"

#include <algorithm>
#include <limits>

#include "ads/advertising_manager.h"
#include "ads/google_ads_manager.h"
#include "ads/house_ads.h"
#include "base/numbers.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/stored.h"
#include "core/testers.h"
#include "core/today.h"
#include "engine/engine.h"
#include "journal/journey_funnel.h"
#include "policy/rules/ad_policies.h"
#include "policy/rules/policy_decisions.h"
#include "progress/midnight.h"
#include "progress/play_time_manager.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using engine::Guard, Policy::PolicyDecisions, Policy::Text;

constexpr std::string_view kAppOpen = "app_open";
constexpr double kCheckEvery = 60;                         // seconds of real time
constexpr float kAfterNotReady = 1, kAfterFailedShow = 5;  // seconds until the next load

// The day's count and the last time survive a restart, so closing the game does not reset the cap
// or the gap.
constexpr StoredToday kAppOpensToday{"app_open_ad_day", "app_open_ads_today"};
constexpr Stored<std::string> kLastAppOpen{"app_open_last_shown_utc"};  // ticks
constexpr Stored<int> kPaidShown{"total_app_open_ads_shown"};

// Callers must test for null, which stands for no enabled policy.
const Policy::AppOpenPolicy* App_Open_Record(const Ref<QVPreferences>& state) {
  return Policy::IfEnabled(QVPolicyBridge::AppOpenFor(state));
}

}  // namespace

// --- what was shown

int AppOpenAds::App_Opens_Today() {
  // Testers who force these ads see a count of 0, so the daily cap does not stop them. The stored
  // count still rises underneath.
  return Guard("QVGoogleAdsManager.App_Opens_Today", 0,
               [] { return QVTesters::Forced("force_app_open_ads") ? 0 : kAppOpensToday.Get(); });
}

// Gives -1 when no readable time is stored or when it lies in the future, as after the device's
// clock was set back. Callers must not take that as a real gap.
double AppOpenAds::Seconds_Since_Last_App_Open() {
  const auto ticks = Policy::ParseLong(kLastAppOpen.Get());
  const Policy::DateTime now = engine::Clock::Utc();
  return !ticks || *ticks > now.ticks ? -1 : now.SecondsSince({*ticks});
}

void AppOpenAds::Note_App_Open_Shown() {
  // The old time is kept before it is overwritten; Refund_App_Open_Shown needs it to restore the
  // gap.
  app_open_prev_stamp = kLastAppOpen.Get();
  kAppOpensToday.Raise();
  kLastAppOpen.Set(Text(engine::Clock::Utc().ticks));
  ZSecurePrefs::Save();
  qvP->qv_play_time_manager->time_between_app_open_ads = 0;
}

void AppOpenAds::Refund_App_Open_Shown() {
  // Reads the stored count directly, since App_Opens_Today reports 0 for forcing testers. If the
  // count is already 0, nothing is taken back and the time stays too.
  const int today = kAppOpensToday.Get() - 1;
  if (today < 0) return;
  kAppOpensToday.Set(today);
  kLastAppOpen.Set(app_open_prev_stamp);
  ZSecurePrefs::Save();
  engine::Log("QVGoogleAdsManager - APP_OPEN_REFUND presentation failed, cap slot returned; shown_today now " +
              Text(today));
}

// --- loading

bool AppOpenAds::App_Open_Stale() const {
  // A limit of 0 or less means an ad does not go stale. The limit itself counts as stale: with 30
  // minutes, an ad aged 30 is stale and one aged 29 is not.
  const auto* policy = App_Open_Record(qvP);
  return Holds_One() && policy && policy->stale_refresh_minutes > 0 && Age_Minutes() >= policy->stale_refresh_minutes;
}

bool AppOpenAds::App_Open_Ready() const { return In_Hand() && !App_Open_Stale(); }

// If the policy check fails with an error the answer is yes: a needless load costs less than
// having no ad to show.
bool AppOpenAds::App_Open_Load_Wanted() const {
  return Guard("QVGoogleAdsManager.App_Open_Load_Wanted", true, [this] {
    return PolicyDecisions::AppOpenLoadWanted(QVPolicyBridge::AppOpenFor(qvP), qvP->total_play_dates,
                                              qvP->current_level, App_Opens_Today(), QVMidnight::On(qvP));
  });
}

void AppOpenAds::OnFrame() {
  // Real time is used, so the check keeps its pace when game time is slowed or stopped. The next
  // check is set before the work, so whatever comes of it, a minute passes before another.
  FullScreenAds::OnFrame();
  if (engine::Time::real_now() < app_open_fresh_check_at) return;
  app_open_fresh_check_at = engine::Time::real_now() + kCheckEvery;
  Ensure_App_Open_Fresh("in_app", false);
}

void AppOpenAds::OnPause(bool paused) {
  const auto* policy = App_Open_Record(qvP);
  // Going to the background is a chance to load for the return, so this call does not wait for a
  // pending retry.
  if (paused && policy && policy->load_on_background) Ensure_App_Open_Fresh("background", true);
}

void AppOpenAds::Ensure_App_Open_Fresh(std::string_view why, bool now) {
  Guard("QVGoogleAdsManager.Ensure_App_Open_Fresh", [&] {
    const auto* policy = App_Open_Record(qvP);
    // Stays out of the way until the start-up has begun loading, and while an ad is on screen or a
    // request is under way.
    if (!policy || !qvP->qv_advertising_manager->started_loading_ads || On_Screen() || Requested()) return;
    const bool held = App_Open_Ready();
    const double age = held ? Age_Minutes() : 0;
    if (!PolicyDecisions::AppOpenNeedsFreshAd(policy, held, age) || !App_Open_Load_Wanted()) return;
    // A pending timer will load anyway, and the routine check leaves it its delay. A call with now
    // set goes ahead.
    if (!now && TimerPending("Load_App_Open_Ad")) return;
    QVTestLog::Line("APP_OPEN", "ensure why=" + std::string(why) + " held=" + Text(held) +
                                    " age_min=" + Text(static_cast<int>(age)) + (now ? " (now)" : ""));
    // A held ad that is still ready is kept while its replacement loads, so there is something to
    // show in the meantime.
    Request_App_Open(held, why);
  });
}

void AppOpenAds::Load_App_Open_Ad() { Request_App_Open(false, "load"); }

// The old timer is cancelled first so that two retries cannot run side by side. Whether to keep
// the held ad is decided when the timer fires, as it may have gone stale by then.
void AppOpenAds::Load_Again_In(float seconds) {
  CancelTimer("Load_App_Open_Ad");
  Once("Load_App_Open_Ad", seconds, [this] { Request_App_Open(App_Open_Ready(), "retry"); });
}

// Asks for nothing when this player could not be shown one today. With keep_held false, the ad in
// hand is given up once the new request is accepted.
void AppOpenAds::Request_App_Open(bool keep_held, std::string_view why) {
  if (!App_Open_Load_Wanted()) {
    QVTestLog::Line("APP_OPEN",
                    "load skipped why=" + std::string(why) + " (policy: this player cannot be shown one today)");
    return;
  }
  const bool asked = Request([this](const platform::AdError* error) {
    QVJourneyFunnel::Note_Ad_Request(kAppOpen, error ? "x" : "f");
    if (error) return Load_Failed(*error);
    app_open_load_failures = 0;
  });
  // If no request went out, the retry timer and the held ad are left as they were.
  if (!asked) return;
  CancelTimer("Load_App_Open_Ad");
  if (!keep_held && !On_Screen()) Drop();
  QVJourneyFunnel::Note_Ad_Request(kAppOpen, "r");
  engine::Log("QVGoogleAdsManager - Load_App_Open_Ad REQUESTED, unit " + Unit() + " why=" + std::string(why) +
              (keep_held ? " (refresh)" : ""));
}

// The failure count is raised before it is passed on, so the first failure asks for the delay of
// attempt 1. A successful load sets it back to 0.
void AppOpenAds::Load_Failed(const platform::AdError& error) {
  qvP->Debug("QVGoogleAdsManager - App open ad failed to load an ad with error : " + error.message);
  app_open_failed_at = engine::Time::real_now();
  Load_Again_In(PolicyDecisions::AppOpenRetrySeconds(QVPolicyBridge::AppOpenFor(qvP), ++app_open_load_failures));
}

// --- showing

void AppOpenAds::Show_App_Open_Ad() {
  qvP->Debug("QVGoogleAdsManager - Show_App_Open_Ad");
  Log("show_app_open_ad");
  // Returns without App_Open_Over, because the ad on screen will report its own end.
  if (On_Screen()) return;
  const bool shown = Guard("QVGoogleAdsManager.Show_App_Open_Ad", false, [this] {
    if (!May_Show()) return false;
    // Why_None must run before In_Hand: it drops a stale ad, which then no longer counts as ready.
    // Its reason is of use only when no ad is in hand.
    const std::string_view reason = Why_None();
    const bool ready = In_Hand();
    if (Show_House_App_Open(reason, ready)) return true;
    ready ? Show_Paid() : Handle_App_Open_Not_Ready(reason);
    return ready;
  });
  // With nothing shown no end will ever be reported, so whatever waits in the menu is released
  // here.
  if (!shown) qvP->qv_advertising_manager->App_Open_Over();
}

bool AppOpenAds::May_Show() const {
  // These two refusals come before the policy and leave no entry in the journal; a refusal by
  // policy or gap is noted.
  if (QVMidnight::On(qvP) || qvP->qv_advertising_manager->Covered()) return false;
  const auto* policy = QVPolicyBridge::AppOpenFor(qvP);
  const bool may =
      PolicyDecisions::AllowsAppOpen(policy, qvP->total_play_dates, qvP->current_level, App_Opens_Today()) &&
      PolicyDecisions::AppOpenGapPasses(policy, Seconds_Since_Last_App_Open());
  if (may) return true;
  qvP->Debug("QVGoogleAdsManager - app open blocked: dates=" + Text(qvP->total_play_dates) +
             " level=" + Text(qvP->current_level) + " shown_today=" + Text(App_Opens_Today()));
  QVJourneyFunnel::Note_Ad_Request(kAppOpen, "s");
  return false;
}

std::string_view AppOpenAds::Why_None() {
  if (!Holds_One()) return "none_loaded";
  if (!App_Open_Stale()) return "consumed";
  Drop();
  return "stale";
}

// In place of the paid ad, or where there is none.
bool AppOpenAds::Show_House_App_Open(std::string_view reason, bool ready) {
  // A house ad that does not replace the paid one may only fill a gap. It stays back when a paid
  // ad is ready or has just been dropped as stale.
  if (!QVHouseAds::Replaces(qvP, kAppOpen) && (ready || reason == "stale")) return false;
  if (!QVHouseAds::Should_Show(qvP, kAppOpen, ready)) return false;
  // The reference is tested when the house ad closes, as this object may be gone by then.
  const auto closed = [self = Ref<AppOpenAds>(*this)] {
    if (!self) return;
    self->qvP->qv_google_ads_manager->Note_Fullscreen_Closed();
    QVHouseAds::Settle_Launch(self->qvP, "house_app_open_closed");
    self->qvP->qv_advertising_manager->App_Open_Over();
  };
  if (!QVHouseAds::Show_Full_Screen(qvP, kAppOpen, closed)) return false;
  // The house ad covers the gap, but the lack of a paid one is still recorded and a new load
  // arranged. It also uses up a place in the daily cap.
  if (!ready) Handle_App_Open_Not_Ready(reason);
  Note_App_Open_Shown();
  return true;
}

void AppOpenAds::Show_Paid() {
  qvP->Debug("QVGoogleAdsManager - Showing app open ad");
  // From here until Ended, Covered reports an ad, which keeps other full-screen ads away.
  qvP->qv_advertising_manager->showing_app_open_ad = true;
  QVJourneyFunnel::Note_App_Open_Shown_Mark();
  const auto* policy = App_Open_Record(qvP);
  const int watchdog = policy ? policy->show_watchdog_seconds : 0;
  // A watchdog below 1 second, or no policy, means waiting without limit; a value of 8 gives the
  // ad 8 seconds.
  Present({.patience = watchdog >= 1 ? static_cast<float>(watchdog) : std::numeric_limits<float>::infinity(),
           .ended = [this](End end) { Ended(end); }});
  Note_App_Open_Shown();
  kPaidShown.Raise();
  ZSecurePrefs::Save();
}

// The covering flag falls before App_Open_Over, so what it releases may show an ad itself. Only
// Failed returns the place in the cap; Silent keeps it and is noted as an error. If no ad is in
// hand afterwards, a normal close loads at once and other ends wait 5 seconds.
void AppOpenAds::Ended(End end) {
  qvP->qv_advertising_manager->showing_app_open_ad = false;
  QVJourneyFunnel::Note_App_Open_Dismissed_Mark();
  QVHouseAds::Settle_Launch(qvP, end == End::Closed ? "app_open_closed" : "app_open_failed");
  if (end == End::Failed) Refund_App_Open_Shown();
  if (end == End::Silent) QVJourneyFunnel::Note_Ad_Request(kAppOpen, "x");
  qvP->qv_advertising_manager->App_Open_Over();
  if (In_Hand()) return;
  end == End::Closed ? Load_App_Open_Ad() : Load_Again_In(kAfterFailedShow);
}

void AppOpenAds::Handle_App_Open_Not_Ready(std::string_view reason) {
  // Refines "none_loaded" for the journal: a request under way makes it "loading", earlier
  // failures make it "load_failed". "stale" and "consumed" pass unchanged.
  if (reason == "none_loaded") reason = Requested() ? "loading" : app_open_load_failures > 0 ? "load_failed" : reason;
  QVJourneyFunnel::App_Open_Not_Ready(qvP, reason);
  // A running request is left to finish, since its own failure arranges the next try.
  if (!Requested()) Load_Again_In(kAfterNotReady);
}

}  // namespace QV
