#pragma once

namespace QV {

struct QVLaunchLogo {
  static void Show(float /*handover_seconds*/) {}
};

}  // namespace QV
