#pragma once
#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <string_view>

#include "ads/rules/allocator.h"
#include "base/dates.h"

namespace QV::Policy {

struct LegendPolicy;
struct SharePolicy;
struct StreakPolicy;

struct PlayGamesIds {
  struct LevelAchievement {
    int level;
    std::string_view id;
  };
  static constexpr LevelAchievement LevelAchievements[] = {{10, "jj2_achievement_10"},
                                                           {15, "jj2_achievement_15"},
                                                           {20, "jj2_achievement_20"},
                                                           {25, "jj2_achievement_25"},
                                                           {30, "jj2_achievement_30"}};

  // Both answer an empty id for "none".
  static std::string_view AchievementAt(int level);
  static std::string_view FirstMissing(int current_level, const std::function<bool(std::string_view id)>& stamped);
};

struct LeaderboardRank {
  static int FromScores(std::span<const std::string> holder_ids, std::span<const int> ranks,
                        std::string_view local_player_id);  // 0 when the player is not among them
};

struct RateRoute {
  // True: open the store page, because the review sheet would stay closed so soon after the last one.
  static bool Android(const SharePolicy* share, bool player_initiated, int days_since_last_sheet);
  static int DaysSince(std::string_view stamp, DateTime today);  // −1 when the stamp is no day
  static std::string Stamp(DateTime today);
};

// The first sentence of the about story, which ages with the game.
struct StoryAge {
  static constexpr std::string_view Creator = "Tarnwick";

  static int MonthsSinceRelease(DateTime today);
  static std::string Opening(int total_months);
  static std::string WithOpening(std::string_view paragraph, int total_months);
};

// The small celebration of level 15, which may ask for a share.
struct EarlyMilestone {
  static constexpr int Level = 15;

  static bool ShouldFire(int level_reached, bool already_fired);
  static bool NotificationAskHasHappened(std::string_view push_auth_status);
  static bool AskIsEligible(int level_reached, bool already_fired, std::string_view push_auth_status);
  static Allocator::Candidate CandidateFor(bool already_fired, int level_reached);
};

struct ComebackCard {
  static int MinDaysMissed(const StreakPolicy* streak);
  static bool ShouldShow(bool enabled, const StreakPolicy* streak, int days_missed, int install_age_days,
                         bool already_shown_this_absence);
};

struct FirstTryBeat {
  static constexpr std::string_view RegisteredMoment = "first_try_pass";

  static bool IsFirstTryWin(int fails_on_this_level) { return fails_on_this_level < 1; }
  static bool ShouldMark(bool enabled, bool level_passed, int fails_on_this_level);
};

struct AnnounceMilestones {
  // Only the highest rung passed is ever due. next_rung below 1: there is none.
  static bool RungDue(std::int64_t count, std::int64_t rung, std::int64_t next_rung, bool already_shown);
};

// The daily challenges of the last 30 days.
struct LegendArchive {
  static bool ShouldShow(const LegendPolicy* legend);
  static int LevelForPastDay(int utc_day_number, int today_utc_day_number, int pool_max);  // 0: not in the archive
};

}  // namespace QV::Policy
