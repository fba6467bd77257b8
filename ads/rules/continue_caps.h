#pragma once
#include <string_view>

namespace QV::Policy {

struct WallPolicy;

// How many rewarded continues a player may take; some installs are allowed more.
struct ContinueCaps {
  static bool InArm(const WallPolicy* wall, std::string_view install_id);
  static int PerLevel(const WallPolicy* wall, bool in_arm);
  static int PerSession(const WallPolicy* wall, bool in_arm);
};

}  // namespace QV::Policy
