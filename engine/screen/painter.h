#pragma once
#include <cstdint>
#include <memory>

#include "engine/draw.h"

namespace engine {

// Where the phone's picture goes on what is drawn into: pixels from the lower left.
struct View {
  int x = 0, y = 0, width = 0, height = 0;
  bool operator==(const View&) const = default;
};

// Draws all cameras and canvases with OpenGL ES 3. One for a process; needs a current context while it is made and
// used.
class Painter {
 public:
  Painter();
  ~Painter();
  // Into what is bound. The world fills the whole window, the interface keeps to the phone. Answers a sum of all that
  // is drawn: equal sums, equal pictures.
  std::uint64_t Paint(const View& phone, const View& window);
  std::uint64_t Paint(const View& phone) { return Paint(phone, phone); }
  std::uint64_t Sum(const View& phone, const View& window);  // the same without drawing, at a fraction of the cost
  int draws() const;                                         // calls to the graphics library in the last picture
  std::size_t drawn() const;  // pixels that the processor has drawn so far: glyphs, drawings, pictures

 private:
  class Work;
  std::unique_ptr<Work> work_;
};

}  // namespace engine
