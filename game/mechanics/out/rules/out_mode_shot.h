/*
 * Allows a shot while at least one dot waits.
 */
#pragma once

namespace QV::Policy {

struct OutModeShot {
  static constexpr bool CanFire(int queueCount) { return queueCount > 0; }
};

}  // namespace QV::Policy
