#pragma once
#include <array>

#include "engine/draw.h"

namespace QV {

// The 31 medals, from Tin to Singularity.
std::array<engine::PicturePtr, 31> Draw_Medals();
engine::PicturePtr Draw_Locked_Medal(int index);  // its lines alone, to be tinted
engine::PicturePtr Inlay_Medal(const engine::Picture& medal, engine::Colour ball);

}  // namespace QV
