#pragma once
#include <cstddef>
#include <list>
#include <optional>
#include <utility>

#include "engine/screen/gl.h"
#include "engine/screen/painter.h"
#include "engine/screen/shapes.h"

namespace engine {

struct MeshVertex {
  Vec3 place, normal;
  std::array<float, 4> at;
  Vec2 second;
  std::uint32_t colour;
};

// The pieces of one camera's or all canvases' picture, in the order they lie on one another, and the calls that draw
// them.
class Sheet {
 public:
  // Rich: flat, but blurred or an arc. Line: two passes, so that a stroke of many pieces covers each pixel once. Ghost:
  // a solid that does not write depth, when bent in two passes too; Veil: such a mesh; Front: a solid that covers all
  // drawn before it. Behind: what a larger ball hides of a smaller one.
  enum class Way { Flat, Rich, Line, Picture, Solid, Ghost, BentGhost, Front, Behind, Shadow, Mesh, Veil };

  void Begin(const View& view, const Lens& lens, Colour ground);
  void Clear(const View& view, std::optional<Colour> ground);  // to a colour, or only the depth
  Shapes shapes;
  std::vector<MeshVertex> mesh;
  std::vector<std::uint32_t> triangles;
  Lens solids;  // of balls and rods; the same lens unless set after Begin
  gl::Textures textures;

  // Everything added to the way's stream since its last call is drawn here.
  // Fine: so large that slow changes of its colour would show bands. Thin: a rod of few pixels.
  enum class Grade { Usual, Fine, Thin };
  void Push(Way way, GLuint texture = 0, Grade grade = Grade::Usual);
  void PushLine(std::uint32_t colour, bool see_through, GLuint texture);
  void PushBall(Way way, const Sphere& other);  // one that meets another, or is hidden by it
  void PushDrawing(Way way, const Picture& drawing, const Sphere& other = {});  // flat, or on a ball
  void PushOwn(Way way, const Material& material, const Settings& settings, GLuint texture = 0,
               const Sphere& other = {});

  int AddClip(Box2 box, float fade);  // pixels of the view; inside the one in force
  int clip = 0;                       // in force; 0 is none
  void Flush();
  int draws = 0;
  Mat4 fit;               // of the phone's picture into what is drawn into
  std::uint64_t sum = 0;  // of all that was drawn
  bool sums_only = false;

 private:
  struct Command {
    Way way;
    std::size_t first, count;
    GLuint texture = 0;
    int clip = 0;
    Grade grade = Grade::Usual;
    std::uint32_t line = 0;  // the colour of opaque lines that may be drawn as one
    const Material* material = nullptr;
    const Settings* settings = nullptr;
    const Picture* drawing = nullptr;
    Sphere other = {};
  };
  struct Clip {
    Box2 box;
    float fade;
  };
  Command* Add(Way way, GLuint texture);  // null when nothing is new
  std::size_t Made(Way way) const;
  std::size_t& Drawn(Way way);
  void Run(const Command& command);
  void Draw(const gl::Program& program, const Command& command);
  void DrawOnce(const gl::Program& program, const Command& command);
  static std::pair<std::string_view, std::string_view> ShaderOf(const Command& command);
  const gl::Program& ReadyFor(const Command& command);
  const gl::Program& Ready(std::string_view resource, std::string_view defines, const Command& command);
  void SetDrawing(const gl::Program& program, const Picture& drawing);
  void UploadAtlas();
  void Count(const void* data, std::size_t bytes);
  void CountAll();

  View view_;
  Lens lens_;
  Colour ground_;
  long pass_ = 0;
  std::vector<Command> commands_;
  std::vector<Clip> clips_;
  std::size_t flat_drawn_ = 0, solid_drawn_ = 0, shadow_drawn_ = 0, mesh_drawn_ = 0;
  struct Shader {
    std::string resource, defines;
    gl::Program program;
  };
  std::list<Shader> programs_;
  GLuint atlas_ = 0;
  int atlas_height_ = 0;
  gl::Triangles mesh_triangles_;
  gl::Quads quads_;
  gl::Stream flat_stream_{sizeof(FlatVertex),
                          {{0, 3, GL_FLOAT, offsetof(FlatVertex, place)},
                           {1, 2, GL_FLOAT, offsetof(FlatVertex, at)},
                           {2, 4, GL_FLOAT, offsetof(FlatVertex, half_width)},
                           {3, 3, GL_FLOAT, offsetof(FlatVertex, blur)},
                           {4, 4, GL_UNSIGNED_BYTE, offsetof(FlatVertex, colour)}}};
  gl::Stream solid_stream_{sizeof(SolidVertex),
                           {{0, 3, GL_FLOAT, offsetof(SolidVertex, place)},
                            {1, 3, GL_FLOAT, offsetof(SolidVertex, at)},
                            {2, 3, GL_FLOAT, offsetof(SolidVertex, across)},
                            {3, 3, GL_FLOAT, offsetof(SolidVertex, along)},
                            {4, 3, GL_FLOAT, offsetof(SolidVertex, radius)},
                            {5, 4, GL_UNSIGNED_BYTE, offsetof(SolidVertex, colour)},
                            {6, 4, GL_FLOAT, offsetof(SolidVertex, seams)}}};
  gl::Stream shadow_stream_{sizeof(ShadowVertex),
                            {{0, 3, GL_FLOAT, offsetof(ShadowVertex, place)},
                             {1, 3, GL_FLOAT, offsetof(ShadowVertex, at)},
                             {2, 2, GL_FLOAT, offsetof(ShadowVertex, strength)}}};
  gl::Stream mesh_stream_{sizeof(MeshVertex),
                          {{0, 3, GL_FLOAT, offsetof(MeshVertex, place)},
                           {1, 3, GL_FLOAT, offsetof(MeshVertex, normal)},
                           {2, 4, GL_FLOAT, offsetof(MeshVertex, at)},
                           {3, 4, GL_UNSIGNED_BYTE, offsetof(MeshVertex, colour)},
                           {4, 2, GL_FLOAT, offsetof(MeshVertex, second)}}};
};

}  // namespace engine
