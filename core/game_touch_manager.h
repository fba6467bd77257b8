#pragma once
#include "core/component.h"
#include "engine/interface.h"

namespace QV {

class DotGameManager;

// The whole screen as one touch surface: a press plays, after the end of an attempt a release does.
class GameTouchManager final : public engine::Touchable {
 public:
  SceneRef<DotGameManager> dot_game_manager{this, "dot_game_manager"};
  bool is_touching = false;
  void OnPointerDown(const engine::PointerEvent&) override;
  void OnPointerUp(const engine::PointerEvent&) override;
};

}  // namespace QV
