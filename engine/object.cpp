/*
 * Keeps the tree of objects and works out world transforms only when they are read. An object's
 * parent decides which list it stands in, the parent's children or the shared roots, and the order
 * of that list is the drawing order. Setters store local values and mark the object and all below
 * it as moved. The next world read refreshes the parents first and then keeps its result until
 * something moves again.
 */
#include "engine/object.h"

#include "engine/world.h"

namespace engine {
namespace {

// Never deleted, so the list outlives static objects that are torn down at exit.
Members<Object>& roots = *new Members<Object>;

// An axis scaled to 0 cannot be undone; it gives 0 instead of infinity or NaN.
constexpr float Over(float a, float b) { return b == 0 ? 0 : a / b; }
constexpr Vec3 Over(Vec3 a, Vec3 b) { return {Over(a.x, b.x), Over(a.y, b.y), Over(a.z, b.z)}; }

}  // namespace

std::span<Object* const> Roots() { return roots.all(); }
std::vector<Object*> RootObjects() { return {Roots().begin(), Roots().end()}; }

Object::Object(std::string_view name) : name_(name) {}

Object::~Object() {
  for (Component* component : components()) delete component;
}

Object& Object::Make(std::string_view name, Ref<Object> parent) {
  Object* above = parent.id() ? &*parent : nullptr;
  auto& made = *new Object(name);
  made.parent_ = above;
  made.active_ = !above || above->active_;
  // Siblings() goes by parent_, which must therefore be set before this.
  made.Siblings().push(&made);
  return made;
}

Object& Object::Build(std::string_view name, Ref<Object> parent, const std::function<void(Object&)>& builder) {
  Object& made = Make(name, parent);
  // Declared outside the try, so it is still alive while the catch block destroys a half-built
  // object.
  const Building until_here;
  try {
    builder(made);
  } catch (...) {
    made.Destroy();
    throw;
  }
  return made;
}

Members<Object>& Object::Siblings() const { return parent_ ? parent_->children_ : roots; }

void Object::set_layer(Layer layer, bool children_too) {
  layer_ = layer;
  if (children_too)
    for (Object* child : children()) child->set_layer(layer, true);
}

void Object::set_active(bool active) {
  active_self_ = active;
  UpdateActive();
}

void Object::Keep() { kept_ = true; }

// --- the tree

void Object::set_parent(Ref<Object> parent, bool keep_world_place) {
  Object* above = parent.id() ? &*parent : nullptr;
  // Walks from the new parent up to the root; meeting this object there would close a loop that
  // the upward and downward walks never leave.
  for (const Object* at = above; at; at = at->parent_)
    if (at == this) throw std::invalid_argument(name_ + " cannot hang below itself");
  if (gone() || above == parent_) return;
  // Read before parent_ changes, since these getters work through the old parent.
  const Vec3 place = world_position(), size = world_scale();
  const Quat turn = world_rotation();
  // Must also come before the new parent_ is set, or the object would be sought in the wrong list
  // and stay in the old one.
  Siblings().erase(this);
  parent_ = above;
  Siblings().push(this);
  if (keep_world_place) {
    // Takes the new parent's share out of the world values: world size 2 under a parent of size 4
    // becomes a local scale of 0.5.
    scale_ = above ? Over(size, above->world_scale()) : size;
    rotation_ = above ? Inverse(above->world_rotation()) * turn : turn;
    position_ = above ? above->ToLocal(place) : place;
  }
  MarkMoved();
  UpdateActive();
}

void Object::ToFront() {
  if (gone() || Siblings().all().back() == this) return;
  Siblings().erase(this);
  Siblings().push(this);
}

void Object::ToBack() {
  if (gone() || Siblings().all().front() == this) return;
  Siblings().erase(this);
  Siblings().insert_front(this);
}

Ref<Object> Object::child(std::string_view path) const {
  const std::string_view first = path.substr(0, path.find('/'));
  for (Object* child : children()) {
    if (child->name_ != first) continue;
    if (first.size() == path.size()) return child;
    // A miss below one child does not end the search: with two children named "Card", "Card/Title"
    // is found even if only the second has a "Title".
    if (const auto found = child->child(path.substr(first.size() + 1))) return found;
  }
  return {};
}

// --- the transform

void Object::set_position(Vec3 p) {
  position_ = p;
  MarkMoved();
}

void Object::set_rotation(Quat r) {
  rotation_ = r;
  MarkMoved();
}

void Object::set_scale(Vec3 s) {
  scale_ = s;
  MarkMoved();
}

void Object::MarkMoved() {
  // Stopping here is sound because a moved object has only moved ones below it; PlaceAnew keeps
  // that true by refreshing parents before their children.
  if (moved_) return;
  moved_ = true;
  for (Object* child : children()) child->MarkMoved();
}

void Object::PlaceAnew() const {
  moved_ = false;
  if (!parent_) {
    world_position_ = position_;
    world_rotation_ = rotation_;
    world_scale_ = scale_;
    return;
  }
  const Object& above = *parent_;
  above.Place();
  // Scale, then turn, then shift: local (3, 0, 0) under a parent at (10, 0, 0), scaled by 2 and
  // turned 90 degrees about z, lands at (10, 6, 0).
  world_position_ = above.world_position_ + above.world_rotation_ * Scaled(above.world_scale_, position_);
  world_rotation_ = above.world_rotation_ * rotation_;
  world_scale_ = Scaled(above.world_scale_, scale_);
}

Vec3 Object::world_position() const {
  Place();
  return world_position_;
}

Quat Object::world_rotation() const {
  Place();
  return world_rotation_;
}

Vec3 Object::world_scale() const {
  Place();
  return world_scale_;
}

void Object::set_world_position(Vec3 p) { set_position(parent_ ? parent_->ToLocal(p) : p); }

void Object::set_world_rotation(Quat r) { set_rotation(parent_ ? Inverse(parent_->world_rotation()) * r : r); }

Vec3 Object::ToWorld(Vec3 local) const {
  Place();
  return world_position_ + world_rotation_ * Scaled(world_scale_, local);
}

Vec3 Object::ToLocal(Vec3 world) const {
  Place();
  // Undoes the steps of ToWorld in reverse order: shift, turn, scale.
  return Over(Inverse(world_rotation_) * (world - world_position_), world_scale_);
}

}  // namespace engine
