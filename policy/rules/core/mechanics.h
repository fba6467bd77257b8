#pragma once
#include <string>

#include "policy/rules/shipped.h"

namespace QV::Policy {

// Ways to play, and the 3D view.
struct MechanicsCore {
  bool kk_queue_gaps = true;
  std::string jj2_mechanics_off;
  bool view_3d_enabled = true;
};

}  // namespace QV::Policy
