// What moves the flat camera at the end of an attempt. It has one owner at a time.
#include <algorithm>
#include <cmath>

#include "engine/time.h"
#include "game/outcome/camera_shake_manager.h"
#include "game/outcome/zoom_to_dot.h"

namespace QV {

void ZoomToDot::OnLateFrame() {
  if (!orthoCamera || !orthoCamera->orthographic || !targetObject) return;
  engine::Object& eye = orthoCamera->object();
  const engine::Vec3 from = eye.world_position(), to = targetObject->world_position();
  const float distance = engine::Length(to - from);
  const float size = std::clamp(zoomIn ? distance : maxOrthoSize - distance, minOrthoSize, maxOrthoSize);
  const float share = std::clamp(engine::Time::delta() * zoomSpeed, 0.0f, 1.0f);
  orthoCamera->size = engine::Mix(orthoCamera->size, size, share);
  eye.set_world_position(engine::Mix(from, {to.x, to.y - 2 * orthoCamera->size * lift, from.z}, share));
}

void CameraShakeManager::GenerateImpulse(std::optional<engine::Vec2> direction) {
  if (direction) shakeDirection = *direction;
  elapsed = 0;
  timer = decayTime;
}

void CameraShakeManager::StopShake() {
  timer = 0;
  if (originalPosition) object().set_position(*originalPosition);
}

void CameraShakeManager::OnFrame() {
  if (!originalPosition) originalPosition = object().position();
  if (!isShaking()) return object().set_position(*originalPosition);
  const float p = std::clamp(elapsed / decayTime, 0.0f, 1.0f), falloff = 1 - (3 * p * p - 2 * p * p * p);
  const float offset = falloff * amplitude * std::cos(2 * engine::kPi * frequency * elapsed);
  object().set_position(*originalPosition + engine::Normalised(engine::Vec3(shakeDirection)) * offset);
  elapsed += engine::Time::delta();
  timer -= engine::Time::delta();
  if (!isShaking()) StopShake();
}

}  // namespace QV
