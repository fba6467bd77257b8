#pragma once
#include <optional>

#include "core/component.h"

namespace QV {

// Shakes the object it is on, the game's camera, and holds it at home while it is on: off while others move the camera.
class CameraShakeManager final : public engine::Component {
 public:
  float amplitude = 2, frequency = 20, decayTime = 0.3f;  // world units, each second, seconds
  engine::Vec2 shakeDirection{0, 1};

  void GenerateImpulse(std::optional<engine::Vec2> direction = {});
  void StopShake();
  bool isShaking() const { return timer > 0; }

 protected:
  void OnFrame() override;

 private:
  std::optional<engine::Vec3> originalPosition;
  float timer = 0, elapsed = 0;
};

}  // namespace QV
