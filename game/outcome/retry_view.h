#pragma once
#include "core/component.h"
#include "engine/interface.h"
#include "engine/text.h"

namespace QV {

// Counts down to the next attempt. Asleep, as the road past the menu is (skip_road.h).
class RetryViewManager final : public QVComponent {
 public:
  int counter = 2;  // seconds
  SceneRef<engine::Text> label{this, "label"};
  SceneRef<engine::Group> group{this, "group"};
  void UpdateCounter();

 protected:
  void OnEnable() override;
};

RetryViewManager& Build_Retry_View(engine::Object& hud, engine::Colour words);

}  // namespace QV
