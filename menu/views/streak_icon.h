#pragma once
#include "core/component.h"
#include "engine/interface.h"
#include "engine/text.h"

namespace QV {

// The streak's badge: the days, and as many dots round them. It grows in steps once the streak is long.
class SetStreakIcon final : public QVComponent {
 public:
  SceneRef<engine::Image> dots{this, "dots"};
  SceneRef<engine::Text> number{this, "number"};
  void Set_Icon();

 protected:
  void OnEnable() override { Set_Icon(); }
};

}  // namespace QV
