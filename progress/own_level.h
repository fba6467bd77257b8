#pragma once
#include "core/launch.h"
#include "engine/ref.h"

namespace QV {

class QVPreferences;

// How the player's own level is left behind. What that changes is written here and nowhere else, at once.
struct QVOwnLevel {
  using State = const engine::Ref<QVPreferences>&;

  static void Passed(State state);              // the current one: its result, what the day counts, and the next level
  static void Move_To(State state, int level);  // also skipped to, restored or jumped to: that counts no pass

  static inline PerLaunch<bool> Failed_Last;  // its last attempt, whatever was played since
};

}  // namespace QV
