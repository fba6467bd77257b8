#include "progress/rules/engagement.h"

#include <algorithm>

#include "base/date_stamps.h"
#include "base/numbers.h"
#include "policy/rules/retention_policies.h"
#include "policy/rules/shipped.h"
#include "progress/rules/daily_challenge.h"

namespace QV::Policy {
namespace {

constexpr int kReleaseMonth = 24176;  // 12 × year + month
constexpr int kArchiveDays = 30;

}  // namespace

std::string_view PlayGamesIds::AchievementAt(int level) {
  for (const auto& achievement : LevelAchievements)
    if (achievement.level == level) return achievement.id;
  return {};
}

std::string_view PlayGamesIds::FirstMissing(int current_level,
                                            const std::function<bool(std::string_view id)>& stamped) {
  for (const auto& achievement : LevelAchievements)
    if (achievement.level <= current_level && !stamped(achievement.id)) return achievement.id;
  return {};
}

int LeaderboardRank::FromScores(std::span<const std::string> holder_ids, std::span<const int> ranks,
                                std::string_view local_player_id) {
  if (local_player_id.empty()) return 0;
  for (std::size_t i = 0; i < std::min(holder_ids.size(), ranks.size()); ++i)
    if (holder_ids[i] == local_player_id) return std::max(ranks[i], 0);
  return 0;
}

bool RateRoute::Android(const SharePolicy* share, bool player_initiated, int days_since_last_sheet) {
  static const SharePolicy kShipped;
  const SharePolicy& policy = share ? *share : kShipped;
  return player_initiated && policy.rate_android_smart_route && days_since_last_sheet >= 0 &&
         days_since_last_sheet < policy.rate_sheet_min_days;
}

int RateRoute::DaysSince(std::string_view stamp, DateTime today) {
  const auto day = ParseDate(stamp, "dd_MM_yyyy");
  return day ? static_cast<int>(std::max<std::int64_t>(0, today.DayNumber() - day->DayNumber())) : -1;
}

std::string RateRoute::Stamp(DateTime today) { return DateStamps::Day(today); }

int StoryAge::MonthsSinceRelease(DateTime today) {
  return std::max(0, 12 * today.Year() + today.Month() - kReleaseMonth);
}

std::string StoryAge::Opening(int total_months) {
  const std::string credit = "Created by " + std::string(Creator);
  if (total_months < 1) return credit + " this year.";
  const int years = (total_months + 11) / 12;
  return credit + " " + Text(years) + (years == 1 ? " year" : " years") + " ago.";
}

std::string StoryAge::WithOpening(std::string_view paragraph, int total_months) {
  const std::size_t stop = paragraph.find('.');
  const bool credits = paragraph.starts_with("Founded by") || paragraph.starts_with("Created by");
  if (!credits || stop == std::string_view::npos) return std::string(paragraph);
  return Opening(total_months).append(paragraph.substr(stop + 1));
}

bool EarlyMilestone::ShouldFire(int level_reached, bool already_fired) {
  return level_reached >= Level && !already_fired;
}

bool EarlyMilestone::NotificationAskHasHappened(std::string_view push_auth_status) {
  return push_auth_status == "authorized" || push_auth_status == "denied";
}

bool EarlyMilestone::AskIsEligible(int level_reached, bool already_fired, std::string_view push_auth_status) {
  return ShouldFire(level_reached, already_fired) && NotificationAskHasHappened(push_auth_status);
}

Allocator::Candidate EarlyMilestone::CandidateFor(bool already_fired, int level_reached) {
  return {"share", Allocator::Category::Social, 60, ShouldFire(level_reached, already_fired), true};
}

int ComebackCard::MinDaysMissed(const StreakPolicy* streak) { return OrShipped(streak).grace_days + 1; }

bool ComebackCard::ShouldShow(bool enabled, const StreakPolicy* streak, int days_missed, int install_age_days,
                              bool already_shown_this_absence) {
  return enabled && install_age_days >= 7 && !already_shown_this_absence && days_missed >= MinDaysMissed(streak);
}

bool FirstTryBeat::ShouldMark(bool enabled, bool level_passed, int fails_on_this_level) {
  return enabled && level_passed && IsFirstTryWin(fails_on_this_level);
}

bool AnnounceMilestones::RungDue(std::int64_t count, std::int64_t rung, std::int64_t next_rung, bool already_shown) {
  return rung < count && !already_shown && (next_rung < 1 || next_rung >= count);
}

bool LegendArchive::ShouldShow(const LegendPolicy* legend) {
  return legend && legend->enabled && legend->legend_archive_enabled;
}

int LegendArchive::LevelForPastDay(int utc_day_number, int today_utc_day_number, int pool_max) {
  if (utc_day_number > today_utc_day_number || utc_day_number < today_utc_day_number - kArchiveDays) return 0;
  return DailyChallenge::LevelForUtcDay(utc_day_number, pool_max);
}

}  // namespace QV::Policy
