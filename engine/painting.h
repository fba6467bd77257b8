#pragma once
#include <functional>

#include "engine/camera.h"

namespace engine {

// What is being painted now, and the painter's way to draw on demand; both empty without a screen.
struct Painting {
  int width = 0, height = 0;  // pixels of the picture on its way, when it is not the screen's
  std::function<PicturePtr(const Camera&, int width, int height)> capture;
  std::function<PicturePtr()> screen;  // as it is now, in its pixels
};
Painting& painting();

}  // namespace engine
