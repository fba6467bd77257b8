#pragma once
#include "ads/rules/allocator.h"
#include "engine/ref.h"
#include "policy/rules/player_context.h"

namespace QV {

class QVPreferences;

// The player as the decision gates see them.
Policy::PlayerContext Player_Context(const engine::Ref<QVPreferences>& state);
Policy::Allocator::Limits Ask_Limits(const engine::Ref<QVPreferences>& state);

}  // namespace QV
