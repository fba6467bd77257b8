/*
 * Decides whether a banner may be asked for in its collapsible form, and gives the reason if not.
 * MayShow works out the day's cap from the play dates and the spacing that goes with it, then Gate
 * tests these and the situation against the record. The stored day, count and hours come in with
 * the input, so the caller has to keep them.
 */
#include "ads/rules/collapsible_banner.h"

#include <algorithm>
#include <limits>

#include "base/numbers.h"
#include "policy/rules/ad_policies.h"
#include "policy/rules/policy_decisions.h"

namespace QV::Policy {

int CollapsibleBanner::HoursSince(std::string_view stored_unix_seconds, std::int64_t now_unix_seconds) {
  const auto stored = ParseLong(stored_unix_seconds);
  // Gate skips the spacing for -1, so an unreadable or future time holds nothing back.
  if (!stored || now_unix_seconds < *stored) return -1;
  // The difference of two far apart moments may be wider than the type.
  const std::uint64_t seconds = static_cast<std::uint64_t>(now_unix_seconds) - static_cast<std::uint64_t>(*stored);
  // Capped before the cast, since the hours may not fit an int.
  return static_cast<int>(std::min<std::uint64_t>(seconds / 3600, std::numeric_limits<int>::max()));
}

// One more for each tier of play dates that the player has reached.
int CollapsibleBanner::MaxPerDayFor(const BannerPolicy* banner, int total_play_dates) {
  if (!banner) return 0;
  const int usual = banner->collapsible_max_per_day, most = banner->collapsible_tier_max_per_day;
  // A tier maximum below the usual number doesn't lower it.
  if (usual >= most) return usual;
  // Usual 1, most 3, tiers at 5, 10 and 20: 12 play dates reach two tiers and give 3, and 25 still
  // give 3.
  const auto tiers = std::ranges::count_if(banner->collapsible_tier_play_dates,
                                           [&](int dates) { return dates > 0 && total_play_dates >= dates; });
  return std::min(usual + static_cast<int>(tiers), most);
}

bool CollapsibleBanner::SceneAllowed(std::string_view configured, std::string_view scene) {
  if (configured.empty() || scene.empty()) return false;
  return configured == "both" ? scene == "menu" || scene == "game" : configured == scene;
}

int CollapsibleBanner::CountToday(std::string_view stored_day, int stored_count, std::string_view today) {
  // A count from another day is worth nothing, nor is one while today is unknown.
  return today.empty() || stored_day != today ? 0 : std::max(stored_count, 0);
}

// Only what a tier adds to the usual number keeps its distance.
CollapsibleBanner::Verdict CollapsibleBanner::MayShow(const BannerPolicy* banner, const WallPolicy* wall,
                                                      const Input& input) {
  const int max_per_day = MaxPerDayFor(banner, input.TotalPlayDates);
  const bool raised = banner && max_per_day > banner->collapsible_max_per_day;
  return Gate(banner, wall, input, max_per_day, raised ? banner->collapsible_tier_min_hours_between : 0);
}

CollapsibleBanner::Verdict CollapsibleBanner::Gate(const BannerPolicy* banner, const WallPolicy* wall, const Input& in,
                                                   int max_per_day, int min_hours_between) {
  // Has to come first, as the lines below use the record without a null test.
  if (!banner || !banner->enabled || !banner->show_banner || !banner->collapsible) return {false, "disabled"};
  const auto& record = *banner;
  // Replacing in the game rules that scene out, even when the record names it.
  const bool scene_allowed =
      SceneAllowed(record.collapsible_scenes, in.Scene) && !(record.collapsible_replace_in_game && in.Scene == "game");
  const bool at_wall =
      record.collapsible_exclude_wall_mode && PolicyDecisions::IsInWallMode(wall, in.CurrentLevel, in.FailCount);
  // The tests are all worked out before the loop; their order decides which reason is told when
  // several hold.
  const std::pair<bool, std::string_view> holds[] = {
      {!in.OnSceneEntry, "not_scene_entry"},
      {!scene_allowed, "scene_not_allowed"},
      {in.FirstBannerOfSession, "first_of_session"},
      {in.JustShowedFullscreen, "after_fullscreen"},
      {at_wall, "wall_mode"},
      {in.ArrivedAfterFail, "after_fail"},
      {in.CurrentLevel < record.collapsible_min_level, "too_shallow"},
      {in.DayOfLife < record.collapsible_min_day_of_life, "too_new"},
      {CountToday(in.StoredDay, in.StoredCount, in.Today) >= max_per_day, "daily_cap"},
      {in.HoursSinceLast >= 0 && in.HoursSinceLast < min_hours_between, "too_soon"}};
  for (const auto& [held, reason] : holds)
    if (held) return {false, reason};
  return {true, "allowed"};
}

bool CollapsibleBanner::ReplaceWithPlain(const BannerPolicy* banner, std::string_view scene, bool showing,
                                         bool in_flight) {
  if (scene != "game" || (!showing && !in_flight)) return false;
  // An absent or disabled record leaves the answer to the shipped one.
  return OrShipped(IfEnabled(banner)).collapsible_replace_in_game;
}

}  // namespace QV::Policy
