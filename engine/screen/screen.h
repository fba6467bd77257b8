#pragma once
#include <string>

#include "engine/draw.h"

namespace engine {

// Drawing without a window, by a hidden context. False, with a line in the log, when there is none.
// With a size every frame is drawn that large from now on; else only what is asked for.
bool OpenOffscreen(int width = 0, int height = 0);

PicturePtr PaintScreen(int width);                           // the whole phone screen as it stands, that wide
bool SaveScreen(const std::string& path, int width = 1284);  // the same, as a PNG file

}  // namespace engine
