#pragma once
#include <string_view>

#include "core/component.h"

namespace QV {

// This install's wordings of the rating prompt, the share card and the share text.
struct QVCopyArms {
  using State = const Ref<QVPreferences>&;

  static bool Enabled(State state);
  static int Arm(State state, std::string_view surface, int arms);
  static int Rate(State state);
  static int Share_Card(State state);
  static int Share_Text(State state);
  static void Publish(State state);  // as the user property "copy_arms"
};

}  // namespace QV
