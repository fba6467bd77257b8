#pragma once
#include "policy/rules/shipped.h"

namespace QV::Policy {

// The first seconds and the first day.
struct LaunchCore {
  bool att_at_launch = true;
  float cold_launch_cover_fade_seconds = 0.25f;
  bool launch_logo_handover = true;
  float launch_logo_handover_seconds = 0.6f;
  int install_day_send_seconds = 300;
};

}  // namespace QV::Policy
