#pragma once
#include "engine/draw.h"

namespace QV {

// The last dot of a level whose pass wins a medal carries its picture in place of a number.
void Show_Medal_On_Dot(engine::Object& dot, const engine::PicturePtr& medal);

}  // namespace QV
