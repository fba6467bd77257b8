#pragma once
#include <functional>
#include <vector>

#include "core/scene_exit.h"

namespace QV {

class DotGameManager;

// How every board leaves, by every way out: balls, logo and cards shrink, lines grow thin, what lies flat fades. The
// first hub stays and becomes the next scene's ball.
class BoardExit final : public SceneExit {
 public:
  static constexpr float kSeconds = 0.12f;
  BoardExit() { late_order = 99; }  // after all that moves the board, before the 3D view
  SceneRef<DotGameManager> game{this, "game"};

  float Leave(std::string_view next) override;

 protected:
  void OnLateFrame() override;

 private:
  void Take_Down(engine::Object& piece, bool on_interface);
  void Shrink(engine::Object& piece);

  std::vector<std::function<void(float)>> pieces;  // each told how much of it is left
  float elapsed = 0;
};

}  // namespace QV
