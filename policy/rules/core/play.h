#pragma once
#include "policy/rules/core/fail.h"
#include "policy/rules/core/feel.h"
#include "policy/rules/core/pass.h"

namespace QV::Policy {

// What a level reads while it runs.
struct PlayCore : FeelCore, FailCore, PassCore {};

}  // namespace QV::Policy
