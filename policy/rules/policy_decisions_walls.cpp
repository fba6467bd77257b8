/*
 * Decides how ads are spaced for a struggling player and what help is offered: continues, forgiven
 * near misses and level skips, along with app-open ads and the automatic start. IsInWallMode is
 * the gate for ad spacing and rewarded continues, and IsInDeepWall narrows it further. Skip
 * triggers prefer the algorithm's number and fall back to a fixed one or to a rung computed from a
 * target time. Nothing is stored here: counters come in as arguments.
 */
#include <algorithm>
#include <cmath>
#include <cstdint>

#include "ads/rules/continue_caps.h"
#include "policy/rules/ad_policies.h"
#include "policy/rules/policy_decisions.h"
#include "policy/rules/retention_policies.h"
#include "policy/rules/wall_policies.h"

// Walls, continues, app-open ads and level skips.
namespace QV::Policy {

bool PolicyDecisions::IsInWallMode(const WallPolicy* wall, int current_level, int fail_count) {
  // False for a null or disabled record, so code that got a true answer may use wall without
  // testing it again. Both bounds include their own value.
  return wall && wall->enabled && current_level >= wall->min_level && fail_count >= wall->enter_after_failures;
}

bool PolicyDecisions::IsInDeepWall(const WallPolicy* wall, int current_level, int fail_count, bool is_returner) {
  return IsInWallMode(wall, current_level, fail_count) && fail_count >= wall->deep_wall_after_failures &&
         (is_returner || !wall->deep_wall_requires_returner);
}

int PolicyDecisions::IntervalFor(const WallPolicy* wall, int current_level, int fail_count, int normal_interval,
                                 bool is_returner) {
  if (!IsInWallMode(wall, current_level, fail_count) || wall->wall_interval <= 0) return normal_interval;
  const int widen_from = std::max(wall->enter_after_failures, wall->ad_widen_after_failures);
  if (fail_count < widen_from) return normal_interval;
  // From widen_from on, the interval grows by one every wall_interval_step fails. With an interval
  // of 4, a step of 2 and widen_from at 5, 5 fails give 4 and 9 fails give 6. A step below 1
  // counts as 1, which also avoids dividing by zero.
  int widened = wall->wall_interval + (fail_count - widen_from) / std::max(1, wall->wall_interval_step);
  if (wall->wall_interval_max > 0) widened = std::min(widened, wall->wall_interval_max);
  // Comes after the maximum, so deep_wall_interval can go beyond wall_interval_max.
  if (IsInDeepWall(wall, current_level, fail_count, is_returner)) widened = std::max(widened, wall->deep_wall_interval);
  return std::max(normal_interval, widened);  // a wall never shortens the normal spacing
}

int PolicyDecisions::MinSecondsBetweenFor(const WallPolicy* wall, int current_level, int fail_count, bool is_returner,
                                          int normal_seconds) {
  if (!IsInDeepWall(wall, current_level, fail_count, is_returner)) return normal_seconds;
  return std::max(normal_seconds, wall->deep_wall_min_seconds_between);
}

bool PolicyDecisions::ShouldOfferRewardedContinue(const WallPolicy* wall, const FailedAttempt& attempt) {
  if (!IsInWallMode(wall, attempt.CurrentLevel, attempt.FailCount) || !wall->rewarded_continue_enabled) return false;
  if (attempt.ContinuesThisSession >= ContinueCaps::PerSession(wall, attempt.CapsArm)) return false;
  const int level_cap = ContinueCaps::PerLevel(wall, attempt.CapsArm) + std::max(0, attempt.ExtraContinues);
  if (attempt.ContinuesThisLevel >= level_cap) return false;
  if (attempt.Declines >= wall->continue_max_declines_per_level) return false;
  // Any one of three things ends the wait: a record where the policy lets it count, a rebuy of the
  // same shot, or enough fails since the last offer. None of them lifts the caps, the limit on
  // declines or the closeness needed below.
  const bool spaced = (attempt.Record && wall->continue_record_skips_spacing) || attempt.SameShotRebuy ||
                      attempt.FailsSinceOffer >= wall->continue_min_failures_between;
  return spaced && attempt.Closeness >= wall->continue_min_closeness;
}

bool PolicyDecisions::SameShotRebuyDue(const WallPolicy* wall, bool missed_the_bought_shot, int times_bought) {
  // The range starts at 1, as a shot has to be bought before it can be bought again; with
  // continue_same_shot_rebuys at 0 no count fits.
  return wall && missed_the_bought_shot && times_bought >= 1 && times_bought <= wall->continue_same_shot_rebuys;
}

int PolicyDecisions::ContinueDeclinesToday(const WallPolicy* wall, int stored_declines,
                                           std::string_view last_decline_day, std::string_view today) {
  const WallPolicy& record = OrShipped(wall);
  const int stored = std::max(0, stored_declines);
  const bool same_day = !last_decline_day.empty() && last_decline_day == today;
  if (record.continue_fresh_offers_per_day < 1 || same_day) return stored;
  // Lowers the count just enough to leave room for the fresh offers: with at most 3 declines and 1
  // fresh offer, 3 stored declines become 2, while 1 stays 1. More fresh offers than allowed
  // declines give 0.
  return std::min(stored, std::max(0, record.continue_max_declines_per_level - record.continue_fresh_offers_per_day));
}

bool PolicyDecisions::ShouldForgiveNearMiss(const WallPolicy* wall, int current_level, int forgiven_this_attempt,
                                            int forgiven_this_session, int fails_on_this_level, float level_progress) {
  // Holds only below min_level, where IsInWallMode is false for the same record, so a level gets
  // either forgiveness or wall rules. With forgiveness_per_attempt at 0 nothing is forgiven.
  return wall && wall->enabled && forgiven_this_attempt < wall->forgiveness_per_attempt &&
         wall->forgiveness_per_attempt >= 1 && current_level < wall->min_level &&
         forgiven_this_session < wall->forgiveness_max_per_session &&
         fails_on_this_level >= wall->forgiveness_min_fails_on_level &&
         level_progress >= wall->forgiveness_min_progress;
}

bool ReturnerAssist::ShouldGrantExtraContinue(const WallPolicy* wall, int days_on_this_level,
                                              bool failed_since_returning, float closeness,
                                              bool already_granted_comeback_this_level) {
  // Shares its closeness bound with ShouldOfferRewardedContinue, but looks at neither min_level
  // nor the number of fails.
  return wall && wall->enabled && days_on_this_level >= 2 && !already_granted_comeback_this_level &&
         failed_since_returning && closeness >= wall->continue_min_closeness;
}

int PolicyDecisions::AppOpenCapFor(const AppOpenPolicy* app_open, int total_play_dates) {
  // 0 reads as no cap, so a caller has to test for null first, as AllowsAppOpen does.
  if (!app_open) return 0;
  const int cap = app_open->max_per_day, day = total_play_dates - app_open->min_play_dates;
  // Day 1 is the first play date on which AllowsAppOpen can say yes: with min_play_dates at 2 that
  // is date 3.
  const int ramp = day == 1 ? app_open->ramp_first_day_max : day == 2 ? app_open->ramp_second_day_max : 0;
  // A ramp can only tighten the cap: under a cap of 3, a ramp of 1 gives 1 and a ramp of 5 gives
  // 3. With no cap the ramp becomes the cap, and below 1 the ramp is off.
  return ramp >= 1 && (ramp < cap || cap < 1) ? ramp : cap;
}

bool PolicyDecisions::AllowsAppOpen(const AppOpenPolicy* app_open, int total_play_dates, int current_level,
                                    int shown_today) {
  if (!app_open || !app_open->enabled) return false;
  if (total_play_dates <= app_open->min_play_dates || current_level < app_open->min_level) return false;
  const int cap = AppOpenCapFor(app_open, total_play_dates);
  return cap < 1 || shown_today < cap;
}

bool PolicyDecisions::AppOpenGapPasses(const AppOpenPolicy* app_open, double seconds_since_last_shown) {
  return !app_open || !app_open->enabled || !app_open->launch_gap_enabled || seconds_since_last_shown < 0 ||
         seconds_since_last_shown >= app_open->min_gap_seconds;
}

bool PolicyDecisions::AppOpenLoadWanted(const AppOpenPolicy* app_open, int total_play_dates, int current_level,
                                        int shown_today, bool ad_free) {
  if (ad_free) return false;
  // Loading ahead skips the play dates, the level and the day's cap, but not the ad-free test
  // above.
  if (app_open && app_open->enabled && !app_open->load_requires_eligibility) return true;
  return AllowsAppOpen(app_open, total_play_dates, current_level, shown_today);
}

float PolicyDecisions::AppOpenRetrySeconds(const AppOpenPolicy* app_open, int consecutive_failures) {
  if (!app_open || !app_open->enabled || app_open->load_retry_first_seconds < 1) return 30;
  const float first = static_cast<float>(app_open->load_retry_first_seconds);
  const float longest = std::max(first, static_cast<float>(app_open->load_retry_max_seconds));
  // The wait doubles with each failure after the first: from 30 with a maximum of 300 it runs 30,
  // 60, 120, 240, 300. The exponent stays between 0 and 16, so a long run of failures can't push
  // the float to infinity. A maximum below the first wait is raised to it.
  return std::min(std::ldexp(first, std::min(std::max(1, consecutive_failures) - 1, 16)), longest);
}

bool PolicyDecisions::AppOpenNeedsFreshAd(const AppOpenPolicy* app_open, bool held, double held_age_minutes) {
  if (!held) return true;
  // fresh_refresh_minutes at 0 turns ageing off, and a held ad is then kept whatever its age.
  return app_open && app_open->enabled && app_open->fresh_refresh_minutes > 0 &&
         held_age_minutes >= app_open->fresh_refresh_minutes;
}

bool PolicyDecisions::SkipsFirstOpenToday(const AppOpenPolicy* app_open, int day_of_life) {
  return !app_open || !app_open->enabled ||
         (app_open->skip_first_open_of_day && day_of_life <= app_open->skip_first_open_max_day_of_life);
}

bool PolicyDecisions::ShouldAutoStart(const AppOpenPolicy* app_open, bool first_session, int current_level,
                                      int first_session_max_level, bool menu_has_something_to_show,
                                      bool replay_or_plus_mode) {
  if (replay_or_plus_mode) return false;
  // This bound is strict, while the one for returning players below includes its own level.
  if (first_session) return current_level < first_session_max_level;
  return app_open && app_open->enabled && app_open->returning_auto_start && !menu_has_something_to_show &&
         current_level <= app_open->returning_auto_start_max_level;
}

int PolicyDecisions::RewardedSkipTrigger(const SkipPolicy* skip, int algorithm_trigger) {
  const SkipPolicy& record = OrShipped(skip);
  return algorithm_trigger >= 1 && record.rewarded_trigger_personalised ? algorithm_trigger
                                                                        : record.rewarded_after_failures;
}

bool PolicyDecisions::OffersRewardedSkip(const SkipPolicy* skip, int fail_count, int granted_today,
                                         int algorithm_trigger) {
  if (!skip || !skip->enabled || !skip->rewarded_skip_enabled) return false;
  const int trigger = algorithm_trigger >= 1 ? algorithm_trigger : skip->rewarded_after_failures;
  return fail_count >= trigger && granted_today < skip->rewarded_max_per_day;
}

bool PolicyDecisions::AllowsOfferOnInstallDay(const SkipPolicy* skip, int current_level) {
  return skip && skip->enabled && skip->allow_day0_offers && current_level >= skip->day0_min_level;
}

bool PolicyDecisions::ShouldGrantReturnSkip(const StreakPolicy* streak, int current_level, int fail_count,
                                            int last_granted_level, int algorithm_trigger, bool /*is_android*/) {
  // EffectiveGrantTrigger gives 0 for a null streak, which even a fail count of 0 reaches, so the
  // null test has to come first.
  return streak && streak->enabled && current_level != last_granted_level && streak->return_grant_enabled &&
         fail_count >= EffectiveGrantTrigger(streak, algorithm_trigger);
}

int PolicyDecisions::EffectiveGrantTrigger(const StreakPolicy* streak, int algorithm_trigger) {
  if (!streak) return 0;
  return algorithm_trigger > 0 ? algorithm_trigger : streak->return_grant_after_failures;
}

int PolicyDecisions::EffectiveGrantTrigger(const StreakPolicy* streak, int algorithm_trigger, int level,
                                           bool is_android) {
  // The algorithm's trigger wins where there is one; only without it does a valid level lead to
  // the computed rung.
  if (!streak || algorithm_trigger > 0 || level < 1) return EffectiveGrantTrigger(streak, algorithm_trigger);
  return ReturnGrantRung(streak, level, is_android);
}

int PolicyDecisions::ReturnGrantRung(const StreakPolicy* streak, int level, bool is_android) {
  if (!streak) return 0;
  return RungFromTargetSeconds(streak->return_grant_after_target_seconds,
                               LevelNorm::SecsPerAttemptDeci(level, is_android), streak->return_grant_after_failures, 3,
                               500);
}

int PolicyDecisions::RungFromTargetSeconds(int target_seconds, int secs_per_attempt_deci, int fixed_fallback,
                                           int clamp_min, int clamp_max) {
  if (target_seconds <= 0 || secs_per_attempt_deci <= 0) return fixed_fallback;
  // Both times are in tenths of a second here, and adding half the divisor rounds to the nearest:
  // 300 seconds at 160 tenths per attempt is 3080 / 160, so 19 fails. 64 bits hold the product for
  // every int.
  const std::int64_t rung = (std::int64_t{target_seconds} * 10 + secs_per_attempt_deci / 2) / secs_per_attempt_deci;
  // Clamped while still 64 bits wide, so the cast can't cut the number off.
  return static_cast<int>(std::min<std::int64_t>(std::max<std::int64_t>(rung, clamp_min), clamp_max));
}

}  // namespace QV::Policy
