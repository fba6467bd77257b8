#pragma once
#include "policy/rules/core/fail.h"
#include "policy/rules/core/feel.h"
#include "policy/rules/core/pass.h"
#include "policy/rules/core/sharing.h"
#include "policy/rules/core/surfaces.h"

namespace QV::Policy {

// What a level reads while it runs.
struct PlayCore : FeelCore, FailCore, PassCore, SurfacesCore, SharingCore {};

}  // namespace QV::Policy
