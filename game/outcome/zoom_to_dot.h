#pragma once
#include "core/component.h"
#include "engine/camera.h"

namespace QV {

// While on, the flat camera glides to a target and closes in on it.
class ZoomToDot final : public engine::Component {
 public:
  SceneRef<engine::Camera> orthoCamera{this, "orthoCamera"};
  Ref<engine::Object> targetObject;
  float zoomSpeed = 2;                           // of the way, each second
  float minOrthoSize = 0.1f, maxOrthoSize = 10;  // the camera's distance to the target lies above the second: it is the
                                                 // size that a close-up ends with
  bool zoomIn = true;
  float lift = 0;  // the target's place above the screen's middle, of its height

 protected:
  void OnLateFrame() override;
};

}  // namespace QV
