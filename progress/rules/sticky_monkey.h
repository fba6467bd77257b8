/*
 * Declares static rules that turn play figures into a named state and then into yes or no answers,
 * texts and levels. In StickyMonkey, Input goes to State, and the name that comes back is handed
 * to the questions below it, such as LastShotAllowed and MenuLine. Counters and dates come in as
 * arguments, so the caller owns the record and must bring it up to date before asking. StuckRoute
 * picks a way out from a Player snapshot, and StuckLevel works from the current level and a day
 * number.
 */
#pragma once
#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace QV::Policy {

struct StickyCore;
struct WallPolicy;

// How stuck a player is on the level they keep failing, and what the game may do about it.
struct StickyMonkey {
  // States travel as text between the functions here. Rank and FromRank turn them into numbers and
  // back, which lets a caller store a peak and compare it with the rank of "stuck".
  static constexpr std::array<std::string_view, 4> States{"fresh", "working", "stuck", "stale"};

  // A snapshot for one judgement. While a fail is being handled, FailsOnLevel must already include
  // it, even if the player's own counter does not yet.
  struct Input {
    int PlayDaysOnLevel = 0;
    int SessionsOnLevel = 0;
    int FailsOnLevel = 0;
    float ActiveSecondsOnLevel = 0;
    int FailsSinceBest = 0;
    int FailsToday = 0;
    float ActiveSecondsToday = 0;
    float TypicalFails = 0;  // medians of the recent passes
    float TypicalSeconds = 0;
  };

  static int Rank(std::string_view state);
  static std::string FromRank(int rank);
  static bool Eligible(const StickyCore* core, bool treatment, bool midnight_thunder, int day_of_life);
  static float Score(const StickyCore* core, const Input& input);
  static float Clamp(float x, float cap);
  static std::string State(const StickyCore* core, const Input& input);
  static bool EffortToday(const StickyCore* core, const Input& input);

  static bool ShowsBest(const StickyCore* core, std::string_view state);
  static int LastShotBudget(const StickyCore* core, std::string_view state);
  // UsedToday and PaidOfferedToday belong to the current level as well as the current day, so a
  // new level starts with both cleared.
  struct LastShot {
    bool EffortToday = false;
    int UsedToday = 0, DotsLeft = 0;
    float Progress = 0;
    bool PaidOfferedToday = false, PaidAvailable = false;  // the continue for an ad
  };
  // This only answers. After a yes the caller has to raise UsedToday itself.
  static bool LastShotAllowed(const StickyCore* core, std::string_view state, const LastShot& shot);
  static bool SkipOfferDue(const StickyCore* core, std::string_view state, bool effort_today, bool offered_today);
  static bool ExtraContinue(const StickyCore* core, std::string_view state);
  static bool BeatenWallMoment(const StickyCore* core, std::string_view peak_state_on_level);

  static std::string BestLabel(int best_dots, int total_dots);
  static std::string MenuLine(const StickyCore* core, std::string_view state, bool effort_today, int best_dots,
                              int total_dots);
  static std::string BeatenLabel(int play_days_on_level);
  static std::string ReminderBody(int level, int best_dots, int total_dots);

  static float Median(std::span<const float> values);
  static std::vector<float> ParseRecent(std::string_view csv);
  // The new list is the return value and has to be stored by the caller.
  static std::string AppendRecent(std::string_view csv, float value, int keep);
};

// The way out that the menu offers: "clearable" (an easier earlier level), "daily" or "none".
struct StuckRoute {
  static constexpr int MinLevel = 16, MinDaysOnLevel = 2;
  struct Player {
    int CurrentLevel = 0, FailCount = 0, DaysOnThisLevel = 0;
    bool RunInProgress = false, DailyAvailable = false, AlreadyOfferedToday = false;
    int ClearableAfterDays = 0;  // 0: never
  };
  static std::string For(const WallPolicy* wall, const Player& player);
  static bool IsStuck(const WallPolicy* wall, int current_level, int fail_count, int days_on_this_level);
  static bool DailyAvailableFor(bool reachable, bool engaged_today);
};

struct StuckLevel {
  static int BandFloor(int current_level);
  static int BandCeiling(int current_level);
  static int For(int current_level, std::int64_t utc_day_number);  // 0: none
  static bool Exists(int current_level);
};

}  // namespace QV::Policy
