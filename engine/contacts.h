#pragma once
#include "engine/object.h"

namespace engine {

// Overlaps are looked for at each fixed step, from where the objects then are. Nothing is pushed, nothing falls. Only
// the beginning of an overlap is told, to every component of both objects, the older object's first.
class Collider : public Component {
 public:
  bool trigger = false;             // neither told nor felt
  Vec2 offset;                      // local
  virtual Box2 bounds() const = 0;  // world; empty while switched off

 private:
  void OnEnable() final;
  void OnDisable() final;
};

class CircleCollider final : public Collider {
 public:
  float radius = 0.5f;  // times the larger of the world scale's x and y
  float world_radius() const;
  Vec2 world_centre() const;
  Box2 bounds() const override;
};

class BoxCollider final : public Collider {  // turns with its object; meets circles only
 public:
  Vec2 size{1, 1};
  Box2 bounds() const override;
};

}  // namespace engine
