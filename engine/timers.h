#pragma once
#include <string_view>

#include "engine/object.h"

namespace engine {

// Until a component's named timer rings; -1: none of that name runs.
double SecondsUntil(const Component& maker, std::string_view timer);

}  // namespace engine
