#include "policy/rules/journey_day.h"

#include <algorithm>
#include <tuple>

#include "ads/rules/interstitial_loop.h"
#include "base/numbers.h"
#include "game/outcome/rules/pass_hold.h"
#include "policy/rules/ad_policies.h"
#include "policy/rules/core_policy.h"
#include "policy/rules/experiments.h"
#include "policy/rules/retention_policies.h"

namespace QV::Policy {

int JourneyDay::IndexFromPlayDates(int distinct_days_played) { return std::max(0, distinct_days_played - 1); }

bool JourneyDay::Allowed(bool admin_panel_enabled, bool is_editor, bool is_development_build) {
  return ExperienceOverride::Allowed(admin_panel_enabled, is_editor, is_development_build);
}

int JourneyDay::Normalise(int stored_stage) {
  return std::ranges::find(Stages, stored_stage) != Stages.end() ? stored_stage : -1;
}

std::string JourneyDay::Label(int stage) {
  stage = Normalise(stage);
  return stage < 0 ? "LIVE" : "D" + Text(stage);
}

JourneyDay::Inputs JourneyDay::Simulated(int stage) {
  const int day = std::max(0, stage);
  return {day, day, day + 1, day == 0};
}

int JourneyDay::EffectiveIndex(int real_distinct_days_played, int effective_stage) {
  return effective_stage >= 0 ? Simulated(effective_stage).DaysPlayedIndex
                              : IndexFromPlayDates(real_distinct_days_played);
}

namespace {

constexpr int kWall = 31, kLastQuickLevel = 10;

std::string L(int level) { return "L" + Text(level); }

// What a tester reads is made from the shipped records, so that it stays true when their defaults change.
std::vector<ExpJourney::Point> BuildPoints() {
  const CorePolicy& core = OrShipped<CorePolicy>(nullptr);
  const auto& ads = OrShipped<InterstitialPolicy>(nullptr);
  const auto& notif = OrShipped<NotifPolicy>(nullptr);
  const auto& share = OrShipped<SharePolicy>(nullptr);
  const int menu = std::max(core.fail_direct_reload_max_level, core.fail_gated_reload_max_level) + 1;
  const int inter = ads.install_day_min_level, banner = OrShipped<BannerPolicy>(nullptr).install_day_level;
  const int medal = core.medal_header_level;
  const std::string ads_open = "Interstitials can show from " + L(inter) + ". ";

  std::vector<ExpJourney::Point> points = {
      {"D0 · L1 · first launch", 0, 1, 0, 0, true,
       "A new install with nothing saved. Levels up to " + L(core.fail_direct_reload_max_level) +
           " pass quickly and a fail reloads the level. No ads, the minimal menu. What happens here decides who "
           "returns for a second day."},
      {"D0 · " + L(inter) + " · first interstitials" + (banner == inter ? " and the banner" : ""), 0, inter, 0,
       inter >= menu ? 17 : 12, false,
       "The install day's first interstitials: after " + Text(ads.min_level_fails) + " fails on a level, at most " +
           Text(ads.install_day_session_cap) + " this session." + (banner == inter ? " The banner starts too." : "") +
           " These early levels lose the most new players."},
      {"D0 · " + L(menu) + " · first fail to the menu", 0, menu, 0, inter >= menu ? 12 : 17, false,
       "The first level whose fail lands on the menu's fail card instead of reloading. The notification ask on iOS is "
       "due from " +
           L(notif.ios_push_prompt_level) + ". " + (menu < inter ? "Still no ads." : ads_open)},
      {"D0 · L23 · where install day usually ends", 0, 23, 0, 30, false,
       "The median install day ends here. " + (inter > 23 ? "Still no ads. " : ads_open) +
           (banner < 24 ? "The banner is up since " + L(banner) + ". " : "") + "Is there a pull towards the medal at " +
           L(medal) + "?"},
      {"D0 · " + L(medal) + " · medal level" + (banner == medal ? ", banner starts" : ""), 0, medal, 0, 40, false,
       "The medal header counts down; pass the level for the medal." +
           std::string(banner == medal ? " The install day's banner starts here." : "")},
      {"D0 · " + L(kWall) + " · the wall arrives", 0, kWall, 0, 45, false,
       "Wall Mode and the rewarded continue on a near miss. The median pass takes 45 attempts here."},
      {"D1 · L29 · first return", 1, 29, 0, 48, false,
       "The second day runs from 29 to 31. The pass animation and the medal ceremony arrive; a tap skips a pass "
       "after " +
           Text(core.pass_tap_skip_min_seconds) + " s. The banner shows from L1."},
      {"D1 · L31 · second day on the wall", 1, kWall, 20, 48, false,
       "A return while stuck, with 20 fails from the install day. Switch the stuck-player experience on in the panel "
       "and prime it to see its help."},
      {"D2 · L31 · the median passes 31 today", 2, kWall, 30, 117, false,
       "The third day runs from 31 to 34. The fail animation begins to grow and the streak reaches 3. A pass can ask "
       "for a rating (from " +
           L(share.rate_min_level) + " with " + Text(share.rate_min_days_played) + " days played)."},
      {"D3 · L35 · second wall, the feel day", 3, 35, 15, 181, false,
       "67 attempts to pass. New today: the full feel, the daily challenge and its reminder, the week goal, the arc "
       "screen and the collapsible banner."},
      {"D5 · L41 · L43-45 ahead", 5, 41, 3, 309, false,
       "The sixth day runs from 41 to 43. Three walls in a row come next, about 40 attempts each."},
      {"D7 · L47 · one week", 7, 47, 2, 447, false,
       "New today: the weekly recap, the victory lap, new levels, the breather, the automatic share and the "
       "milestones. Interstitials come one fail sooner."},
      {"D10 · L58 · the hardest early wall", 10, 58, 25, 681, false, "Level 58 takes a median 104 attempts."},
      {"D14 · L90 · two weeks", 14, 90, 2, 1009, false,
       "The median fifteenth day starts at L90. Passes are near their full length."},
      {"D30 · L205 · the full curve", 30, 205, 2, 2521, false,
       "The full fail sequence, at most " + AtMost(core.fail_journey_max_seconds, 1) +
           " s, and the full pass. The stuck-player experience stops after day of life " +
           Text(core.sticky_max_day_of_life) + "."},
  };
  std::ranges::stable_sort(points, {}, [](const auto& point) { return std::tuple(point.Day, point.Level); });
  return points;
}

// One or two decimals: 1.75, 2.0.
std::string Seconds(float seconds) {
  const std::string text = Fixed(seconds, 2);
  return text.back() == '0' ? text.substr(0, text.size() - 1) : text;
}

}  // namespace

const std::vector<ExpJourney::Point>& ExpJourney::Points() {
  static const std::vector<Point> points = BuildPoints();
  return points;
}

int ExpJourney::IndexOf(std::string_view name) {
  const auto& points = Points();
  const auto found = std::ranges::find(points, name, &Point::Name);
  return found == points.end() ? -1 : static_cast<int>(found - points.begin());
}

int ExpJourney::NextIndex(std::string_view name) {
  const int next = IndexOf(name) + 1;
  return next < std::ssize(Points()) ? next : -1;
}

std::vector<int> ExpJourney::PlayedDaysAgo(int day) {
  if (day < 1) return {0};
  std::vector<int> ago;
  for (int i = day; i > 0; --i) ago.push_back(i);
  return ago;
}

int ExpJourney::StreakBefore(int day) { return std::max(1, day); }

std::string ExpJourney::Timing(const Point* point) {
  if (!point) return "";
  const CorePolicy& core = OrShipped<CorePolicy>(nullptr);
  const auto& ads = OrShipped<InterstitialPolicy>(nullptr);
  std::string line;
  if (point->Level <= kLastQuickLevel)
    line = "L1-" + Text(kLastQuickLevel) + "'s quick pass";
  else if (point->Day == 0)
    line = "Pass " + Seconds(core.pass_hold_seconds) + " s (install day's flat pass)";
  else
    line = "Pass " + Seconds(PassJourney::SecondsFor(&core, 3.5f, point->Level, point->Day, false)) +
           " s (a plain 3.5 s pass on this day)";
  if (point->Day != 0 || point->Level >= ads.install_day_min_level)
    return line + " - interstitial every " + Text(InterstitialLoop::JourneyInterval(&ads, ads.interval, point->Day)) +
           " fails.";
  return line + " - no interstitials yet (install day: from " + L(ads.install_day_min_level) + ").";
}

}  // namespace QV::Policy
