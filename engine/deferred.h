#pragma once
#include <functional>

#include "engine/object.h"

namespace engine {

enum class Ease {
  Linear,
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  OutBack,
  InBack,  // overshoot 1.70158 unless given; passes 1 unclamped
  Spring
};
float Eased(Ease ease, float t, float overshoot = 1.70158f);

class Sprite;
class Line;

// A value that moves by itself, in game time. It starts from the value found when it starts, ends with its object, and
// is stopped by CancelAll unless its object is exempt; a stopped one stays where it is and never completes. Several may
// run on one object. Zero seconds: the value applies at once, the completion comes on the next update.
class Tween {
 public:
  static Tween Move(Ref<Object> o, Vec3 to, float seconds);  // world
  static Tween MoveLocal(Ref<Object> o, Vec3 to, float seconds);
  static Tween MoveLocalX(Ref<Object> o, float to, float seconds);
  static Tween MoveLocalY(Ref<Object> o, float to, float seconds);
  static Tween Scale(Ref<Object> o, Vec3 to, float seconds);
  static Tween Scale(Ref<Object> o, float to, float seconds) { return Scale(o, Vec3{to, to, to}, seconds); }
  // Each step with the value between the two; the object owns the tween (none: only CancelAll or its id stops it).
  static Tween Value(Ref<Object> o, float from, float to, float seconds, std::function<void(float)> step);
  static Tween Value(Ref<Object> o, Colour from, Colour to, float seconds, std::function<void(Colour)> step);

  Tween& Ease(engine::Ease ease, float overshoot = 1.70158f);
  Tween& Delay(float seconds);            // before it starts and takes its starting value
  Tween& PingPong(int times = -1);        // there and back; -1 for ever
  Tween& Then(std::function<void()> fn);  // when it has completed
  DelayId id() const { return id_; }

 private:
  explicit Tween(DelayId id) : id_(id) {}
  DelayId id_;
};

// Delayed calls of no component: bound to an object (its cancel stops them, and they end with it) or to none.
DelayId After(float seconds, std::function<void()> fn);
DelayId After(Ref<Object> bound, float seconds, std::function<void()> fn);

void Cancel(DelayId id);          // a tween or a delayed call; unknown or finished ids do nothing
void Cancel(Ref<Object> object);  // its tweens, and the delayed calls bound to it
void CancelAll();                 // every tween and delayed call but the exempt; what starts afterwards lives
bool Pending(DelayId id);
// Tweens on this object and below it, and delayed calls made by its components or bound to it, survive CancelAll.
void ExemptFromCancelAll(Ref<Object> object);

}  // namespace engine
