/*
 * Adds earned points to skill_rating and reads the player's rank from that total. The special
 * awards work out an amount and hand it to Award, which does the adding and answers what was
 * given, 0 if refused. Award leaves the earlier total in pre_skill_value, and Tell_Risen compares
 * the two later to tell listeners of a rise.
 */
#include "progress/xp.h"

#include <algorithm>

#include "base/numbers.h"
#include "core/preferences.h"
#include "core/stored.h"
#include "core/today.h"
#include "engine/device.h"
#include "policy/rules/policy_decisions.h"
#include "policy/rules/retention_policies.h"
#include "remote/policy_bridge.h"

namespace QV {

using Policy::PolicyDecisions;

namespace {
constexpr StoredEach<int> kGiven{"xp_cap_"};  // by bucket and day
}

int QVXp::Award(State state, int amount, std::string_view reason) {
  const Policy::XpPolicy* policy = QVPolicyBridge::XpFor(state);
  // A missing policy does not stop an award; only one that is there and switched off does.
  if (amount <= 0 || (policy && !policy->enabled)) return 0;
  state->pre_skill_value = state->skill_rating;
  // The sum stops at the limit of int instead of overflowing, and a negative total is lifted to 0:
  // -50 plus 20 is kept as 0.
  state->Keep(&QVPreferences::skill_rating, std::max(0, Policy::SaturatingAdd(state->skill_rating, amount)));
  state->Debug("XP +" + Policy::Text(amount) + " (" + std::string(reason) +
               ") total=" + Policy::Text(state->skill_rating));
  return amount;
}

int QVXp::Award_Capped(State state, int amount, int cap_per_day, std::string_view bucket) {
  // The day is part of the key, so a new day starts from 0 without a reset.
  const std::string today = std::string(bucket) + "_" + Today();
  const int given = kGiven.Get(today);
  if (amount <= 0 || given >= cap_per_day) return 0;
  // With a cap of 50 and 40 given, an award of 25 is cut to 10; the next one that day gets 0.
  const int grant = std::min(cap_per_day - given, amount);
  kGiven.Set(today, given + grant);
  return Award(state, grant, bucket);
}

int QVXp::Award_Level_Cleared(State state, int fails, bool cleared_a_wall) {
  return Award(state, PolicyDecisions::XpForLevelCleared(QVPolicyBridge::XpFor(state), fails, cleared_a_wall),
               cleared_a_wall ? "wall_cleared" : "level_cleared");
}

int QVXp::Award_Day_Played(State state) {
  return Award(state, PolicyDecisions::XpForDayPlayed(QVPolicyBridge::XpFor(state), state->play_streak), "day_played");
}

int QVXp::Award_Streak_Milestone(State state) {
  return Award(state,
               PolicyDecisions::XpForStreakMilestone(QVPolicyBridge::XpFor(state), QVPolicyBridge::StreakFor(state),
                                                     state->play_streak),
               "streak_milestone");
}

std::string QVXp::Rank_Name(State state) {
  const auto& names = PolicyDecisions::XpRankNames;
  const int rank = PolicyDecisions::XpRank(state->skill_rating);
  // A rank outside the table falls back to the first name.
  return std::string(names[rank >= 0 && rank < static_cast<int>(names.size()) ? rank : 0]);
}

int QVXp::To_Next_Rank(State state) { return PolicyDecisions::XpToNextRank(state->skill_rating); }

// A development build keeps its scores to itself.
void QVXp::Tell_Risen(State state) {
  if (state->skill_rating == state->pre_skill_value) return;
  // Levelled before the signal, so a second call finds no difference and does not tell the same
  // rise again.
  state->pre_skill_value = state->skill_rating;
  if (state->level_passed && !engine::Device::Get().development_build) Risen(*state);
}

}  // namespace QV
