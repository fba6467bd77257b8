#pragma once
// What the parts of the engine tell one another; nobody outside engine/ includes it.
#include <functional>
#include <span>
#include <vector>

#include "engine/app.h"
#include "engine/guard.h"
#include "engine/object.h"

namespace engine {

// --- the steps of a frame, each beside its subject
void AdvanceTime(double real_seconds, double played);
bool TakeFixedStep();  // true while another one is due
void ChangeSceneWhenDue();
void TakeInput();         // and tells the watchers
void WatchCovered();      // pointers.cpp: buttons under a card have stood for nobody
void DispatchKeys();      // to the buttons that have them
void DispatchPointers();  // touches to what lies under them; only called while there are touches
void TellContacts();
void StartAndFrame();  // started callbacks that are due, then frame callbacks
void RunDeferred();    // named timers, tweens, delayed calls
void LateFrame();
void ArrangeInterface();  // interface.cpp: layout, before drawing
void TendSounds(double played, bool playing);
void ClearDead();  // the memory of what was destroyed

// Counts the steps of all frames. Deferred work that begins in one of them moves from the next one that is its own.
std::int64_t Moment();
std::int64_t FrameBegan();  // the moment in which this frame began
void NextMoment();

enum class Resume { Step, Frame, FrameEnd };
void ResumeRoutines(Resume at);
void StopRoutinesOf(const Component& owner);

// --- at the end of a game
void ForgetDeferred();
void ForgetRoutines();
void ForgetScenes();
void ForgetInput();
void ForgetAnswer();
void ForgetContacts();
void ForgetTime();
void ForgetSounds();

// --- living things
// Components added while this lives are created and enabled when the outermost one ends.
class Building {
 public:
  Building();
  ~Building();
};
void TakePlace(Component& added);                   // rect.cpp: rectangles do, all others need none
void EndObjects(std::span<Object* const> objects);  // all disabled, then all destroyed
std::span<Object* const> Roots();
void TellRunning(const char* what, const std::function<void(Component&)>& fn);  // older objects first
// Every component of exactly this type, running or not, in no order.
template <class T>
std::span<Component* const> AllOf() {
  const auto kind = static_cast<std::size_t>(detail::KindOf<T>());
  return detail::Kinds()[kind];
}

void ReportEscaped(const Component* who, const char* where);  // inside a catch block

// Runs one callback; an exception that escapes it is logged and ends only this call.
template <class Fn>
void Protected(const Component* who, const char* where, Fn&& fn) {
  try {
    fn();
  } catch (...) {
    ReportEscaped(who, where);
  }
}

struct WorldParts {  // the engine's own way into objects and components
  static void Tell(Component& c, const Ref<Object>& other) { c.OnContact(other); }
  static std::uint32_t run(const Component& c) { return c.run_; }
  static void Focus(Component& c, bool gained) { c.OnFocus(gained); }
  static void Pause(Component& c, bool paused) { c.OnPause(paused); }
  static void Quit(Component& c) { c.OnQuit(); }
  static void Exempt(Object& o) { o.exempt_ = true; }
  static bool exempt(const Object& o) {
    for (const Object* at = &o; at; at = at->parent_)
      if (at->exempt_) return true;
    return false;
  }
  static void Create(Component& c);  // these in life.cpp
  static void CreateAll(Object& o);
  static void Farewell(Object& o);
  static void Bury(Object& o);
  static void Bury(Component& c);
  static void Flag(Object& o, bool active);
  static void UpdateAll(Object& o);
  static void Deliver();
  static void StartDue();
  static void Frame();
  static void LateFrame();
  static void ClearDead();
  static void EndObjects(std::span<Object* const> objects);
};

}  // namespace engine
