#pragma once
#include "core/theme.h"
#include "engine/interface.h"

namespace QV {

// Balls that rain over a canvas, as many as `most`, each once.
class Confetti final : public engine::Component {
 public:
  int most = 150;
  float gravity = -80;                     // units/s², on top of the speed that each begins with
  engine::Colour accent = Theme::kPassed;  // of each fourth ball; the others are paper
  void Restart();

 protected:
  void OnFrame() override;

 private:
  struct Ball {
    engine::Ref<engine::Object> object;
    engine::Vec2 from, speed;
    float falls_after;  // seconds
  };
  std::vector<Ball> balls;
  float age = 0;
};

}  // namespace QV
