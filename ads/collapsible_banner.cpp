// The banner that opens larger until the player folds it.
#include "ads/advertising_manager.h"
#include "ads/banner_ads.h"
#include "ads/google_ads_manager.h"
#include "base/numbers.h"
#include "core/install.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/stored.h"
#include "core/testers.h"
#include "core/today.h"
#include "engine/engine.h"
#include "journal/journey_funnel.h"
#include "progress/midnight.h"
#include "progress/rules/share_asks.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using engine::Guard, Policy::CollapsibleBanner, Policy::Text;

constexpr double kAfterFullScreen = 10;                // seconds
constexpr float kFirstSample = 3, kSamplesEvery = 15;  // seconds
constexpr int kSamples = 4;

constexpr StoredToday kLargerToday{"collapsible_day", "collapsible_count"};
constexpr Stored<std::string> kLastLarger{"collapsible_last_utc"};  // seconds since 1970
constexpr Stored<bool> kForceLarger{"force_collapsible_banner"};    // for testers

void Tell_Of_Collapsible(const std::string& message) { QVTestLog::Line("BANNER", message); }

std::string Scene() {
  std::string name = engine::Scenes::Current();
  for (char& c : name) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
  return name;
}

std::int64_t Unix_Seconds() {
  static const Policy::DateTime start = Policy::DateTime::FromDayNumber(0);
  return static_cast<std::int64_t>(engine::Clock::Utc().SecondsSince(start));
}

}  // namespace

bool BannerAds::Forces_Collapsible() const { return QVTesters::Forced(kForceLarger.key()); }

CollapsibleBanner::Verdict BannerAds::Collapsible_Decision(bool& forced) const {
  forced = false;
  CollapsibleBanner::Input in;
  in.Scene = Scene();
  in.FirstBannerOfSession = !first_banner_of_session_done;
  in.JustShowedFullscreen = qvP->qv_google_ads_manager->Seconds_Since_Fullscreen() < kAfterFullScreen;
  in.ArrivedAfterFail = qvP->level_failed;
  in.CurrentLevel = qvP->current_level;
  in.FailCount = qvP->fail_count;
  in.DayOfLife = QVInstall::Day_Of_Life();
  in.TotalPlayDates = qvP->total_play_dates;
  in.StoredDay = in.Today = Today();
  in.StoredCount = kLargerToday.Get();
  in.HoursSinceLast = CollapsibleBanner::HoursSince(kLastLarger.Get(), Unix_Seconds());
  auto verdict = CollapsibleBanner::MayShow(QVPolicyBridge::BannerFor(qvP), QVPolicyBridge::WallFor(qvP), in);
  if (Forces_Collapsible() && !verdict.Allowed) {
    forced = true;
    verdict = {true, "tester_forced"};
  }
  if (verdict.Allowed && Policy::PassShare::HoldsCollapsible(QVPolicyBridge::CoreFor<Policy::SharingCore>(qvP),
                                                             QVAdvertisingManager::Held_For_Pass_Share)) {
    forced = false;
    verdict = {false, "pass_share"};
  }
  return verdict;
}

// Whether this load asks for one; a retry never does.
bool BannerAds::Ask_For_Collapsible() {
  collapsible_requested_this_load = collapsible_request_was_forced = banner_is_collapsible = false;
  if (std::exchange(next_banner_load_is_plain, false)) {
    Collapsible_Status = "plain — this load is a retry";
    Tell_Of_Collapsible("collapsible=False why=plain_reload");
    return false;
  }
  return Guard("QVGoogleAdsManager.Load_GAD_Banner.collapsible", false, [this] {
    bool forced = false;
    const auto [allowed, why] = Collapsible_Decision(forced);
    const std::string reason(why);
    Collapsible_Status = allowed ? "asked (" + reason + ") — waiting on fill" : "gate refused: " + reason;
    Tell_Of_Collapsible("collapsible=" + Text(allowed) + " why=" + reason + " L" + Text(qvP->current_level));
    if (!allowed) return false;
    qvP->Keep(&QVPreferences::ads_collapsible_id, engine::Random::Guid());
    collapsible_request_was_forced = forced;
    return collapsible_requested_this_load = true;
  });
}

void BannerAds::Note_What_Was_Served() {
  banner_is_collapsible = false;
  if (!std::exchange(collapsible_requested_this_load, false)) return;
  banner_is_collapsible = banner_GAD_View->Collapsible();
  const bool forced = std::exchange(collapsible_request_was_forced, false);
  Collapsible_Status =
      banner_is_collapsible ? "SERVED (IsCollapsible=true)" : "asked, but Google demand did not fill collapsible";
  Note_Banner_Geometry();
  Tell_Of_Collapsible("collapsible_served=" + Text(banner_is_collapsible) + (forced ? " forced=True" : "") +
                      " size=" + Banner_Geometry);
  if (!banner_is_collapsible) return;
  collapsible_served_at = engine::Time::real_now();
  collapsible_since_play = true;
  Sample_Geometry();
  if (!forced) Count_Collapsible();
}

// The player may fold it at any time.
void BannerAds::Sample_Geometry() {
  CancelTimer("Log_Banner_Geometry_Sample");
  Repeat("Log_Banner_Geometry_Sample", kFirstSample, kSamplesEvery, [this, left = kSamples]() mutable {
    Note_Banner_Geometry();
    Tell_Of_Collapsible("geometry size=" + Banner_Geometry +
                        " collapsible=" + Text(banner_GAD_View && banner_GAD_View->Collapsible()) +
                        " showing=" + Text(qvP->qv_google_ads_manager->isBannerShowing));
    if (--left <= 0) CancelTimer("Log_Banner_Geometry_Sample");
  });
}

void BannerAds::Count_Collapsible() const {
  kLargerToday.Raise();
  kLastLarger.Set(Text(Unix_Seconds()));
  ZSecurePrefs::Save();
}

// --- the board is no place for it

bool BannerAds::Swap_Collapsible_For_Plain(std::string_view why) {
  if (QVMidnight::On(qvP) || !banner_GAD_View || Forces_Collapsible()) return false;
  const bool in_flight = collapsible_requested_this_load;
  if (!CollapsibleBanner::ReplaceWithPlain(QVPolicyBridge::BannerFor(qvP), Scene(), banner_is_collapsible, in_flight))
    return false;
  Collapsible_Status = "swapped for a plain banner (" + std::string(why) + ")";
  Load_Plain(std::string(why) + (in_flight ? " was=in_flight" : " was=served"));
  return true;
}

void BannerAds::Load_Plain(std::string_view why) {
  Tell_Of_Collapsible("collapsible_swap=plain why=" + std::string(why));
  next_banner_load_is_plain = true;
  Load_GAD_Banner();
}

void BannerAds::Replace_Collapsible_On_Game_Entry() { Swap_Collapsible_For_Plain("game_entry"); }

bool BannerAds::Consume_Collapsible_Since_Play() { return std::exchange(collapsible_since_play, false); }

// --- on the menu's arrival from a level

void BannerAds::Consider_Collapsible_Banner_Reload() {
  const bool forces = Forces_Collapsible();
  if (forces) next_banner_load_is_plain = false;
  const std::pair<bool, const char*> stops[] = {
      {QVMidnight::On(qvP), "midnight_thunder"},
      {!qvP->qv_advertising_manager->banner_ad_load_started, "no_banner_requested_yet"},
      {!banner_GAD_View, "no_banner_view"},
      {!first_banner_of_session_done, "first_banner_of_session"},
      {collapsible_requested_this_load, "request_already_in_flight"},
      {banner_is_collapsible, "already_collapsible"},
      {next_banner_load_is_plain, "plain_reload_pending"}};
  for (const auto& [stopped, why] : stops)
    if (stopped)
      return Tell_Of_Collapsible(std::string("collapsible_probe=False why=") + why +
                                 (forces ? "   ⚠ TESTER FORCE WAS ON AND THIS STOPPED IT" : ""));
  bool forced = false;
  const auto verdict = Collapsible_Decision(forced);
  if (verdict.Allowed) return Load_GAD_Banner();
  Tell_Of_Collapsible("collapsible_probe=False why=" + std::string(verdict.Reason));
}

// --- for testers

void BannerAds::Force_Collapsible_Banner_Now() {
  if (!QVTesters::Compiled_On) return;
  kForceLarger.Set(true);
  ZSecurePrefs::Save();
  Collapsible_Status = "requesting…";
  next_banner_load_is_plain = false;
  Load_GAD_Banner();
}

std::string BannerAds::Collapsible_Age() const {
  if (collapsible_served_at < 0) return "never";
  return Text(Policy::RoundHalfEven(engine::Time::real_now() - collapsible_served_at)) + "s ago";
}

void BannerAds::Note_Banner_Geometry() {
  if (!banner_GAD_View) {
    Banner_Geometry = "no view";
    return;
  }
  const auto whole = [](float value) { return Text(Policy::RoundHalfEven(value)); };
  const auto screen = static_cast<float>(engine::Screen::width()),
             height = static_cast<float>(engine::Screen::height());
  const float wide = banner_GAD_View->Width(), high = banner_GAD_View->Height();
  Banner_Geometry = whole(wide) + " x " + whole(high) + " px (" +
                    Policy::Fixed(height < 1 ? 0 : high / height * 100, 1) + "%)  screen=" + whole(screen) +
                    (wide > screen + 1 ? "  ⛔ " + whole(wide - screen) + "px WIDER THAN SCREEN" : "  fits");
}

}  // namespace QV
