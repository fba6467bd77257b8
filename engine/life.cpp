// How objects and components begin, run and end.
#include <algorithm>
#include <typeinfo>

#include "engine/world.h"

namespace engine {
namespace {

using Components = std::vector<Component*>;

int building = 0;
std::uint32_t last_run = 0;
Components& newborn = *new Components;   // added by a builder that has not returned yet
Components& starting = *new Components;  // running, not started
Components& frame = *new Components;     // started, with a frame callback; older objects first
Components& late = *new Components;      // by their late order
Components& dead_components = *new Components;
std::vector<Object*>& dead_objects = *new std::vector<Object*>;
std::vector<Components>& kinds = *new std::vector<Components>;

bool Older(const Component* a, const Component* b) {
  const auto x = a->object().id(), y = b->object().id();
  return x != y ? x < y : a->id() < b->id();
}

bool Sooner(const Component* a, const Component* b) {
  return a->late_order != b->late_order ? a->late_order < b->late_order : Older(a, b);
}

template <class Before>
void KeepSorted(Components& list, Before before) {
  if (!std::is_sorted(list.begin(), list.end(), before)) std::sort(list.begin(), list.end(), before);
}

void DropDead(Components& list) {
  std::erase_if(list, [](const Component* c) { return c->gone(); });
}

}  // namespace

namespace detail {

int NewKind() {
  kinds.emplace_back();
  return static_cast<int>(kinds.size()) - 1;
}

std::span<const Components> Kinds() { return kinds; }

}  // namespace detail

void ReportEscaped(const Component* who, const char* where) {
  const std::string site = (who ? TypeName(typeid(*who).name()) + "." : std::string()) + where;
  try {
    throw;
  } catch (const std::exception& e) {
    ReportFailure(site, e.what());
  } catch (...) {
    ReportFailure(site, "unknown error");
  }
}

// --- beginning

Building::Building() { ++building; }
Building::~Building() {
  if (--building == 0) WorldParts::Deliver();
}

void Object::Adopt(std::unique_ptr<Component> component, int kind, bool on, detail::Own own) {
  if (gone()) throw Missing(name_ + " is gone");
  Component* c = component.release();
  c->object_ = this;
  c->kind_ = kind;
  c->enabled_ = c->enabled_ && on;
  c->own_ = own;
  Components& same = kinds[static_cast<std::size_t>(kind)];
  c->place_ = static_cast<std::uint32_t>(same.size());
  same.push_back(c);
  components_.push(c);
  TakePlace(*c);
  if (building) return newborn.push_back(c);
  c->born_ = true;
  c->Update();
}

void WorldParts::Deliver() {  // all created, then all enabled
  const Components batch = std::exchange(newborn, {});
  for (Component* c : batch) c->born_ = true;
  for (Component* c : batch)
    if (c->enabled_ && c->object_->active_ && !c->gone()) Create(*c);
  for (Component* c : batch) c->Update();
}

void WorldParts::Create(Component& c) {
  if (c.created_) return;
  c.created_ = true;
  Protected(&c, "OnCreate", [&] { c.OnCreate(); });
}

void Component::Update() {
  const auto wanted = [&] { return born_ && enabled_ && object_->active_ && !gone(); };
  if (wanted() == running_) return;
  if (running_) {
    running_ = false;
    return Protected(this, "OnDisable", [&] { OnDisable(); });
  }
  WorldParts::Create(*this);
  if (running_ || !wanted()) return;  // it switched itself
  running_ = true;
  run_ = ++last_run;
  if (!started_ && !listed_ && (own_.start || own_.frame || own_.late)) {
    listed_ = true;
    starting.push_back(this);
  }
  Protected(this, "OnEnable", [&] { OnEnable(); });
}

void Component::set_enabled(bool enabled) {
  enabled_ = enabled;
  Update();
}

void WorldParts::Flag(Object& o, bool active) {
  o.active_ = active;
  for (Object* child : o.children())
    if (const bool now = active && child->active_self_ && !child->ending_; now != child->active_) Flag(*child, now);
}

void WorldParts::CreateAll(Object& o) {
  for (Component* c : o.components())
    if (c->born_ && c->enabled_ && o.active_) Create(*c);
  for (Object* child : o.children()) CreateAll(*child);
}

void WorldParts::UpdateAll(Object& o) {
  for (Component* c : o.components()) c->Update();
  for (Object* child : o.children()) UpdateAll(*child);
}

void Object::UpdateActive() {
  const bool now = active_self_ && !ending_ && (!parent_ || parent_->active_);
  if (now == active_) return;
  WorldParts::Flag(*this, now);
  if (now) WorldParts::CreateAll(*this);
  WorldParts::UpdateAll(*this);
}

// --- running

void WorldParts::StartDue() {
  if (starting.empty()) return;
  for (Components due; !starting.empty(); due.clear()) {  // what a start switches on starts right after
    std::swap(due, starting);
    KeepSorted(due, Older);
    for (Component* c : due) {
      c->listed_ = false;
      if (!c->running_) continue;  // listed again when it is switched on
      c->started_ = true;
      Protected(c, "OnStart", [&] { c->OnStart(); });
      if (c->own_.frame) frame.push_back(c);
      if (c->own_.late) late.push_back(c);
    }
  }
  KeepSorted(frame, Older);
}

void WorldParts::Frame() {
  for (Component* c : frame)
    if (c->running_) Protected(c, "OnFrame", [&] { c->OnFrame(); });
}

void WorldParts::LateFrame() {
  KeepSorted(late, Sooner);
  for (Component* c : late)
    if (c->running_) Protected(c, "OnLateFrame", [&] { c->OnLateFrame(); });
}

void StartAndFrame() {
  WorldParts::StartDue();
  WorldParts::Frame();
}

void LateFrame() {
  WorldParts::StartDue();  // what was switched on since is complete in this picture too
  WorldParts::LateFrame();
}

// --- ending

void Object::Destroy() {
  Object* const self = this;
  EndObjects({&self, 1});
}

void Destroy(const Ref<Object>& object) {
  if (object) object->Destroy();
}

void Destroy(const Ref<Component>& component) {
  if (component) component->Destroy();
}

void EndObjects(std::span<Object* const> objects) { WorldParts::EndObjects(objects); }

// Handles to what ends hold until all its callbacks have run, so that these can still use one another.
void WorldParts::EndObjects(std::span<Object* const> objects) {
  std::vector<Object*> ending;
  for (Object* o : objects)
    if (!o->gone() && !o->ending_) ending.push_back(o);
  for (Object* o : ending) {
    o->ending_ = true;
    Flag(*o, false);
  }
  for (Object* o : ending) UpdateAll(*o);
  for (Object* o : ending) Farewell(*o);
  for (Object* o : ending) {
    o->Siblings().erase(o);
    Bury(*o);
  }
}

void WorldParts::Farewell(Object& o) {
  for (Component* c : o.components())
    if (std::exchange(c->created_, false)) Protected(c, "OnDestroy", [&] { c->OnDestroy(); });
  for (Object* child : o.children()) Farewell(*child);
}

void WorldParts::Bury(Object& o) {
  for (Component* c : o.components()) Bury(*c);
  o.MarkGone();
  dead_objects.push_back(&o);
  for (Object* child : o.children()) Bury(*child);
}

void WorldParts::Bury(Component& c) {
  c.running_ = false;
  if (c.has_routines_) StopRoutinesOf(c);
  Components& same = kinds[static_cast<std::size_t>(c.kind_)];
  same.back()->place_ = c.place_;
  std::swap(same[c.place_], same.back());
  same.pop_back();
  c.MarkGone();
}

void Component::Destroy() {
  if (gone()) return;
  enabled_ = false;
  Update();
  if (std::exchange(created_, false)) Protected(this, "OnDestroy", [&] { OnDestroy(); });
  if (gone()) return;
  object_->components_.erase(this);
  WorldParts::Bury(*this);
  dead_components.push_back(this);
}

void ClearDead() { WorldParts::ClearDead(); }

void WorldParts::ClearDead() {
  if (!dead_objects.empty() || !dead_components.empty()) {
    for (Components* list : {&starting, &frame, &late, &newborn}) DropDead(*list);
    for (Component* c : std::exchange(dead_components, {})) delete c;
    for (Object* o : std::exchange(dead_objects, {})) delete o;
  }
  GiveDueMemory();
}

void TellRunning(const char* what, const std::function<void(Component&)>& fn) {
  Components all;
  for (const Components& kind : kinds)
    std::copy_if(kind.begin(), kind.end(), std::back_inserter(all), [](const Component* c) { return c->running(); });
  std::sort(all.begin(), all.end(), Older);
  for (Component* c : all)
    if (c->running()) Protected(c, what, [&] { fn(*c); });
}

void ForEachComponent(const std::function<void(Component&)>& fn) {
  Components all;
  for (const Components& kind : kinds) all.insert(all.end(), kind.begin(), kind.end());
  std::sort(all.begin(), all.end(), [](const Component* a, const Component* b) { return a->id() < b->id(); });
  for (Component* c : all)
    if (!c->gone()) fn(*c);
}

std::vector<std::string> UnsetSceneRefs() {
  std::vector<std::string> unset;
  ForEachComponent([&](Component& c) {
    for (const SceneRefBase* ref = c.scene_refs(); ref; ref = ref->next())
      if (!ref->set()) unset.push_back(c.object().name() + "/" + TypeName(typeid(c).name()) + "." + ref->name());
  });
  return unset;
}

}  // namespace engine
