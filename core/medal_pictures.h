#pragma once
#include <array>

#include "engine/draw.h"

namespace QV {

// The 31 medals, from Tin to Singularity.
std::array<engine::PicturePtr, 31> Draw_Medals();

}  // namespace QV
