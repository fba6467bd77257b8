#pragma once
#include <vector>

#include "core/component.h"
#include "engine/camera.h"
#include "engine/text.h"

namespace QV {

// What a board wears: the two inks of the mode, or the player's own colours.
struct BoardColours {
  engine::Colour ground, ink;
  engine::Colour print;  // numbers and words on balls
  engine::Colour words;  // on the ground
  static BoardColours Of(const QVPreferences& state);
};

// Colours the board for a fresh attempt and after every retry.
class QVDotLightDarkManager final : public QVComponent {
 public:
  SceneRef<engine::Camera> camera_obj{this, "camera_obj"};
  std::vector<Ref<engine::Sprite>> layer_1;  // in the ink
  std::vector<Ref<engine::Text>> text_1;     // printed on it

  void Set_Mode();

 protected:
  void OnEnable() override { Set_Mode(); }
};

}  // namespace QV
