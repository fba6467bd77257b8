/*
 * Holds three shipped defaults as plain members, with the switch off.
 */
#pragma once
#include "policy/rules/shipped.h"

namespace QV::Policy {

// Ririvuv.
struct PhoenixCore {
  bool phoenix_enabled = false;
  int phoenix_percent = 5;
  int phoenix_rest_fails = 20;
};

}  // namespace QV::Policy
