#pragma once
#include "engine/interface.h"

namespace QV {

// The board as a touch surface; the game has one (game/game_touch_manager.h).
struct BoardTouch : engine::Touchable {
  bool is_touching = false;
};

}  // namespace QV
