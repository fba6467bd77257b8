#pragma once
#include <memory>

#include "engine/draw.h"

namespace engine {

// Where the phone's picture goes on what is drawn into: pixels from the lower left.
struct View {
  int x = 0, y = 0, width = 0, height = 0;
};

// Draws all cameras and canvases with OpenGL ES 3. One for a process; needs a current context while it is made and
// used.
class Painter {
 public:
  Painter();
  ~Painter();
  void Paint(const View& view);  // into what is bound
  int draws() const;             // calls to the graphics library in the last picture

 private:
  class Work;
  std::unique_ptr<Work> work_;
};

}  // namespace engine
