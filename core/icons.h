#pragma once
#include <string_view>

#include "engine/draw.h"

namespace QV {

// "play", "settings" …: strokes of one width with one dot, drawn white in a box of 96. Null for an unknown name.
engine::PicturePtr Icon(std::string_view name);

engine::PicturePtr Heart(bool full);             // a life of the rounds mode, in a box of 96
engine::PicturePtr Launch_Mark();                // 627 × 430
engine::PicturePtr Wordmark();                   // 628 × 67
engine::PicturePtr Corner_Logo();                // 79 × 79
engine::PicturePtr Streak_Badge_Dots(int days);  // the dots around the number, in a box of 200

}  // namespace QV
