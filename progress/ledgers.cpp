// Small ledgers of the state object: XP, medals, fails, share and rate asks.
#include <algorithm>

#include "base/date_stamps.h"
#include "base/numbers.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "core/today.h"
#include "engine/device.h"
#include "engine/time.h"
#include "policy/rules/policy_decisions.h"
#include "policy/rules/retention_policies.h"
#include "progress/daily_challenge_state.h"
#include "progress/own_level.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using Policy::PolicyDecisions;

void Store(std::string_view key, int value) {
  ZSecurePrefs::SetInt(key, value);
  ZSecurePrefs::Save();
}

// The days of the rate asks that can be read; `garbled` counts the others.
std::vector<std::int64_t> Ask_Days(const std::string& stamps, int* garbled = nullptr) {
  std::vector<std::int64_t> days;
  for (const std::string& stamp : Policy::Split(stamps, ',')) {
    if (stamp.empty()) continue;
    if (const auto day = Policy::ParseDate(Policy::Trim(stamp), "dd_MM_yyyy"))
      days.push_back(day->DayNumber());
    else if (garbled)
      ++*garbled;
  }
  return days;
}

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

// --- asks

int QVPreferences::Last_Share_Tier() { return ZSecurePrefs::GetInt("last_share_tier", -1); }
void QVPreferences::Note_Share_Tier(int tier) { Store("last_share_tier", tier); }
void QVPreferences::Note_Rate_Ask_Level(int level) { Keep(&QVPreferences::last_rate_level, level); }

std::string QVPreferences::Rate_Ask_Stamps() {
  std::string stamps = ZSecurePrefs::GetString("rate_ask_dates");
  const int count = stamps.empty() ? ZSecurePrefs::GetInt("rate_asks_made") : 0;
  if (count <= 0) return stamps;
  // Older installs kept a count without days: the asks count as made on the install day.
  std::string install_day = ZSecurePrefs::GetString("install_date");
  if (install_day.empty()) install_day = Today();
  stamps = Policy::Join(std::vector<std::string>(static_cast<std::size_t>(count), install_day), ",");
  ZSecurePrefs::SetString("rate_ask_dates", stamps);
  ZSecurePrefs::Save();
  return stamps;
}

int QVPreferences::Rate_Asks_Made(int window_days) {
  int garbled = 0;
  const std::int64_t cut_off = engine::Clock::Local().DayNumber() - std::max(window_days, 0);
  const auto days = Ask_Days(Rate_Ask_Stamps(), &garbled);
  return garbled + static_cast<int>(std::ranges::count_if(days, [&](std::int64_t day) { return day > cut_off; }));
}

int QVPreferences::Days_Since_Last_Rate_Ask() {
  const std::int64_t today = engine::Clock::Local().DayNumber();
  int fewest = -1;
  for (const std::int64_t day : Ask_Days(Rate_Ask_Stamps()))
    if (const int days = static_cast<int>(today - day); days >= 0 && (fewest < 0 || days < fewest)) fewest = days;
  return fewest;
}

void QVPreferences::Note_Rate_Ask() {
  const std::string stamps = Rate_Ask_Stamps();
  ZSecurePrefs::SetString("rate_ask_dates", stamps.empty() ? Today() : stamps + "," + Today());
  Store("rate_asks_made", Policy::SaturatingAdd(ZSecurePrefs::GetInt("rate_asks_made"), 1));
}

}  // namespace QV
