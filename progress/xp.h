#pragma once
#include <string>
#include <string_view>

#include "core/signal.h"
#include "engine/ref.h"

namespace QV {

class QVPreferences;

// The points a player earns, and their rank. Awards answer what was given.
struct QVXp {
  using State = const engine::Ref<QVPreferences>&;

  static int Award(State state, int amount, std::string_view reason);
  static int Award_Capped(State state, int amount, int cap_per_day, std::string_view bucket);
  static int Award_Level_Cleared(State state, int fails, bool cleared_a_wall);
  static int Award_Day_Played(State state);
  static int Award_Streak_Milestone(State state);
  static std::string Rank_Name(State state);
  static int To_Next_Rank(State state);

  static void Tell_Risen(State state);
  static inline Signal<QVPreferences&> Risen;  // after a pass, for the leaderboards
};

}  // namespace QV
