#pragma once
#include <array>

#include "engine/draw.h"

namespace QV {

// The 31 medals, from Tin to Singularity.
std::array<engine::PicturePtr, 31> Draw_Medals();
engine::PicturePtr Draw_Locked_Medal(int index);  // its lines alone, to be tinted
// In a ball: whole, or with so wide a rim of the ball around it, as a share of the radius.
engine::PicturePtr Inlay_Medal(const engine::Picture& medal, engine::Colour ball, float rim = 0);

}  // namespace QV
