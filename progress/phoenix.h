#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/ref.h"

namespace QV {

class QVPreferences;

// The Ririvuv experience: a short climb of 15 levels, numbered anew. Every level number that a player sees goes through
// Shown_Level.
struct QVPhoenix {
  using State = const engine::Ref<QVPreferences>&;

  static bool On(State state);
  // Who passes a level under its own number, since this was switched off, keeps these numbers for good.
  static void Note_Pass(State state);
  static const std::vector<int>& Ladder();
  static int Shown_Level(State state, int level);
  static int Shown_Own_Level(State state);                            // who has passed the last one stays there
  static int Level_Shown_As(State state, int shown);                  // the other way round
  static std::string Shown_Text(State state, std::string_view text);  // "LEVEL 12 - …" renumbered

  // --- the card that sends a player home who failed often at the first wall
  static bool Rest_Card_Due(State state);
  static void Show_Rest_Card(State state);
  static void Rest_Keep_Pressed(State state);
  static bool Rest_Shown_Today();
  struct Push_Copy {
    std::string title, body, copy_id;  // all empty: the usual copy
    explicit operator bool() const { return !copy_id.empty(); }
  };
  static Push_Copy Day2_Push_Copy(State state);

  // --- for testers
  static bool Forced_On();
  static std::string Override();
  static bool Override_Allowed();
  static bool Set_Override(std::string_view value);  // "on", "off" or "" to clear
};

}  // namespace QV
