#include "engine/routine.h"

#include <deque>

#include "engine/object.h"
#include "engine/time.h"
#include "engine/world.h"

namespace engine {
namespace {

using Kind = Routine::Wait::Kind;

struct Stepped {
  std::int64_t id;
  Ref<Component> owner;
  Routine routine;
  double due = 0;          // seconds left of game time, or the real time
  std::int64_t began = 0;  // the moment in which it began to wait
  bool stepping = false, over = false;
};

std::deque<Stepped>& all = *new std::deque<Stepped>;
std::int64_t last_routine = 0;

Stepped* Find(std::int64_t id) {
  const auto found =
      std::lower_bound(all.begin(), all.end(), id, [](const Stepped& r, std::int64_t i) { return r.id < i; });
  return found != all.end() && found->id == id && !found->over ? &*found : nullptr;
}

void End(Stepped& r) {
  r.over = true;
  if (!r.stepping) const Routine tidied = std::move(r.routine);
}

// One step, and the next ones as long as what it waits for is over already.
void Step(Stepped& r) {
  const auto handle = r.routine.handle();
  auto& promise = handle.promise();
  r.stepping = true;
  do handle.resume();
  while (!r.over && !handle.done() && promise.wait.kind == Kind::Other && !Find(promise.wait.other));
  r.stepping = false;
  if (promise.failure) Protected(r.owner.get(), "Routine", [&] { std::rethrow_exception(promise.failure); });
  if (r.over || handle.done()) return End(r);
  r.began = Moment();
  r.due = promise.wait.kind == Kind::Real ? Time::real_now() + promise.wait.amount : promise.wait.amount;
}

bool Due(Stepped& r, Resume at) {
  const auto& wait = r.routine.handle().promise().wait;
  const bool later_frame = r.began < FrameBegan();
  switch (wait.kind) {
    case Kind::Physics:
      return at == Resume::Step;
    case Kind::FrameEnd:
      return at == Resume::FrameEnd;
    case Kind::Frame:
      return at == Resume::Frame && later_frame;
    case Kind::Game:
      return at == Resume::Frame && (r.due -= Time::delta()) <= Time::slack && later_frame;
    case Kind::Real:
      return at == Resume::Frame && Time::real_now() + Time::slack >= r.due && later_frame;
    case Kind::Other:
      return at == Resume::Frame && !Find(wait.other);
  }
  return false;
}

}  // namespace

void ResumeRoutines(Resume at) {
  if (all.empty()) return;
  for (std::size_t i = 0; i < all.size(); ++i)
    if (Stepped& r = all[i]; !r.over && r.began < Moment() && Due(r, at)) Step(r);
  // Those that waited for one that has just ended go on at once.
  for (bool again = at == Resume::Frame; std::exchange(again, false);)
    for (std::size_t i = 0; i < all.size(); ++i)
      if (Stepped& r = all[i]; !r.over && r.routine.handle().promise().wait.kind == Kind::Other && Due(r, at)) {
        Step(r);
        again = true;
      }
  std::erase_if(all, [](const Stepped& r) { return r.over; });
}

void StopRoutinesOf(const Component& owner) {
  for (std::size_t i = 0; i < all.size(); ++i)
    if (all[i].owner == &owner && !all[i].over) End(all[i]);
}

void ForgetRoutines() {
  for (std::size_t i = 0; i < all.size(); ++i)
    if (!all[i].over) End(all[i]);
  all.clear();
}

RoutineId Component::Run(Routine routine) {
  if (gone() || !object_->active()) {
    Log(object_->name() + " is inactive: routine refused");
    return {};
  }
  has_routines_ = true;
  const RoutineId id{++last_routine};
  all.push_back({id.id, this, std::move(routine)});
  Step(all.back());
  return id;
}

bool RoutineId::running() const { return Find(id) != nullptr; }

void RoutineId::Stop() const {
  if (Stepped* r = Find(id)) End(*r);
}

}  // namespace engine
