#pragma once
#include "core/preferences.h"

namespace QV {

// Marks the two dots that met.
class Highlight_Overlap final : public engine::Component {
 public:
  bool dark_mode = false;
  Ref<engine::Object> circle1, circle2;
  void Mark(engine::Object& a, engine::Object& b, bool dark) {
    circle1 = a;
    circle2 = b;
    dark_mode = dark;
  }
};

}  // namespace QV
