/*
 * Holds the shared board light, loads materials by name, with null where the shader's source
 * cannot be read, and builds a trail's points from timed marks.
 */
#include "engine/draw.h"

#include "engine/store.h"
#include "engine/time.h"

namespace engine {
BoardLight& board_light() {
  static BoardLight light;
  return light;
}

MaterialPtr Material::Load(std::string_view resource) {
  if (!ReadResource("shaders/" + std::string(resource) + ".glsl")) return nullptr;
  auto material = std::make_shared<Material>();
  material->resource_ = resource;
  return material;
}

void Trail::Clear() {
  marks_.clear();
  points.clear();
}

// The newest point first: the start's width and colour are at the object.
void Trail::OnLateFrame() {
  const double now = Time::now();
  const Vec3 at = object().world_position();
  std::erase_if(marks_, [&](const Mark& mark) { return mark.until <= now; });
  // Measured from the last mark, not the last frame, so slow movement adds up until it leaves one.
  const bool moved = marks_.empty() || Length(at - marks_.back().at) >= min_distance;
  if (emitting && moved) marks_.push_back({at, now + seconds});
  points.clear();
  if (marks_.empty()) return;
  // Joins the trail to the object between marks; left out when the object stands on the newest
  // mark, which would double the point.
  if (emitting && !(marks_.back().at == at)) points.push_back(at);
  for (std::size_t i = marks_.size(); i-- > 0;) points.push_back(marks_[i].at);
}

}  // namespace engine
