#include <optional>

#include "engine/interface.h"
#include "engine/world.h"

namespace engine {
namespace {

constexpr float kCanvasWidth = 1284, kCanvasHeight = 2280;  // at least

struct Phone {
  int width = 1284, height = 2778;
  std::optional<Box2> safe_area;
} phone;

Box2 Around(Vec2 size, Vec2 pivot) { return {-size.x * pivot.x, -size.y * pivot.y, size.x, size.y}; }

}  // namespace

// --- the screen
int Screen::width() { return phone.width; }
int Screen::height() { return phone.height; }
void Screen::Set(int width, int height) {
  if (width < 1 || height < 1) return;  // a window on its way: places can't be found again from nothing
  phone = {width, height, {}};
  for (Canvas* canvas : Canvas::All())
    for (Object* child : canvas->object().children())
      if (const auto rect = child->find<Rect>()) rect->Follow();
}
Box2 Screen::safe_area() {
  return phone.safe_area.value_or(Box2{0, 0, static_cast<float>(phone.width), static_cast<float>(phone.height)});
}
void Screen::set_safe_area(Box2 area) { phone.safe_area = area; }
Vec2 Screen::canvas() {
  return Vec2{static_cast<float>(phone.width), static_cast<float>(phone.height)} * (1 / pixels_per_unit());
}
float Screen::pixels_per_unit() {
  return std::min(static_cast<float>(phone.width) / kCanvasWidth, static_cast<float>(phone.height) / kCanvasHeight);
}

// --- rectangles
Box2 Rect::Parent() const {
  const Ref<Object> parent = object().parent();
  if (parent)
    if (const auto rect = parent->find<Rect>()) return rect->local();
  const bool on_canvas =
      parent ? static_cast<bool>(parent->find<Canvas>()) : static_cast<bool>(object().find<Canvas>());
  return on_canvas ? Around(Screen::canvas(), {0.5f, 0.5f}) : Box2{};
}

Vec2 Rect::Anchor() const {
  const Box2 box = Parent();
  return {box.x + box.width * Mix(anchor_min_.x, anchor_max_.x, pivot_.x),
          box.y + box.height * Mix(anchor_min_.y, anchor_max_.y, pivot_.y)};
}

Vec2 Rect::size() const {
  if (anchor_min_ == anchor_max_) return size_;
  const Box2 box = Parent();
  return {box.width * (anchor_max_.x - anchor_min_.x) + size_.x,
          box.height * (anchor_max_.y - anchor_min_.y) + size_.y};
}

Box2 Rect::local() const { return Around(size(), pivot_); }

// The object's own position counts: tweens and callers move it directly.
Vec2 Rect::position() const {
  if (const auto parent = object().parent().id(); parent != parent_) parent_ = parent, anchor_ = Anchor();
  return Vec2(object().position()) - anchor_;
}

void Rect::set_position(Vec2 position) {
  parent_ = object().parent().id();
  anchor_ = Anchor();
  object().set_position(Vec3(anchor_ + position, object().position().z));
}

void Rect::Follow() {
  const Vec2 before = position();
  const bool stretches = anchor_min_ != anchor_max_;
  if (Anchor() == anchor_ && !stretches) return;
  set_position(before);
  if (stretches) FollowBelow();
}

void Rect::FollowBelow() {
  for (Object* child : object().children())
    if (const auto rect = child->find<Rect>()) rect->Follow();
}

void Rect::set_anchors(Vec2 min, Vec2 max) {
  const Vec2 before = position();
  anchor_min_ = min, anchor_max_ = max;
  set_position(before);
  FollowBelow();
}

void Rect::set_pivot(Vec2 pivot) {
  const Vec2 before = position();
  pivot_ = pivot;
  set_position(before);
  FollowBelow();
}

void Rect::set_size(Vec2 size) {
  if (size == size_) return;
  size_ = size;
  FollowBelow();
}

void Rect::Fill() {
  size_ = {};
  anchor_min_ = {0, 0}, anchor_max_ = {1, 1};
  set_position({});
  FollowBelow();
}

// As soon as it is added, hidden or not, so that the place can be read and moved from then on.
void TakePlace(Component& added) {
  if (!added.is<Rect>()) return;
  auto& rect = static_cast<Rect&>(added);
  const Vec2 moved = rect.object().position();  // by the builder, past the rectangle
  rect.set_position(rect.position_ == Vec2{} && moved != Vec2{} ? moved - rect.Anchor() : rect.position_);
  rect.FollowBelow();
}

Box2 Rect::on_screen() const {
  const Box2 box = local();
  Ref<Object> root = object();
  while (root->parent() && !root->find<Canvas>()) root = root->parent();
  const Vec2 origin = root->world_position();
  const auto pixel = [&](float x, float y) {
    const Vec2 p = (Vec2(object().ToWorld({x, y})) - origin) * Screen::pixels_per_unit();
    return Vec2{p.x + static_cast<float>(phone.width) / 2, p.y + static_cast<float>(phone.height) / 2};
  };
  const Vec2 corners[] = {pixel(box.x, box.y), pixel(box.x + box.width, box.y), pixel(box.x, box.y + box.height),
                          pixel(box.x + box.width, box.y + box.height)};
  Vec2 low = corners[0], high = corners[0];
  for (const Vec2 c : corners) {
    low = {std::min(low.x, c.x), std::min(low.y, c.y)};
    high = {std::max(high.x, c.x), std::max(high.y, c.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace engine
