#pragma once
#include <functional>
#include <string_view>

#include "game/mechanics/kk/rules/kk_ladder.h"

namespace levels {

// A row in the making: what is set stays, the designer finds the rest.
struct KKDraft {
  QV::Policy::KKLadder::Level level;
  bool queues_set = false, blanks_set = false, speed_set = false;
};

// Lessons, milestones and the rows at the edge of what the table holds.
struct KKLandmark {
  int level;
  std::string_view card, teaches;
  std::function<void(KKDraft&)> hold;
};
const KKLandmark* KKLandmarkOf(int level);  // null for any other row

}  // namespace levels
