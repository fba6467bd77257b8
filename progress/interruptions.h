#pragma once
#include <string_view>

#include "engine/ref.h"

namespace QV {

class QVPreferences;

// What has come between the player and the game lately, and what was held back for it.
struct QVInterruptions {
  using State = const engine::Ref<QVPreferences>&;

  static void Record_Level_End();
  static void Record_Interruption(State state);
  static bool Push_Ask_May_Interrupt();

  static void Record_Suppression(std::string_view reason);  // one of Allocator::Reason::All
  static int Suppression_Count(std::string_view reason);
  static void Record_Rate_Ask_Blocked(State state, std::string_view reason);
};

}  // namespace QV
