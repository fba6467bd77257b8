#pragma once
#include "core/board_touch.h"
#include "core/component.h"

namespace QV {

class DotGameManager;

// The whole screen as one touch surface: a press plays; after the end of an attempt a release does, of a press that
// came after it too. The finger of the fatal shot is still down.
class GameTouchManager final : public BoardTouch {
 public:
  SceneRef<DotGameManager> dot_game_manager{this, "dot_game_manager"};
  bool began_after_the_end = false;
  void OnPointerDown(const engine::PointerEvent&) override;
  void OnPointerUp(const engine::PointerEvent&) override;
  void OnPointerClick(const engine::PointerEvent&) override;
};

}  // namespace QV
