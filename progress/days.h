#pragma once
#include <cstddef>
#include <string_view>

#include "engine/ref.h"

namespace QV {

class QVPreferences;

// The player's days of life, of which the install day is 0, and the days on which they played. What rules read follows
// a staged day (journey_day_state.h); what is reported stays true.
struct QVDays {
  using State = const engine::Ref<QVPreferences>&;

  static int Since_Install();  // QVInstall::Day_Of_Life, or that of the staged day
  static void Set_What_Day_Flag_User_Is(State state);

  // --- on which they played
  static bool Save_Today_Play_Date(State state);  // false: it was counted
  static bool To_Greet();                         // what happens once a day is still to come, whatever the clock does
  static void Note_Greeted();
  static int Get_Total_Play_Dates(State state);
  static int Get_Stored_Play_Dates(State state);

  // --- the level that the last logged start of a day was on, for the first days
  static void Read_Session_Levels(State state);
  static void Keep_Session_Level(State state, std::size_t day);

  // --- what analytics is told
  static int Reported_Play_Dates(State state);
  static bool Reported_First_Session(State state);
  static int Reported_Day_User(State state);
  static void Log_DN_Usage(State state);
  static void Log_Returning_Test_Data(State state);                              // asleep
  static void Detailed_User_Returning_Log(State state, std::string_view event);  // asleep
};

}  // namespace QV
