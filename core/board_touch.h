#pragma once
#include "engine/interface.h"

namespace QV {

// The board as a touch surface; the game has one (game/game_touch_manager.h).
struct BoardTouch : engine::Touchable {
  bool is_touching = false;
};

// What leaves is out of the way of the buttons under it, which wait a moment for a thumb. A board waits for none.
inline void Let_Touches_Through(engine::Group& leaving) {
  if (!engine::FindAny<BoardTouch>()) leaving.blocks_touches = false;
}

}  // namespace QV
