#pragma once
#include "core/preferences.h"

namespace QV {

// Marks the two dots that met; the flash blinks it by `visible`. In the 3D view a lens ball takes its place.
class Highlight_Overlap final : public engine::Component {
 public:
  bool dark_mode = false;
  Ref<engine::Sprite> circle1Renderer, circle2Renderer;  // the shot, and what it struck
  bool lens_hidden = false;                              // the 3D view draws the first circle
  bool visible = false;
  void Mark(engine::Object& a, engine::Object& b, bool dark) {
    circle1Renderer = a.find<engine::Sprite>();
    circle2Renderer = b.find<engine::Sprite>();
    dark_mode = dark;
    visible = true;
  }
};

}  // namespace QV
