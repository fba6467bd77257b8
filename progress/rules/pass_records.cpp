/*
 * These stateless rules cover what follows a pass. A stamp of day and level tells a new pass from
 * one already counted, fails become attempts, and a stuck player may be offered an earlier,
 * quicker level. ShouldOffer makes an offer only when LapLevelFor finds a level that IsShortEnough
 * accepts.
 */
#include "progress/rules/pass_records.h"

#include <algorithm>

#include "base/numbers.h"
#include "policy/rules/level_norm.h"

namespace QV::Policy {

std::string PassCount::Stamp(std::string_view day_stamp, int level) {
  return std::string(day_stamp) + "|" + Text(level);
}

bool PassCount::ShouldCount(std::string_view stored_stamp, std::string_view day_stamp, int level) {
  return level >= 1 && stored_stamp != Stamp(day_stamp, level);
}

int PassRecord::FinalFailsFor(int recorded_fails, int live_fails, bool have_record) {
  // Without a record the recorded fails are left out, and the zero keeps a negative counter from
  // getting through.
  return std::max({0, live_fails, have_record ? recorded_fails : 0});
}

int PassRecord::AttemptsFromFails(int fails) { return SaturatingAdd(std::max(0, fails), 1); }

bool VictoryLap::IsShortEnough(int level, bool is_android) {
  const int tenths = LevelNorm::SecsPerAttemptDeci(level, is_android);
  return tenths >= 1 && tenths <= 120;
}

int VictoryLap::LapLevelFor(int current_level, int last_passed, bool is_android) {
  if (last_passed <= 0) return 0;
  const int start = std::min(last_passed, current_level - 1);
  // The nearest levels are tried first, at most 31 of them: a start of 50 goes down to 20, a start
  // of 10 down to 1.
  for (int level = start; level >= std::max(start - 30, 1); --level)
    if (IsShortEnough(level, is_android)) return level;
  return 0;
}

bool VictoryLap::ShouldOffer(bool enabled, const Player& player) {
  if (!enabled || player.OtherMode || player.AlreadyOffered) return false;
  return player.Fails >= 3 && player.CurrentLevel >= 16 &&
         LapLevelFor(player.CurrentLevel, player.LastPassed, player.IsAndroid) > 0;
}

}  // namespace QV::Policy
