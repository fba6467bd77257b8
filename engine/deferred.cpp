/*
 * Runs tweens, delayed calls and named timers in game time. Each kind has its own list, filled at
 * the end with ids from one shared counter, and RunDeferred passes through timers, tweens and
 * calls in that order. Cancelling or finishing just marks an item as over; Pass removes the marked
 * ones after its loop, so callbacks may start and cancel freely. An item whose owner has gone ends
 * without its callback. The chained Tween methods find their entry by id and do nothing once it is
 * over.
 */
#include "engine/deferred.h"

#include <algorithm>
#include <cmath>
#include <deque>

#include "engine/time.h"
#include "engine/timers.h"
#include "engine/world.h"

namespace engine {
namespace {

enum class What : std::uint8_t { World, Local, LocalX, LocalY, Scale, Value };

struct Moving {
  DelayId id = 0;
  std::int64_t began = 0;
  bool over = false, under_way = false;
  What what = What::Value;
  Ease ease = Ease::Linear;
  float overshoot = 1.70158f, seconds = 0;
  int rounds = 0;  // there and back; -1 for ever
  // Below zero while a delay is still running: Delay(2) starts it at -2.
  double elapsed = 0;
  Ref<Object> object;
  Vec3 from, to;
  std::function<void(float)> step;
  std::function<void()> then;
};

struct Waiting {  // a delayed call or a named timer
  DelayId id = 0;
  std::int64_t began = 0;
  bool over = false;
  // left counts down to the next run; a period of 0 means a single run.
  double left = 0, period = 0;
  Ref<Component> maker;
  Ref<Object> bound;
  std::string name;
  std::function<void()> fn;
};

// Deques, because adding at the end leaves references to the elements valid: Advance and Count
// hold one while a callback adds more.
std::deque<Moving>& tweens = *new std::deque<Moving>;  // by rising id, as are the others
std::deque<Waiting>& calls = *new std::deque<Waiting>;
std::deque<Waiting>& timers = *new std::deque<Waiting>;
DelayId last_delay = 0;

template <class T>
T* Find(std::deque<T>& list, DelayId id) {
  // The newest is tried first, as the calls chained onto a fresh tween ask for it. Otherwise the
  // rising ids allow a binary search.
  if (!list.empty() && list.back().id == id) return list.back().over ? nullptr : &list.back();
  const auto found = std::lower_bound(list.begin(), list.end(), id, [](const T& t, DelayId i) { return t.id < i; });
  return found != list.end() && found->id == id && !found->over ? &*found : nullptr;
}

// Runs all that began before this moment; what it starts or cancels meanwhile is safe.
template <class T, class Fn>
void Pass(std::deque<T>& list, Fn fn) {
  bool ended = false;
  // Items begun at this very moment wait for a later pass, and since they stand at the end, the
  // first one ends the loop. The index stays right while callbacks add to the list.
  for (std::size_t i = 0; i < list.size() && list[i].began < Moment(); ++i) {
    T& item = list[i];
    if (!item.over) fn(item);
    ended |= item.over;
  }
  // Erased only now, because removal during the loop would move items under the index and the
  // references in use.
  if (ended) std::erase_if(list, [](const T& item) { return item.over; });
}

template <class T>
bool Orphaned(const Ref<T>& owner) {
  // Tells an owner that has gone from one that was not given: the latter has no id and does not
  // end the item.
  return owner.id() && !owner;
}

// --- tweens

Vec3 Found(const Moving& t) {
  switch (t.what) {
    case What::World:
      return t.object->world_position();
    case What::Local:
    case What::LocalX:
    case What::LocalY:
      return t.object->position();
    case What::Scale:
      return t.object->scale();
    case What::Value:
      return t.from;
  }
  return {};
}

void Put(Moving& t, float share) {
  // The end is taken as it was given, without the rounding of a mix.
  const Vec3 v = share == 1 ? t.to : Mix(t.from, t.to, share);
  switch (t.what) {
    case What::World:
      return t.object->set_world_position(v);
    case What::Local:
      return t.object->set_position(v);
    // Sets one axis alone, so a tween of x and one of y can run on the same object.
    case What::LocalX:
      return t.object->set_x(v.x);
    case What::LocalY:
      return t.object->set_y(v.y);
    case What::Scale:
      return t.object->set_scale(v);
    case What::Value:
      return Protected(nullptr, "Tween", [&] { t.step(v.x); });
  }
}

void Begin(Moving& t) {
  t.under_way = true;
  t.from = Found(t);
}

void Advance(Moving& t) {
  if (Orphaned(t.object)) {
    t.over = true;
    return;
  }
  t.elapsed += Time::delta();
  // Still in its delay; the starting value is read only when this is over, so movement until then
  // counts.
  if (t.elapsed < -Time::slack) return;
  if (!t.under_way) Begin(t);
  // Two legs for each round: PingPong(2) makes 4. With -1 rounds the number is negative, but ends
  // then stays false.
  const double legs = t.rounds ? 2.0 * t.rounds : 1;
  const double at = t.seconds > 0 ? (t.elapsed + Time::slack) / t.seconds : legs;
  const bool ends = t.rounds >= 0 && at >= legs;
  // A tween of zero seconds got its value in Start, so here it merely completes.
  if (t.seconds > 0) {
    const double leg = std::floor(at), part = t.elapsed / t.seconds - leg;
    const bool back = t.rounds && std::fmod(leg, 2) == 1;
    // On odd legs the share runs backwards: 2 seconds a leg and 2.5 elapsed give leg 1, part 0.25,
    // share 0.75. Slack counts for the leg but not for the part, so the share may fall just
    // outside 0 to 1; Eased clamps it. After full rounds it ends where it began.
    const float share = ends ? (t.rounds ? 0.0f : 1.0f) : static_cast<float>(back ? 1 - part : part);
    Put(t, Eased(t.ease, share, t.overshoot));
  }
  if (!ends || t.over || Orphaned(t.object)) return;  // its own step may have ended it
  // Marked before the callback, which therefore sees its own tween as no longer pending.
  t.over = true;
  if (t.then) Protected(nullptr, "Tween.Then", t.then);
}

DelayId Start(Ref<Object> object, What what, Vec3 to, float seconds, Vec3 from = {},
              std::function<void(float)> step = {}) {
  // Checked before anything is added, so a throw leaves no entry behind.
  if (object.id() || what != What::Value) object.operator->();  // throws when it is gone
  Moving& t = tweens.emplace_back();
  t.id = ++last_delay;
  t.began = Moment();
  t.object = object;
  t.what = what;
  t.from = from;
  t.to = to;
  t.seconds = seconds;
  t.step = std::move(step);
  // For a Value tween the step is called here, before the caller has the id.
  if (seconds <= 0) {
    Begin(t);
    Put(t, 1);
  }
  return t.id;
}

// --- delayed calls and named timers

void Count(Waiting& w) {
  if (Orphaned(w.maker) || Orphaned(w.bound)) {
    w.over = true;
    return;
  }
  w.left -= Time::delta();
  // One started during this frame waits for a later one, even with zero seconds.
  if (w.left > Time::slack || w.began >= FrameBegan()) return;
  // Set before the call, so that a cancel from inside it is not overwritten.
  w.over = w.period <= 0;
  // Adds to what is left instead of starting afresh, so lateness does not pile up: a period of 1
  // and -0.1 left give 0.9. It runs at most once a pass, however short the period.
  w.left += w.period;
  Protected(w.maker.get(), w.name.empty() ? "After" : w.name.c_str(), w.fn);
}

Waiting& Wait(std::deque<Waiting>& list, float seconds, std::function<void()> fn) {
  Waiting& w = list.emplace_back();
  w.id = ++last_delay;
  w.began = Moment();
  w.left = seconds;
  w.fn = std::move(fn);
  return w;
}

}  // namespace

void RunDeferred() {
  Pass(timers, Count);
  Pass(tweens, Advance);
  Pass(calls, Count);
}

// Drops everything without calling any completion.
void ForgetDeferred() {
  timers.clear();
  tweens.clear();
  calls.clear();
}

// --- tweens

Tween Tween::Move(Ref<Object> o, Vec3 to, float seconds) { return Tween(Start(o, What::World, to, seconds)); }
Tween Tween::MoveLocal(Ref<Object> o, Vec3 to, float seconds) { return Tween(Start(o, What::Local, to, seconds)); }
Tween Tween::MoveLocalX(Ref<Object> o, float to, float seconds) {
  return Tween(Start(o, What::LocalX, {to, 0}, seconds));
}
Tween Tween::MoveLocalY(Ref<Object> o, float to, float seconds) {
  return Tween(Start(o, What::LocalY, {0, to}, seconds));
}
Tween Tween::Scale(Ref<Object> o, Vec3 to, float seconds) { return Tween(Start(o, What::Scale, to, seconds)); }
Tween Tween::Value(Ref<Object> o, float from, float to, float seconds, std::function<void(float)> step) {
  return Tween(Start(o, What::Value, {to, 0}, seconds, {from, 0}, std::move(step)));
}
Tween Tween::Value(Ref<Object> o, Colour from, Colour to, float seconds, std::function<void(Colour)> step) {
  return Value(o, 0, 1, seconds, [=](float t) { step(t == 1 ? to : Mix(from, to, t)); });
}

Tween& Tween::Ease(engine::Ease ease, float overshoot) {
  if (Moving* t = Find(tweens, id_)) t->ease = ease, t->overshoot = overshoot;
  return *this;
}

Tween& Tween::Delay(float seconds) {
  if (Moving* t = Find(tweens, id_)) {
    t->elapsed = -seconds;
    if (t->seconds <= 0 && t->under_way) {  // it was applied at once: not yet
      // Puts the old value back, then gives it a tiny length so that Advance starts it after the
      // delay and applies the end value itself.
      Put(*t, 0);
      t->under_way = false;
      t->seconds = 1e-6f;
    }
  }
  return *this;
}

Tween& Tween::PingPong(int times) {
  // 0 means one way, without return.
  if (Moving* t = Find(tweens, id_)) t->rounds = times;
  return *this;
}

Tween& Tween::Then(std::function<void()> fn) {
  if (Moving* t = Find(tweens, id_)) t->then = std::move(fn);
  return *this;
}

// --- delayed calls

DelayId After(float seconds, std::function<void()> fn) { return Wait(calls, seconds, std::move(fn)).id; }

DelayId After(Ref<Object> bound, float seconds, std::function<void()> fn) {
  Waiting& w = Wait(calls, seconds, std::move(fn));
  w.bound = bound;
  return w.id;
}

DelayId Component::After(float seconds, std::function<void()> fn) {
  Waiting& w = Wait(calls, seconds, std::move(fn));
  // Ends with the component. Cancel for an object looks at bound, so it does not stop this call.
  w.maker = this;
  return w.id;
}

// Named timers are not looked through, though their ids come from the same counter.
void Cancel(DelayId id) {
  if (Moving* t = Find(tweens, id)) t->over = true;
  if (Waiting* w = Find(calls, id)) w->over = true;
}

void Cancel(Ref<Object> object) {
  // An empty ref would otherwise match the tweens and calls that have no object.
  if (!object.id()) return;
  for (Moving& t : tweens) t.over |= t.object == object;
  for (Waiting& w : calls) w.over |= w.bound == object;
}

void CancelAll() {
  const auto exempt = [](Object* o) { return o && WorldParts::exempt(*o); };
  for (Moving& t : tweens) t.over |= !exempt(t.object.get());
  // The maker's object decides where there is one, else the bound one; a call with neither is
  // stopped. Named timers are left alone.
  for (Waiting& w : calls) w.over |= !exempt(w.maker ? &w.maker->object() : w.bound.get());
}

bool Pending(DelayId id) { return Find(tweens, id) || Find(calls, id); }

void ExemptFromCancelAll(Ref<Object> object) { WorldParts::Exempt(*object); }

// --- named timers

void Component::Once(std::string_view name, float seconds, std::function<void()> fn) {
  // Period 0 makes Count end it after one run.
  Repeat(name, seconds, 0, std::move(fn));
}

void Component::Repeat(std::string_view name, float first, float period, std::function<void()> fn) {
  // A timer of the same name is not replaced: both run, and CancelTimer stops both.
  Waiting& w = Wait(timers, first, std::move(fn));
  w.maker = this;
  w.name = name;
  w.period = period;
}

void Component::CancelTimer(std::string_view name) {
  for (Waiting& w : timers) w.over |= w.maker == this && w.name == name;
}

void Component::CancelTimers() {
  for (Waiting& w : timers) w.over |= w.maker == this;
}

bool Component::TimerPending(std::string_view name) const {
  return std::any_of(timers.begin(), timers.end(),
                     [&](const Waiting& w) { return !w.over && w.maker == this && w.name == name; });
}

double SecondsUntil(const Component& maker, std::string_view timer) {
  // With several of one name, the one started first answers, not the one due soonest.
  for (const Waiting& w : timers)
    if (!w.over && w.maker == &maker && w.name == timer) return w.left;
  return -1;
}

// --- eases

float Eased(Ease ease, float t, float overshoot) {
  // Makes the ends exact for each ease; between them OutBack may pass 1: at t = 0.5 with the usual
  // overshoot it gives about 1.088.
  if (t <= 0) return 0;
  if (t >= 1) return 1;
  const float u = 1 - t;
  switch (ease) {
    case Ease::Linear:
      return t;
    case Ease::InSine:
      return 1 - std::cos(t * kPi / 2);
    case Ease::OutSine:
      return std::sin(t * kPi / 2);
    case Ease::InOutSine:
      return (1 - std::cos(t * kPi)) / 2;
    case Ease::InQuad:
      return t * t;
    case Ease::OutQuad:
      return 1 - u * u;
    case Ease::InOutQuad:
      return t < 0.5f ? 2 * t * t : 1 - 2 * u * u;
    case Ease::InCubic:
      return t * t * t;
    case Ease::OutCubic:
      return 1 - u * u * u;
    case Ease::InOutCubic:
      return t < 0.5f ? 4 * t * t * t : 1 - 4 * u * u * u;
    case Ease::OutBack:
      return 1 - u * u * ((overshoot + 1) * u - overshoot);
    case Ease::InBack:
      return t * t * ((overshoot + 1) * t - overshoot);
    case Ease::Spring:
      return (std::sin(t * kPi * (0.2f + 2.5f * t * t * t)) * std::pow(u, 2.2f) + t) * (1 + 1.2f * u);
  }
  return t;
}

}  // namespace engine
