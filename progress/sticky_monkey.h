#pragma once
#include <string>
#include <string_view>

#include "core/signal.h"
#include "engine/ref.h"

namespace QV {

class QVPreferences;

// How long the player has been stuck on the current level, and what the game does about it. Only the player's own
// ladder counts: replays, the daily and the rounds change nothing. Every tracked install keeps records; what a player
// sees is for the treatment arm alone.
struct QVStickyMonkey {
  using State = const engine::Ref<QVPreferences>&;

  static inline Signal<QVPreferences&> Changed;  // what a reminder would say

  static bool Tracking(State state);
  static bool Treatment(State state);
  static void Note_Session(State state);

  // --- a fail, before it is counted in the state's fail_count
  static void Note_Fail(State state, int dots_placed, int total_dots);
  static std::string Fail_Label(State state);  // right after Note_Fail; "" for none
  static bool Last_Shot(State state, int dots_left, float progress, bool paid_continue_available);
  static void Note_Continue_Offered(State state);
  static bool Extra_Continue_Due(State state);

  // --- the menu after it
  static std::string Menu_Fail_Line(State state);
  static bool Skip_Offer_Due(State state);
  static void Note_Skip_Offered(State state);

  // --- a pass, while current_level is still the passed level
  static std::string Note_Pass(State state);  // the pass screen's label in place of its own; "" for none
  static bool Beaten_For(State state, int level_just_passed);

  static std::string Reminder_Body(State state);  // "" for the usual lines
  static std::string Current_State(State state);  // one of Policy::StickyMonkey::States

  // --- for testers
  static std::string Readout(State state);
  static void Prime_For_Test(State state, bool stale);
  static void Reset_Today_For_Test();
  static void Reset_For_Test(State state);
  static std::string Override();
  static bool Override_Allowed();
  static bool Set_Override(std::string_view value);  // "on", "off" or "" to clear
};

}  // namespace QV
