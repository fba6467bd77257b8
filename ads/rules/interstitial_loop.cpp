/*
 * Decides at a break in the game whether an interstitial is shown, and if not, what held it.
 * Decide first tests the gap since the last ad, the session's warmup and the grace of free fails;
 * past those it works out the interval and HoldFor's verdict, and AtTheGate ranks them among its
 * own tests. The result carries the numbers used, so after an early return the interval keeps its
 * default.
 */
#include "ads/rules/interstitial_loop.h"

#include <algorithm>

#include "policy/rules/ad_policies.h"
#include "policy/rules/policy_decisions.h"

namespace QV::Policy {
namespace {

using Outcome = InterstitialLoop::Outcome;
using Hold = InterstitialGates::Hold;

// A disabled record counts as absent: the shipped pacing holds, without caps.
const InterstitialPolicy* Live(const InterstitialPolicy* policy) { return IfEnabled(policy); }

int Grace(const InterstitialPolicy* policy, const InterstitialLoop::Input& input) {
  const InterstitialPolicy& pacing = OrShipped(Live(policy));
  int grace = pacing.session_grace_failures;
  // Early days can lengthen the grace but not shorten it.
  if (input.DayOfLife < pacing.early_life_days) grace = std::max(grace, pacing.early_life_grace_failures);
  return InterstitialGates::DayRunwayGrace(policy, grace, input.DayFirstSession, input.PlayStreak);
}

Outcome AtTheGate(const InterstitialPolicy* policy, const InterstitialLoop::Input& input, int interval, Hold hold) {
  const InterstitialPolicy* live = Live(policy);
  const InterstitialPolicy& pacing = OrShipped(live);
  // The first match names the outcome, so the order matters when several hold.
  if (input.DeclinedContinue) return Outcome::HeldDeclinedContinue;
  if (input.CurrentLevel < pacing.min_level) return Outcome::HeldMinLevel;
  if (input.Counter < interval) return Outcome::HeldInterval;
  if (input.LevelPassed && pacing.failure_only) return Outcome::HeldLevelPassed;
  // A cap below 1 means none.
  if (pacing.session_cap >= 1 && input.AdsThisSession >= pacing.session_cap) return Outcome::HeldSessionCap;
  // Worked out by the caller beforehand, but it ranks behind the tests above.
  if (hold != Hold::None) return Outcome::HeldPeakRestore;
  if (live && live->hold_after_collapsible && input.CollapsibleJustShown) return Outcome::HeldAfterCollapsible;
  return Outcome::Show;
}

}  // namespace

std::string_view InterstitialGates::Name(Hold hold) {
  // In the order of the enum, whose value is the index.
  static constexpr std::string_view kNames[] = {"None", "InstallDayLevel", "InstallDayCap", "LevelFails",
                                                "ReturningCap"};
  return kNames[static_cast<int>(hold)];
}

Hold InterstitialGates::HoldFor(const InterstitialPolicy* policy, const InterstitialBreak& now, int interval) {
  const InterstitialPolicy& record = OrShipped(policy);
  const auto reached = [&](int cap) { return cap >= 1 && now.AdsThisSession >= cap; };
  if (now.FirstSession) {
    if (now.CurrentLevel < record.install_day_min_level) return Hold::InstallDayLevel;
    // Once this time has passed since the last ad, the cap lets go; below 1 it doesn't ease at
    // all.
    const int taper = record.install_day_cap_taper_seconds;
    if (reached(record.install_day_session_cap) && (taper < 1 || now.SecondsSinceLast < taper))
      return Hold::InstallDayCap;
  } else if (reached(record.returning_session_cap)) {
    return Hold::ReturningCap;
  }
  // Waiting long enough past the interval waives the fails on the level: with interval 5 and 4
  // overdue, a counter of 9 does.
  const bool overdue =
      interval >= 1 && record.min_level_fails_overdue >= 1 && now.Counter - interval >= record.min_level_fails_overdue;
  return now.FailCount < record.min_level_fails && !overdue ? Hold::LevelFails : Hold::None;
}

int InterstitialGates::DayRunwayGrace(const InterstitialPolicy* policy, int grace, bool day_first_session,
                                      int play_streak) {
  const InterstitialPolicy& record = OrShipped(policy);
  // Outside the day's first session, or beyond the longest streak, the runway adds nothing; a
  // maximum below 1 sets no such end.
  if (!day_first_session || (record.day_runway_max_streak >= 1 && play_streak > record.day_runway_max_streak))
    return grace;
  grace = std::max(grace, record.day_runway_grace_failures);
  // Short streaks may get a still longer grace; both steps take the larger, so neither shortens
  // it.
  const bool short_streak = record.short_streak_max > 0 && play_streak <= record.short_streak_max;
  return short_streak ? std::max(grace, record.short_streak_runway_grace_failures) : grace;
}

std::string_view InterstitialLoop::Name(Outcome outcome) {
  static constexpr std::string_view kNames[] = {
      "Show",         "HeldMinGap",      "HeldWarmup",     "HeldGrace",       "HeldDeclinedContinue", "HeldMinLevel",
      "HeldInterval", "HeldLevelPassed", "HeldSessionCap", "HeldPeakRestore", "HeldAfterCollapsible"};
  return kNames[static_cast<int>(outcome)];
}

InterstitialLoop::Result InterstitialLoop::Decide(const InterstitialPolicy* policy, const WallPolicy* wall,
                                                  const Input& input) {
  const InterstitialPolicy& pacing = OrShipped(Live(policy));
  Result result;
  result.Grace = Grace(policy, input);
  result.Warmup = pacing.session_warmup_seconds;
  result.MinGap = PolicyDecisions::MinSecondsBetweenFor(wall, input.CurrentLevel, input.FailCount, input.Returner,
                                                        pacing.min_seconds_between);
  // The comma sets the outcome and then returns the whole result.
  if (input.SecondsSinceLast < result.MinGap) return result.Outcome = Outcome::HeldMinGap, result;
  if (input.SessionSeconds < static_cast<float>(result.Warmup)) return result.Outcome = Outcome::HeldWarmup, result;
  // With a grace of 2 the third fail is the first to get past.
  if (input.FailsThisSession <= result.Grace) return result.Outcome = Outcome::HeldGrace, result;

  result.ReachedGate = true;
  result.Interval = JourneyInterval(
      policy, PolicyDecisions::IntervalFor(wall, input.CurrentLevel, input.FailCount, pacing.interval, input.Returner),
      input.DaysPlayedIndex);
  const Hold hold = InterstitialGates::HoldFor(policy, input, result.Interval);
  result.Outcome = AtTheGate(policy, input, result.Interval, hold);
  // Told only if this hold decided, since an earlier gate may have come first.
  if (result.Outcome == Outcome::HeldPeakRestore) result.PeakHold = hold;
  return result;
}

int InterstitialLoop::JourneyInterval(const InterstitialPolicy* policy, int interval, int days_played_index) {
  if (!Live(policy) || policy->journey_interval_offset <= 0 || days_played_index < policy->journey_offset_from_day)
    return interval;
  // Interval 5, offset 2, least 4: max(3, 4) gives 4. An interval of 3, already below the least,
  // stays 3 by max(1, 3).
  return std::max(interval - policy->journey_interval_offset, std::min(interval, policy->journey_min_interval));
}

}  // namespace QV::Policy
