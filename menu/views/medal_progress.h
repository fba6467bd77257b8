#pragma once
#include "core/component.h"
#include "engine/interface.h"
#include "engine/text.h"

namespace QV {

// A ring that fills from one medal to the next.
class SetMedalProgress final : public QVComponent {
 public:
  SceneRef<engine::Image> medal_progress{this, "medal_progress"};
  SceneRef<engine::Image> progress_background{this, "progress_background"};
  SceneRef<engine::Text> medal_text{this, "medal_text"};
  engine::Colour light_color, dark_color;  // of the background
  float progress_to_next_medal = 0;        // 0.025 … 1

  void Set_Progress();
  void Set_Progress_Back();  // after a change between light and dark
  bool Check_If_On_Medal();  // the current level is one that earns a medal; asleep

 protected:
  void OnEnable() override;
};

// The medal held, or a lock before the first one.
class SetCurrentMedal final : public QVComponent {
 public:
  SceneRef<engine::Image> medal_image{this, "medal_image"};
  SceneRef<engine::Object> medal_lock{this, "medal_lock"};
  void SetMedal();

 protected:
  void OnEnable() override { SetMedal(); }
};

}  // namespace QV
