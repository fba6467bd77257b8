#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/ref.h"
#include "progress/rules/daily_challenge.h"

namespace QV {

class QVPreferences;

// The player's daily challenges. Days are UTC days, since everybody plays the same level on the same day.
struct QVDailyChallengeState {
  using State = const engine::Ref<QVPreferences>&;

  static int TodayUtcDay();
  static bool Enabled(State state);
  static bool IsReachable(State state);
  static int LevelForToday(State state);
  static bool ShouldOfferToday(State state);
  static void Note_Offered();
  static void Note_Engaged(State state, std::string_view measure);  // "opened", "attempted", "returned"
  static void Note_Attempt_Day(int day);
  static void Note_Try();                   // one failed attempt
  static void Bank_Daily_Try(State state);  // the same, each attempt once, however many paths report it
  static int Tries_Today();
  static void Note_Passed(State state);
  static void Note_Passed_Day(int day);
  static bool PassedToday();
  static bool AlreadyEngagedToday();

  static Policy::DailyChallenge::State::Record Read();
  static int History_Base();
  static void Heal();
  static std::string History();   // the days passed
  static std::string Attempts();  // the days entered
  static int Tracked_Days();
  static Policy::DailyChallenge::State::History::Marks Scorecard(int days);  // oldest first, today last
};

}  // namespace QV
