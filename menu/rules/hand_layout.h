#pragma once
#include <string_view>

namespace QV::Policy {

// The menu's buttons for the left hand mirror those for the right one.
struct HandLayout {
  static constexpr bool IsLeftHanded(bool option_enabled, bool chosen) { return option_enabled && chosen; }
  static constexpr float NavX(float authored_x, bool left_handed) { return left_handed ? -authored_x : authored_x; }
  static constexpr std::string_view LabelFor(bool left_handed) {
    return left_handed ? "Left Hand Mode" : "Right Hand Mode";
  }
  // Of the zoom button, which stands alone when the hand cannot be chosen.
  static constexpr float ZoomButtonX(bool toggle_shown, float paired_x) { return toggle_shown ? paired_x : 0; }
};

}  // namespace QV::Policy
