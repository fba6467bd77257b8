#pragma once
#include "core/component.h"
#include "engine/text.h"

namespace QV {

// The time of day at the top of a scene, "9:05 PM".
class QV_Clock_View final : public QVComponent {
 public:
  SceneRef<engine::Text> label_1{this, "label_1"};
  void Set_Clock_Label();

 protected:
  void OnEnable() override;
};

}  // namespace QV
