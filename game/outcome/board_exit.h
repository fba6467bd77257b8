#pragma once
#include "core/scene_exit.h"

namespace QV {

class DotGameManager;

// How every board leaves, by every way out: balls, logo and cards shrink, lines grow thin, what lies flat fades. The
// first hub stays and becomes the next scene's ball.
class BoardExit final : public SceneExit {
 public:
  SceneRef<DotGameManager> game{this, "game"};

  float Leave(std::string_view next) override;

 private:
  void Take_Down(engine::Object& piece);
  void Thin(engine::Line& line);
  void Fade_Shadows();
};

}  // namespace QV
