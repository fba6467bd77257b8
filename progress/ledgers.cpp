// Small ledgers of the state object: XP, medals, fails.
#include <algorithm>

#include "base/numbers.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "core/today.h"
#include "engine/device.h"
#include "policy/rules/policy_decisions.h"
#include "policy/rules/retention_policies.h"
#include "progress/daily_challenge_state.h"
#include "progress/own_level.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using Policy::PolicyDecisions;

}  // namespace

// --- XP

int QVPreferences::Award_XP(int amount, std::string_view reason) {
  const Policy::XpPolicy* policy = QVPolicyBridge::XpFor(this);
  if (amount <= 0 || (policy && !policy->enabled)) return 0;
  pre_skill_value = skill_rating;
  Keep(&QVPreferences::skill_rating, std::max(0, Policy::SaturatingAdd(skill_rating, amount)));
  Debug("XP +" + Policy::Text(amount) + " (" + std::string(reason) + ") total=" + Policy::Text(skill_rating));
  return amount;
}

int QVPreferences::Award_XP_Capped(int amount, int cap_per_day, std::string_view bucket) {
  const std::string key = "xp_cap_" + std::string(bucket) + "_" + Today();
  const int used = ZSecurePrefs::GetInt(key);
  if (amount <= 0 || used >= cap_per_day) return 0;
  const int grant = std::min(cap_per_day - used, amount);
  ZSecurePrefs::SetInt(key, used + grant);
  return Award_XP(grant, bucket);
}

int QVPreferences::Award_XP_Level_Cleared(int fails, bool cleared_a_wall) {
  return Award_XP(PolicyDecisions::XpForLevelCleared(QVPolicyBridge::XpFor(this), fails, cleared_a_wall),
                  cleared_a_wall ? "wall_cleared" : "level_cleared");
}

int QVPreferences::Award_XP_Day_Played() {
  return Award_XP(PolicyDecisions::XpForDayPlayed(QVPolicyBridge::XpFor(this), play_streak), "day_played");
}

int QVPreferences::Award_XP_Streak_Milestone() {
  return Award_XP(
      PolicyDecisions::XpForStreakMilestone(QVPolicyBridge::XpFor(this), QVPolicyBridge::StreakFor(this), play_streak),
      "streak_milestone");
}

std::string QVPreferences::Xp_Rank_Name() {
  const auto& names = PolicyDecisions::XpRankNames;
  const int rank = PolicyDecisions::XpRank(skill_rating);
  return std::string(names[rank >= 0 && rank < static_cast<int>(names.size()) ? rank : 0]);
}

int QVPreferences::Xp_To_Next_Rank() { return PolicyDecisions::XpToNextRank(skill_rating); }

// A development build keeps its scores to itself.
void QVPreferences::Calculate_XP(bool update) {
  if (!update || skill_rating == pre_skill_value) return;
  pre_skill_value = skill_rating;
  if (level_passed && !engine::Device::Get().development_build) XP_Risen(*this);
}

// --- medals

std::vector<int> QVPreferences::Medal_Ladder() const { return {medal_tiers.begin(), medal_tiers.end()}; }
std::vector<int> QVPreferences::Medal_Tiers() const { return {medal_tiers.begin() + 1, medal_tiers.end()}; }

int QVPreferences::Next_Medal_Level() const {
  const auto next = std::ranges::find_if(medal_tiers, [this](int tier) { return tier > current_level; });
  return next == medal_tiers.end() || *next > last_level ? 0 : *next;
}

int QVPreferences::Current_Medal_Level() const {
  const auto ahead = std::ranges::find_if(medal_tiers, [this](int tier) { return tier >= current_level; });
  return ahead == medal_tiers.begin() ? 0 : *std::prev(ahead);
}

engine::PicturePtr QVPreferences::Medal_Image(int index) const {
  return index >= 0 && index < static_cast<int>(medal_tier_images.size()) ? medal_tier_images[index] : nullptr;
}

// --- fails, each attempt once however many paths report it

void QVPreferences::Reset_Fail_Banking() { fail_banked_this_attempt = daily_try_banked_this_attempt = false; }

void QVPreferences::Bank_Level_Fail() {
  if (!On_Own_Level() || std::exchange(fail_banked_this_attempt, true)) return;
  QVOwnLevel::Failed_Last = true;
  Keep(&QVPreferences::fail_count, fail_count + 1);
  if (fail_count > most_failed_level_count) {
    Keep(&QVPreferences::most_failed_level_count, fail_count);
    Keep(&QVPreferences::most_failed_level, current_level);
  }
  ZSecurePrefs::Save();
}

void QVPreferences::Bank_Daily_Try() {
  if (whose_ != Whose::Daily || !level_failed || std::exchange(daily_try_banked_this_attempt, true)) return;
  QVDailyChallengeState::Note_Try();
}

// Stored when a level is over and when the player leaves, not at every dot.
void QVPreferences::Store_Play_Counts() const {
  using P = QVPreferences;
  for (int P::*const count : {&P::dots_shot, &P::dots_landed, &P::levels_failed, &P::first_try_passes}) Keep(count);
  ZSecurePrefs::Save();
}

}  // namespace QV
