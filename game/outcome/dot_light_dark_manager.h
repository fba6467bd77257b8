#pragma once
#include <vector>

#include "core/component.h"
#include "engine/camera.h"
#include "engine/text.h"

namespace QV {

// What a board wears: the two inks of the mode, or the player's own colours. Ink follows the ground that is there, and
// an own colour too close to it grows darker or lighter until it stands out.
struct BoardColours {
  engine::Colour ground, ink;
  bool dark = false;     // the ground, whatever the mode: so are shadows, coloured pieces and a pass
  engine::Colour print;  // numbers and words on balls
  engine::Colour words;  // on the ground
  bool pale_ink = false;
  static BoardColours Of(const QVPreferences& state);
  // The ground that tells a fail or a pass: darker or lighter where own dots of its colour would be lost on it.
  engine::Colour Told_By(engine::Colour ground) const;
};

// A coloured piece: one of the ground's colour lies in shade.
engine::Colour Apart_From(engine::Colour ground, engine::Colour piece);

// Colours the board for a fresh attempt and after every retry.
class QVDotLightDarkManager final : public QVComponent {
 public:
  SceneRef<engine::Camera> camera_obj{this, "camera_obj"};
  BoardColours worn;                         // since the attempt began
  std::vector<Ref<engine::Sprite>> layer_1;  // in the ink
  std::vector<Ref<engine::Text>> text_1;     // printed on it

  void Set_Mode();
  engine::Colour Seen(engine::Colour piece) const;  // as it is drawn now
  void Print_On(engine::Colour ball);               // keeps the number readable on a hub that isn't ink

 protected:
  void OnEnable() override { Set_Mode(); }
};

}  // namespace QV
