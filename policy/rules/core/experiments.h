#pragma once
#include "policy/rules/shipped.h"

namespace QV::Policy {

// The share of installs that gets each treatment, in percent, and simple mode.
struct ExperimentsCore {
  bool simple_mode = true;
  int holdout_percent = 0;
  int adgate_percent = 0;
  int autorestart_percent = 0;
  int attlaunch_percent = 0;
};

}  // namespace QV::Policy
