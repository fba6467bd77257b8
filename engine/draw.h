#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/atlas.h"
#include "engine/listed.h"
#include "engine/object.h"

namespace engine {

// A picture: pixels from a file or made at run time, or a drawing that stays crisp at every size. Shared, never
// changed.
class Picture;
using PicturePtr = std::shared_ptr<const Picture>;

class Picture {
 public:
  enum class Kind { Pixels, Disc, Box, Drawing };

  static PicturePtr Disc();                           // a full circle, round at any size
  static PicturePtr Box();                            // a full rectangle with clean edges, however turned
  static PicturePtr Load(std::string_view resource);  // "Launch/qv_mark": assets/…; null when there is none
  static PicturePtr FromPixels(int width, int height, std::vector<std::uint32_t> rgba);  // bottom row first
  // Strokes in a square box, y down, drawn white: SVG path commands; "Ox,y,r" a circle, "Rx,y,w,h,corner" a box, "•x,y"
  // a dot of radius 8. With fill the paths are filled instead of stroked.
  static PicturePtr Drawing(std::string_view strokes, float box, float stroke, bool fill = false);
  // Several drawings over one another, each in its own colour.
  struct Part {
    std::string strokes;
    float stroke = 0;  // 0 fills
    Colour colour;     // at the top left, and with shade at the bottom right
    std::optional<Colour> shade;
  };
  static constexpr std::size_t kMostParts = 8;
  static PicturePtr Drawing(std::vector<Part> parts, float width, float height);

  Kind kind() const { return kind_; }
  int width() const { return width_; }  // pixels, or the drawing's box
  int height() const { return height_; }
  std::uint64_t id() const { return id_; }
  const std::vector<std::uint32_t>& pixels() const;  // rgba, bottom row first; a drawing's at its box's size
  std::vector<std::uint32_t> Drawn(int width, int height) const;  // a drawing's at another one
  const std::vector<Part>& parts() const { return parts_; }
  void SavePng(const std::string& path) const;

 private:
  friend struct PictureMaker;
  Kind kind_ = Kind::Pixels;
  int width_ = 1, height_ = 1;
  std::uint64_t id_ = 0;
  mutable std::vector<std::uint32_t> pixels_;
  std::vector<Part> parts_;
  friend class Atlas;
  mutable std::vector<Atlas::Cell> cells_;  // of its parts, once it has been shown
};

// How a surface is shaded: a shader from assets/shaders with settings. Null when it does not exist.
class Material;
using MaterialPtr = std::shared_ptr<Material>;
using Settings = std::map<std::string, std::array<float, 4>, std::less<>>;

class Material {
 public:
  static MaterialPtr Load(std::string_view resource);  // "Iso/QVIso3D"
  const std::string& resource() const { return resource_; }
  Settings settings;         // for all that wear it; a renderer's own settings come over them
  bool writes_depth = true;  // off for see-through copies
  MaterialPtr Copy() const { return std::make_shared<Material>(*this); }

 private:
  friend struct PictureMaker;
  std::string resource_;
};

// The light of the board in 3D: one for all balls and tubes. The 3D view sets it every frame.
struct BoardLight {
  Colour ground;                  // what the table looks like now
  Vec2 slant{0.7300f, -1.0426f};  // where shadows fall, for each unit of depth
  float floor_depth = 0.45f;
  float shadow = 0.15f;  // their strength: 0.15 light, 0.42 dark
};
BoardLight& board_light();

// Anything drawn. Order: sorting order, then depth, then creation, the later in front.
// Drawn when enabled, its object active and not forced off; "forced off" leaves the game's own switch readable.
class Renderer : public Component, public Listed<Renderer> {
 public:
  enum class Kind { Sprite, Line, Mesh, Ball, Tube, Text, Image };
  explicit Renderer(Kind kind) : kind_(kind) {}
  Kind kind() const { return kind_; }

  int sorting_order = 0;
  bool forced_off = false;
  bool shown() const { return running() && !forced_off; }
  Settings settings;
  Colour tint;  // multiplies what an image or sprite shows; of a text only its alpha counts. Buttons set it

 private:
  friend class Painter;
  Kind kind_;
  std::uint32_t on_canvas_ = 0;  // the picture in which a canvas drew it last
};

class Sprite final : public Renderer {
 public:
  Sprite() : Renderer(Kind::Sprite) {}
  PicturePtr picture;  // none: nothing is drawn
  Colour colour;
  Vec2 size{1, 1};  // local; the picture is stretched to it, centred on the object
  MaterialPtr material;
  Vec2 extents() const { return {size.x / 2, size.y / 2}; }
  float world_radius() const { return size.x / 2 * std::fabs(object().world_scale().x); }
};

// Any number of points, changing every frame. One line is one mesh: proper joins, no darker overlaps when see-through.
class Line : public Renderer {
 public:
  Line() : Renderer(Kind::Line) {}
  std::vector<Vec3> points;
  bool world_space = true;  // else local to the object
  bool loop = false;
  bool round_ends = false;
  float start_width = 0.05f, end_width = 0.05f, width = 1;  // the last multiplies the others; world sizes
  float soft = 0;                                           // so much of its width goes to soft edges, both together
  std::vector<float> widths;  // along the line, evenly spaced; over start and end when given
  Colour start_colour, end_colour;
  PicturePtr texture;  // its alpha from one side to the other; without one the edges are soft by a pixel
  MaterialPtr material;
};

class Trail final : public Line {  // a line that follows its object: fills its own points each frame
 public:
  float seconds = 0.3f;  // how long a point stays
  float min_distance = 0.02f;
  bool emitting = true;
  void Clear();
  void OnLateFrame() override;

 private:
  struct Mark {
    Vec3 at;
    double until;
  };
  std::vector<Mark> marks_;
};

struct Mesh {
  std::vector<Vec3> positions, normals;
  std::vector<std::array<float, 4>> uv0;
  std::vector<Vec2> uv1;
  std::vector<std::uint32_t> colours;  // rgba bytes
  std::vector<std::uint32_t> triangles;
  std::uint32_t version = 0;  // raise it after a change
};

// Opaque ones hide what lies behind them, like balls do.
class MeshView final : public Renderer {
 public:
  MeshView() : Renderer(Kind::Mesh) {}
  std::shared_ptr<Mesh> mesh;
  PicturePtr picture;    // by the first two of uv0, over the mesh's colours
  MaterialPtr material;  // may read both sets
  Colour colour;
};

// A shaded sphere with a soft shadow on the board's floor, round at any size. Its size is its object's: a world radius
// of radius × the world scale's x.
class Ball final : public Renderer {
 public:
  Ball() : Renderer(Kind::Ball) {}
  float radius = 0.5f;
  Colour colour;
  PicturePtr art;  // a drawing, painted on the side that faces the camera
  bool casts_shadow = true;
  bool in_front = false;  // drawn over all other balls and rods, wherever it is
  MaterialPtr material;   // none: the board's light
};

// A round rod through points, with round ends and a soft shadow.
class Tube final : public Renderer {
 public:
  Tube() : Renderer(Kind::Tube) {}
  std::vector<Vec3> points;
  bool world_space = true;
  bool loop = false;
  float radius = 0.02f;  // in the space of the points
  Colour colour;
  bool casts_shadow = true;
  MaterialPtr material;
};

}  // namespace engine
