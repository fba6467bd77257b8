#pragma once
#include <string_view>

#include "engine/sound.h"

namespace QV {

// "dot", "pass", "fail", "new_level", "click", "music" (a loop), "swoosh": made by code when first played. Else null.
engine::ClipPtr Sound(std::string_view name);

}  // namespace QV
