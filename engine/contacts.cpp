/*
 * Finds which colliders overlap at each step and tells both objects when an overlap begins.
 * Switching a collider on or off sets a flag, and the next TellContacts then collects the running
 * ones anew. Sweep places and sorts them by left edge and notes the pairs that meet; those not in
 * the last step's sorted list are beginnings. Handlers run last, from refs and run numbers,
 * because they may change or destroy the colliders still to be told.
 */
#include "engine/contacts.h"

#include <algorithm>
#include <limits>

#include "engine/world.h"

namespace engine {
namespace {

// What a step needs of a collider. Kept between steps in the order of left edges, which hardly changes.
struct Body {
  float left, right;
  Vec2 centre;
  float radius;  // to the farthest point
  const Collider* collider;
  const CircleCollider* circle;  // null: a box
  std::uint32_t run;
};

// Compared by both run numbers packed into one, the first in the upper half: runs 1 and 2 give
// 4294967298. A collider with a new run number therefore makes a new pair.
struct Pair {  // the older object's first
  const Collider *a, *b;
  std::uint32_t run_a, run_b;
  std::uint64_t runs() const { return std::uint64_t{run_a} << 32 | run_b; }
  bool operator<(const Pair& other) const { return runs() < other.runs(); }
};

struct Beginning {
  Ref<Collider> a, b;
  std::uint32_t run_a, run_b;
};

std::vector<Body>& shapes = *new std::vector<Body>;
std::vector<Pair>& touching = *new std::vector<Pair>;  // since the last step, sorted
std::vector<Pair>& found = *new std::vector<Pair>;
bool switched = false;  // a collider went on or off

Vec2 Centre(const Collider& c) {
  return c.offset == Vec2{} ? c.object().world_position() : c.object().ToWorld({c.offset, 0});
}

Vec2 HalfSize(const BoxCollider& box) {
  const Vec3 scale = box.object().world_scale();
  return {std::fabs(box.size.x * scale.x) / 2, std::fabs(box.size.y * scale.y) / 2};
}

// Edges and centres stay zero here; Sweep fills them through Place at each step, so moving objects
// need no new collecting.
void Collect() {
  switched = false;
  shapes.clear();
  const auto add = [](const Collider& c, const CircleCollider* circle) {
    if (c.running()) shapes.push_back({0, 0, {}, 0, &c, circle, WorldParts::run(c)});
  };
  for (const Component* c : AllOf<CircleCollider>())
    add(static_cast<const CircleCollider&>(*c), static_cast<const CircleCollider*>(c));
  for (const Component* c : AllOf<BoxCollider>()) add(static_cast<const BoxCollider&>(*c), nullptr);
}

void Place(Body& s) {
  if (s.collider->trigger) {
    // An infinite left edge sorts triggers to the end, and a right edge of minus infinity ends
    // their own search at once. So trigger can be changed without collecting again.
    s.left = std::numeric_limits<float>::infinity();
    s.right = -s.left;
    return;
  }
  s.centre = Centre(*s.collider);
  s.radius = s.circle ? s.circle->world_radius() : Length(HalfSize(static_cast<const BoxCollider&>(*s.collider)));
  s.left = s.centre.x - s.radius;
  s.right = s.centre.x + s.radius;
}

bool Meet(const Body& a, const Body& b) {
  const Vec2 apart = b.centre - a.centre;
  const float reach = a.radius + b.radius;
  // Circles around both shapes are compared first, as the cheap test. Merely touching does not
  // count, nor do two colliders of one object.
  if (Dot(apart, apart) >= reach * reach || &a.collider->object() == &b.collider->object()) return false;
  if (a.circle && b.circle) return true;
  if (!a.circle && !b.circle) return false;
  const Body &ball = a.circle ? a : b, &box = a.circle ? b : a;
  const Vec2 half = HalfSize(static_cast<const BoxCollider&>(*box.collider));
  const Vec2 from = Inverse(box.collider->object().world_rotation()) * Vec3(ball.centre - box.centre);
  // The ball's centre, seen along the box's own axes, less the half size: how far it lies outside.
  // For half sizes of 1 and a ball at (1.3, 1.4) this is (0.3, 0.4), squared 0.25, so a radius of
  // 0.6 meets it: 0.25 < 0.36.
  const Vec2 outside{std::max(std::fabs(from.x) - half.x, 0.0f), std::max(std::fabs(from.y) - half.y, 0.0f)};
  return Dot(outside, outside) < ball.radius * ball.radius;
}

void Note(const Body& a, const Body& b) {
  // Without a fixed order the same overlap could be noted the other way round at the next step and
  // pass for a new one.
  const bool in_order = a.collider->object().id() < b.collider->object().id();
  const Body &older = in_order ? a : b, &younger = in_order ? b : a;
  found.push_back({older.collider, younger.collider, older.run, younger.run});
}

void Sweep() {
  for (std::size_t i = 0; i < shapes.size(); ++i) {  // insertion: nearly in order already
    Place(shapes[i]);
    const Body moving = shapes[i];
    std::size_t at = i;
    for (; at > 0 && shapes[at - 1].left > moving.left; --at) shapes[at] = shapes[at - 1];
    shapes[at] = moving;
  }
  // Sorted left edges let the inner loop stop at the first shape that starts beyond this one's
  // right edge.
  for (std::size_t i = 0; i < shapes.size(); ++i)
    for (std::size_t j = i + 1; j < shapes.size() && shapes[j].left < shapes[i].right; ++j)
      if (Meet(shapes[i], shapes[j])) Note(shapes[i], shapes[j]);
}

// Asked again before each telling, since an earlier handler may have destroyed the collider,
// switched it off or on, or made it a trigger.
bool Felt(const Ref<Collider>& c, std::uint32_t run) {
  return c && c->running() && !c->trigger && WorldParts::run(*c) == run;
}

void Tell(const Beginning& pair, bool older) {
  if (!Felt(pair.a, pair.run_a) || !Felt(pair.b, pair.run_b)) return;
  const Object& own = (older ? pair.a : pair.b)->object();
  const Ref<Object> other = (older ? pair.b : pair.a)->object();
  for (Component* c : own.components())
    if (!c->gone()) Protected(c, "OnContact", [&] { WorldParts::Tell(*c, other); });
}

}  // namespace

void TellContacts() {
  if (switched) Collect();
  if (shapes.empty()) return;
  found.clear();
  Sweep();
  std::sort(found.begin(), found.end());
  std::vector<Beginning> beginnings;
  for (const Pair& pair : found)
    if (!std::binary_search(touching.begin(), touching.end(), pair))
      beginnings.push_back({const_cast<Collider*>(pair.a), const_cast<Collider*>(pair.b), pair.run_a, pair.run_b});
  // Swapped before the handlers run, so this step's overlaps are already remembered; the older
  // list's memory serves the next step.
  std::swap(found, touching);
  // The pairs were sorted by run numbers, but are told by object ids. The refs can be followed
  // here because no handler has run yet.
  std::sort(beginnings.begin(), beginnings.end(), [](const Beginning& a, const Beginning& b) {
    return std::pair(a.a->object().id(), a.b->object().id()) < std::pair(b.a->object().id(), b.b->object().id());
  });
  for (const Beginning& pair : beginnings) {
    Tell(pair, true);
    Tell(pair, false);
  }
}

void ForgetContacts() {
  shapes.clear();
  touching.clear();
}

// Only marks the change; the list of shapes keeps its pointers until TellContacts collects.
void Collider::OnEnable() { switched = true; }
void Collider::OnDisable() { switched = true; }

float CircleCollider::world_radius() const {
  const Vec3 scale = object().world_scale();
  return radius * std::max(std::fabs(scale.x), std::fabs(scale.y));
}

Vec2 CircleCollider::world_centre() const { return Centre(*this); }

Box2 CircleCollider::bounds() const {
  if (!running()) return {};
  const float r = world_radius();
  const Vec2 at = world_centre();
  return {at.x - r, at.y - r, 2 * r, 2 * r};
}

Box2 BoxCollider::bounds() const {
  if (!running()) return {};
  const Vec2 half = HalfSize(*this), at = Centre(*this);
  const Quat turn = object().world_rotation();
  const Vec2 x = turn * Vec3(half.x, 0), y = turn * Vec3(0, half.y);
  // The turned half axes added up without their signs reach the farthest corner. Half sizes 2 and
  // 1, turned by 90 degrees, reach 1 and 2.
  const Vec2 reach{std::fabs(x.x) + std::fabs(y.x), std::fabs(x.y) + std::fabs(y.y)};
  return {at.x - reach.x, at.y - reach.y, 2 * reach.x, 2 * reach.y};
}

}  // namespace engine
