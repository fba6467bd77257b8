#pragma once
#include <functional>
#include <span>

#include "engine/object.h"

namespace engine {

struct Touch {
  enum class Phase { Began, Moved, Still, Ended, Cancelled };
  int id = 0;
  Vec2 position, previous, start;  // pixels, from the bottom left
  Phase phase = Phase::Began;
  Vec2 delta() const { return position - previous; }
};

enum class Key { Space, Back, Left, Right, Up, Down, One, Two, Three, Four, C, X, Other };

struct Input {
  // The mouse is a touch too. A touch is still listed in the frame of its end.
  static Checked<const Touch> Touches();
  static const Touch* Find(int id);
  static bool KeyPressed(Key key);  // went down in this frame
  static bool KeyHeld(Key key);
  // Nothing went down or up anywhere for 0.6 s before this frame: longer than a thumb waits that taps on and on.
  static bool Rested();

  // Told of every press and release anywhere, before the object concerned; ends with its owner.
  static void Watch(Ref<Component> owner, std::function<void(const Touch&)> fn);

  // What the window or a test puts in; taken at the next frame.
  static void Press(int id, Vec2 pixel);
  static void MoveTo(int id, Vec2 pixel);
  static void Release(int id);
  static void CancelAllTouches();
  static void PutKey(Key key, bool down);
};

}  // namespace engine
