#pragma once
#include "engine/camera.h"
#include "engine/interface.h"
#include "engine/screen/sheet.h"

namespace engine {

// Where an object's own plane lies in the world.
Plane PlaneOf(const Object& object);

// Turns what is to be seen into pieces on a sheet.
class Pieces {
 public:
  explicit Pieces(Sheet& sheet) : sheet_(sheet) {}
  Lens lens;        // of the picture on its way
  float alpha = 1;  // of the groups above
  Colour ground;    // below the interface

  void Add(Renderer& renderer);  // anything but images
  void AddImage(Image& image, const Box2& box);
  void AddBall(Ball& ball, const Sphere& met = {});  // one that it cuts into, drawn before
  void AddTube(Tube& tube, const std::array<Seam, 2>& seams = {});
  void AddHidden(const Ball& ball, const Ball& before);
  void AddShadow(const Renderer& solid);

 private:
  void AddSprite(Sprite& sprite);
  void AddText(Text& text);
  void AddLine(Line& line);
  void AddMesh(MeshView& view);
  void AddPicture(const Plane& plane, Box2 box, const Picture& picture, Colour colour, const Renderer& owner,
                  const MaterialPtr& material);
  void AddDrawing(const Plane& plane, const Box2& box, const Picture& drawing, Colour colour);
  void AddInterfaceBall(const Image& image, const Plane& plane, const Box2& box);
  std::span<const Vec3> World(const Object& object, const std::vector<Vec3>& points, bool already);
  Sheet& sheet_;
  std::vector<Vec3> points_;
};

}  // namespace engine
