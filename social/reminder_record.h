#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/ref.h"
#include "social/rules/reminders.h"

namespace QV {

class QVPreferences;

// What the player wants of reminders, and what the game remembers of those it set. QVNotificationManager hands them to
// the phone.
struct QVReminders {
  using State = const engine::Ref<QVPreferences>&;
  using Time = Policy::PushSchedule::Time;

  // --- what the player wants
  static bool Daily_On(const QVPreferences& state);
  static void Set_Daily(QVPreferences& state, bool on);
  static std::optional<Time> Daily_Time();  // none before the first was set
  static void Set_Daily_Time(Time time);
  static bool Time_Chosen();  // by the player: the game no longer changes it
  static void Choose_Time(Time time);
  static bool Turned_Off();  // by the player: only their own wish turns it on again
  static void Turn_Off(QVPreferences& state);
  static void Heed_Earlier_Turn_Off();  // which left the daily challenge's on: once, it may be wished for since
  static void Wish_For();
  static bool Challenge_On();
  static void Set_Challenge(bool on);
  static bool Held_Back(State state);  // the Midnight experience sends none until the player chooses a time

  // --- the daily one, as it waits
  static constexpr std::string_view Usual = "generic", Stuck = "sticky:", Challenge = "challenge:";
  static std::string Daily_Words();  // one of these, and after a colon what it says
  static void Note_Daily_Words(std::string_view words);
  static int Note_Hour(int hour);          // answers the one before, -1 at first
  static bool First_Look_At_Hour_Today();  // true once a day
  static void Note_Waiting(int waiting);   // 1 it waits, 0 it doesn't, -1 unknown
  static int Waiting();

  // --- the others
  static void Note_Streak_Ending(Policy::DateTime fire_local);
  static bool Streak_Ending_Set_For(Policy::DateTime fire_local);
  static bool Nudged_Today();  // to play another round
  static void Note_Nudge();
  static std::string First_Day_Words();  // by their name; "" before the first
  static void Note_First_Day(std::string_view words);
  static std::string Last_Punchy_Line();
  static void Note_Punchy_Line(std::string_view line);
  static int Forced_Words();                           // by a tester
  static bool Counts_As_Opened(std::string_view key);  // true once for each

  // --- the hour of those whose time the player left to the game
  static int Peak_Hour();              // at which they mostly play; -1 while unknown
  static int Usual_Hour(State state);  // when they mostly play, else when they installed the game
  static bool Repair_Install_Hour_Once(State state);
};

}  // namespace QV
