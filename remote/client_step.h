#pragma once
#include <functional>
#include <string_view>

#include "core/component.h"

// For the client's own sources only.
namespace QV {

// Who hears of a failed step: the debug log as "QVFirebaseManager - NAME Exception: …", error reports under
// "QVFirebaseManager.NAME".
enum class Tell { DebugLog, Reports, Both };

// Runs one step of the client; a failure ends that step alone. True when it ran to its end.
bool ClientStep(const Ref<QVPreferences>& state, std::string_view name, Tell tell, const std::function<void()>& step);

}  // namespace QV
