/*
 * Sorts installs into an arm by their id and gives the caps on continues per level and per session
 * for either side.
 */
#include "ads/rules/continue_caps.h"

#include <algorithm>

#include "policy/rules/experiments.h"
#include "policy/rules/wall_policies.h"

namespace QV::Policy {

bool ContinueCaps::InArm(const WallPolicy* wall, std::string_view install_id) {
  // At 25 percent the buckets below 25 are in.
  return wall && !install_id.empty() &&
         Experiments::Bucket(install_id, "contcaps718") < std::clamp(wall->continue_caps_arm_percent, 0, 100);
}

int ContinueCaps::PerLevel(const WallPolicy* wall, bool in_arm) {
  const WallPolicy& record = OrShipped(wall);
  // The larger counts, so the arm can't lower a cap: 3 against 2 stays 3.
  return in_arm ? std::max(record.max_continues_per_level, record.continue_caps_arm_per_level)
                : record.max_continues_per_level;
}

int ContinueCaps::PerSession(const WallPolicy* wall, bool in_arm) {
  const WallPolicy& record = OrShipped(wall);
  return in_arm ? std::max(record.max_continues_per_session, record.continue_caps_arm_per_session)
                : record.max_continues_per_session;
}

}  // namespace QV::Policy
