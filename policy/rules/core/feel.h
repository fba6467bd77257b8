#pragma once
#include "policy/rules/shipped.h"

namespace QV::Policy {

// How a level looks and moves before and after its reveal day.
struct FeelCore {
  bool smooth_rotation = true;
  float game_camera_y = 0.25f;
  float game_camera_size = 5.05f;
  float progress_lean = 0.02f;
  float corner_logo_size = 79.2f;  // 0: hidden
  bool enlarge_shrink_as_designed = true;
  bool enlarge_grow_as_designed = false;
  bool classic_shake = true;
  bool ios_120_fps = false;
  bool classic_dot_feel = true;
  int medal_header_level = 30;
  bool medal_header_install_day = false;
  bool classic_labels = true;
  int reveal_pass_animation_day = 1;
  int reveal_feel_day = 3;
  bool kk_choose_symbol = true;
};

}  // namespace QV::Policy
