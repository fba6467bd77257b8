/*
 * Works out what a player earns, which asks may follow a pass, how stuck they are and which level
 * data may be configured remotely. Rewards are computed from XpPolicy, and a total is placed on
 * the fixed ladder of thresholds by XpRank, on which XpToNextRank builds. The share and rating
 * asks test their switches first and then the counters the caller keeps. Stuckness compares fails
 * with a level's percentiles, and level fields are recognised by name from three fixed lists.
 */
#include <algorithm>
#include <cstdint>

#include "base/numbers.h"
#include "policy/rules/policy_decisions.h"
#include "policy/rules/retention_policies.h"
#include "progress/rules/streak_rewards.h"

// Experience points, asks after a pass, and content.
namespace QV::Policy {
namespace {

template <class List, class Item>
bool Has(const List& list, const Item& item) {
  return std::find(std::begin(list), std::end(list), item) != std::end(list);
}

}  // namespace

int PolicyDecisions::XpForLevelCleared(const XpPolicy* xp, int fails_on_this_level, bool cleared_a_wall) {
  if (!xp || !xp->enabled) return 0;
  // Three fails add three times per_fail_on_cleared_level and no first-try bonus; no fails add the
  // bonus instead. A negative count is treated like none, so it can't take points away.
  return xp->per_level_cleared + std::max(0, fails_on_this_level) * xp->per_fail_on_cleared_level +
         (fails_on_this_level < 1 ? xp->per_first_try_pass : 0) + (cleared_a_wall ? xp->per_wall_cleared : 0);
}

int PolicyDecisions::XpForDayPlayed(const XpPolicy* xp, int play_streak) {
  if (!xp || !xp->enabled) return 0;
  // The streak multiplies the daily points, from 1 up to the cap: at 20 points and a cap of 7, day
  // 0 gives 20, day 3 gives 60 and day 9 gives 140.
  return xp->per_day_played * std::min(std::max(play_streak, 1), xp->day_streak_multiplier_cap);
}

int PolicyDecisions::XpForStreakMilestone(const XpPolicy* xp, const StreakPolicy* streak, int streak_days) {
  if (!xp || !xp->enabled || !IsStreakMilestone(streak, streak_days)) return 0;
  return xp->streak_milestone_base * StreakReward::XpMultiplierForDay(streak_days);
}

int PolicyDecisions::XpRank(int xp) {
  // Finds the first threshold above xp; the one before it is the rank. 1500 points stop at 5000,
  // index 2, so the rank is 1: reaching a threshold is enough. Raising negative points to 0 keeps
  // the rank from becoming -1.
  const auto above = std::upper_bound(XpRankThresholds.begin(), XpRankThresholds.end(), std::max(xp, 0));
  return static_cast<int>(above - XpRankThresholds.begin()) - 1;
}

int PolicyDecisions::XpToNextRank(int xp) {
  // The rank is also the index of the last threshold reached, so the next one is a step further.
  // 1500 points need 3500 more; from 200000 on there is no next one and the answer is 0.
  const std::size_t next = static_cast<std::size_t>(XpRank(xp)) + 1;
  return next < XpRankThresholds.size() ? XpRankThresholds[next] - xp : 0;
}

bool PolicyDecisions::XpIsVisible(const XpPolicy* xp, int max_level, int days_played) {
  return xp && xp->enabled && max_level >= xp->reveal_after_level && days_played >= xp->reveal_after_days_played;
}

int PolicyDecisions::MedalTierIndex(std::span<const int> medal_levels, int level) {
  // The position in the list is the tier, so medal_levels has to be in the order of the medals. A
  // level listed twice counts at its first place.
  const auto found = std::find(medal_levels.begin(), medal_levels.end(), level);
  return found == medal_levels.end() ? -1 : static_cast<int>(found - medal_levels.begin());
}

bool PolicyDecisions::ShouldOfferMedalShare(const SharePolicy* share, std::span<const int> medal_levels,
                                            int level_just_passed, const ShareAsks& asks) {
  if (!share || !share->enabled || !share->medal_share_enabled) return false;
  if (asks.IsInstallDay && !share->share_allow_install_day) return false;
  if (asks.SoFar >= share->share_max_asks) return false;
  const int tier = MedalTierIndex(medal_levels, level_just_passed);
  if (tier < 0 || tier >= share->share_medal_tiers_covered) return false;
  const int gap = asks.AlreadyShared ? share->share_min_tier_gap_after_sharing : share->share_min_tier_gap;
  // A first ask has no gap to keep. With the last ask at tier 1 and a gap of 2, tier 2 is refused
  // and tier 3 passes.
  return asks.LastTier < 0 || tier - asks.LastTier >= gap;
}

bool PolicyDecisions::ShouldOfferRating(const SharePolicy* share, const RatingMoment& now) {
  if (!share || !share->enabled || !share->rate_enabled) return false;
  if (now.IsInstallDay && !share->rate_allow_install_day) return false;
  // Tested apart, since -1 would otherwise fail every minimum of days from 0 up.
  const bool never_asked = now.DaysSinceLastAsk < 0;
  // rate_max_asks is a strict bound, while the minimums and rate_max_fail_count include their own
  // value. Passing the level of the last ask again doesn't bring a second ask.
  return now.AsksSoFar < share->rate_max_asks &&
         (never_asked || now.DaysSinceLastAsk >= share->rate_min_days_between_asks) &&
         now.LevelJustPassed >= share->rate_min_level && now.DaysPlayed >= share->rate_min_days_played &&
         (now.ClearedAWall || !share->rate_after_wall_cleared) && now.LevelJustPassed != now.LastAskLevel &&
         now.Fails <= share->rate_max_fail_count;
}

Allocator::Decision PolicyDecisions::PreferredAskVia159Explained(bool rate_available, bool share_available,
                                                                 const Allocator::Limits& limits) {
  // Both asks are listed in any case, with availability as a flag. The caller works the flags out;
  // the conditions of ShouldOfferRating and ShouldOfferMedalShare are not tested here.
  const Allocator::Candidate asks[] = {{"rate", Allocator::Category::Social, 90, rate_available, true},
                                       {"share", Allocator::Category::Social, 40, share_available, true}};
  return Allocator::Select("medal", asks, limits);
}

bool PolicyDecisions::AllowsPositiveMomentPromo(const PromoPolicy* promo, bool level_passed) {
  // Refuses in one case: a record with pass_fail_gate on and a level that wasn't passed.
  return !promo || !promo->pass_fail_gate || level_passed;
}

bool PolicyDecisions::ShouldArmOfferPending(bool sink_configured, bool shown_queued) {
  return !sink_configured || shown_queued;
}

PolicyDecisions::Stuckness PolicyDecisions::GradeStuckness(const LevelNorm::Norm& norm, int fails_on_this_level) {
  if (!norm.HasData) return {"no_norm", false};
  // P90 is tested first, so it wins where both percentiles are equal. With P75 at 4 and P90 at 8,
  // 3 fails are "playing", 4 to 7 "at_wall" and 8 "stuck". PlayerNorms::BandFor differs at P75:
  // there High starts one fail later.
  const char* grade = fails_on_this_level >= norm.FailsP90  ? "stuck"
                      : fails_on_this_level < norm.FailsP75 ? "playing"
                                                            : "at_wall";
  return {grade, norm.IsFallback};
}

std::string PolicyDecisions::GradeStuckness(int level, bool is_android, int fails_on_this_level) {
  return GradeStuckness(LevelNorm::For(level, is_android), fails_on_this_level).Grade;
}

const std::array<std::string_view, 15> PolicyDecisions::LevelConfigFields::Numbers{"totalDots",
                                                                                   "blankDots",
                                                                                   "currentSpeed",
                                                                                   "diviThru",
                                                                                   "speedVary",
                                                                                   "speedChange",
                                                                                   "alterVary",
                                                                                   "countdown",
                                                                                   "dot_queue_y_pos_change",
                                                                                   "enlargeScaleOnEntry",
                                                                                   "expandNormVary",
                                                                                   "expandVary",
                                                                                   "moveInTime",
                                                                                   "slowDownRatio",
                                                                                   "tapAndHoldForSpeed_move_time"};
const std::array<std::string_view, 15> PolicyDecisions::LevelConfigFields::Bools{"addNewBlankOnTop",
                                                                                 "alternateDirection",
                                                                                 "controlled_dot_positions",
                                                                                 "controlled_dot_sizes",
                                                                                 "directionChangeTap",
                                                                                 "enlargeOnEntry",
                                                                                 "expandBlanks",
                                                                                 "expandNorms",
                                                                                 "ppMode",
                                                                                 "normalDirection",
                                                                                 "outMode",
                                                                                 "slowTimeTap",
                                                                                 "speed_varied",
                                                                                 "tapAndHoldForSpeed",
                                                                                 "timeLimit"};
const std::array<std::string_view, 3> PolicyDecisions::LevelConfigFields::Texts{"dot_position_array", "dot_size_array",
                                                                                "message"};

PolicyDecisions::LevelFieldKind PolicyDecisions::LevelConfigFields::KindOf(std::string_view field) {
  // Names match whole and by case: tapAndHoldForSpeed is a Bool, tapAndHoldForSpeed_move_time a
  // Number.
  if (Has(Numbers, field)) return LevelFieldKind::Number;
  if (Has(Bools, field)) return LevelFieldKind::Bool;
  return Has(Texts, field) ? LevelFieldKind::Text : LevelFieldKind::Unknown;
}

// The last level itself still counts as content: with 100 levels, 100 is not exhausted and 101 is.
bool PolicyDecisions::HasExhaustedContent(int current_level, int last_level) { return last_level < current_level; }

std::string PolicyDecisions::ExhaustedWinbackTitle(int current_level, int last_level) {
  return HasExhaustedContent(current_level, last_level) ? "Your streak is still running..." : "";
}

bool PolicyDecisions::ShouldOpenEndOfContentPicker(const LegendPolicy* legend, int current_level, int last_level) {
  return legend && legend->enabled && legend->end_of_content_picker_enabled &&
         HasExhaustedContent(current_level, last_level);
}

bool PolicyDecisions::IsProtectedWall(int level) { return Has(ProtectedWallLevels, level); }

bool PolicyDecisions::AllowsRemoteLevelConfig(std::string_view level_key) {
  // Protected levels are compared as numbers, so the key is parsed first: "31" is refused and "30"
  // allowed.
  const auto level = ParseInt(level_key);
  return level && !IsProtectedWall(*level);
}

bool PolicyDecisions::ShouldStampPlayHour(DateTime last_stamp_at, DateTime now, double min_gap_seconds) {
  // A default DateTime stands for no stamp yet. If the clock now lies before the last stamp, it
  // stamps as well; otherwise none would follow until the clock had caught up and the gap had
  // passed again.
  return last_stamp_at == DateTime{} || now < last_stamp_at || now.SecondsSince(last_stamp_at) >= min_gap_seconds;
}

}  // namespace QV::Policy
