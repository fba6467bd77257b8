#pragma once
#include <algorithm>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math.h"
#include "engine/memory.h"
#include "engine/ref.h"

namespace engine {

class Component;
class Object;
class Routine;
struct RoutineId;

// Layers that cameras choose from; an object's layer is its own, not inherited.
enum class Layer : int { Default = 0, Interface = 5, First = 0, Last = 31 };

namespace detail {
int NewKind();
template <class T>
int KindOf() {  // a number for each type of component
  static const int kind = NewKind();
  return kind;
}
std::span<const std::vector<Component*>> Kinds();  // every component alive, by that number
struct Own {                                       // which callbacks a type has of its own: the others are never called
  bool start = true, frame = true, late = true;
};
}  // namespace detail

// These do nothing for what is gone or was never set.
void Destroy(const Ref<Object>& object);
void Destroy(const Ref<Component>& component);

// A thing in a scene: a name, a place in the tree, a transform and components.
class Object final : public Handled {
 public:
  // An empty object; at the root of the running scene when no parent is given.
  static Object& Make(std::string_view name, Ref<Object> parent = {});
  // Builds an object and everything under it. Its components are created and enabled when the builder returns, so
  // that the builder can set their references first; all that happens inside this call.
  static Object& Build(std::string_view name, Ref<Object> parent, const std::function<void(Object&)>& builder);

  const std::string& name() const { return name_; }
  void set_name(std::string_view name) { name_ = name; }
  Layer layer() const { return layer_; }
  void set_layer(Layer layer, bool children_too = false);  // asleep: all is drawn on the default one

  bool active_self() const { return active_self_; }
  bool active() const { return active_; }  // itself and all its parents
  void set_active(bool active);
  void Keep();  // this root object survives scene changes
  bool kept() const { return kept_; }

  // Gone at once for handles, contacts, drawing and callbacks, with its children, routines, timers and tweens.
  void Destroy();

  Ref<Object> parent() const { return parent_; }
  void set_parent(Ref<Object> parent, bool keep_world_place = true);
  // In drawing order. This view and that of the components stay readable until the end of the frame, whatever happens
  // to the tree: loops may create, move and destroy what they walk over.
  Checked<Object* const> children() const { return children_.all(); }
  void ToFront();  // last among its siblings: drawn over them
  void ToBack();

  // Local transform. Scale multiplies component by component down the tree.
  Vec3 position() const { return position_; }
  Quat rotation() const { return rotation_; }
  Vec3 scale() const { return scale_; }
  void set_position(Vec3 p);
  void set_x(float x) { set_position({x, position_.y, position_.z}); }
  void set_y(float y) { set_position({position_.x, y, position_.z}); }
  void set_rotation(Quat r);
  void set_angle(float degrees) { set_rotation(Quat::AboutZ(degrees)); }  // about z, counter-clockwise
  void set_scale(Vec3 s);
  void set_scale(float s) { set_scale({s, s, s}); }

  Vec3 world_position() const;
  Quat world_rotation() const;
  Vec3 world_scale() const;
  void set_world_position(Vec3 p);
  void set_world_rotation(Quat r);
  Vec3 ToWorld(Vec3 local) const;
  Vec3 ToLocal(Vec3 world) const;

  // Adds a component. Outside a builder it is created and, when the object is active, enabled inside this call.
  template <class T, class... Args>
  T& add(Args&&... args) {
    auto made = std::make_unique<T>(std::forward<Args>(args)...);
    T& component = *made;
    Adopt(std::move(made), detail::KindOf<T>(), true, {kOwnStart<T>, kOwnFrame<T>, kOwnLateFrame<T>});
    return component;
  }
  // The same, switched off: no callback comes before its first switch-on, but fields and methods work.
  template <class T, class... Args>
  T& add_off(Args&&... args) {
    auto made = std::make_unique<T>(std::forward<Args>(args)...);
    T& component = *made;
    Adopt(std::move(made), detail::KindOf<T>(), false, {kOwnStart<T>, kOwnFrame<T>, kOwnLateFrame<T>});
    return component;
  }
  Checked<Component* const> components() const { return components_.all(); }

  // Look-ups answer an empty Ref when there is none. Not for every frame: keep what you find.
  template <class T>
  Ref<T> find() const;
  template <class T>
  Ref<T> find_in_children(bool inactive_too = false) const;  // itself first, then depth first
  template <class T>
  Ref<T> find_in_parents() const;  // itself first
  template <class T>
  std::vector<Ref<T>> all_in_children(bool inactive_too = false) const;
  Ref<Object> child(std::string_view path) const;  // "Card/Title", by name; inactive ones too

 private:
  friend class Component;
  friend struct WorldParts;
  explicit Object(std::string_view name);
  ~Object() override;
  static void* operator new(std::size_t size) { return TakeMemory(size); }
  static void operator delete(void* piece, std::size_t size) { GiveMemory(piece, size); }
  static void Inherited(void (Component::*)());  // takes no type's own callback
  template <class T>
  static constexpr bool kOwnStart = !requires {
    Inherited(&T::OnStart);
  };
  template <class T>
  static constexpr bool kOwnFrame = !requires {
    Inherited(&T::OnFrame);
  };
  template <class T>
  static constexpr bool kOwnLateFrame = !requires {
    Inherited(&T::OnLateFrame);
  };
  void Adopt(std::unique_ptr<Component> component, int kind, bool on, detail::Own own);
  Members<Object>& Siblings() const;
  void MarkMoved();
  void Place() const {  // brings the world transform up to date
    if (moved_) PlaceAnew();
  }
  void PlaceAnew() const;
  void UpdateActive();

  mutable bool moved_ = true;  // then so is everything below
  bool active_self_ = true, active_ = true, kept_ = false, ending_ = false, exempt_ = false;
  Layer layer_ = Layer::Default;
  Object* parent_ = nullptr;
  Vec3 position_, scale_{1, 1, 1};
  Quat rotation_;
  mutable Quat world_rotation_;
  mutable Vec3 world_position_, world_scale_{1, 1, 1};
  Members<Object> children_;
  Members<Component> components_;
  std::string name_;
};

using DelayId = std::int64_t;  // of a tween or delayed call; never reused, -1 is none

// What an object does. Override the callbacks you need; an exception that escapes one is logged and ends only that
// call.
class Component : public Handled {
 public:
  Component() = default;
  ~Component() override = default;
  static void* operator new(std::size_t size) { return TakeMemory(size); }
  static void operator delete(void* piece, std::size_t size) { GiveMemory(piece, size); }

  template <class T>
  bool is() const {  // of exactly this type; quicker than a cast
    return kind_ == detail::KindOf<T>();
  }
  Object& object() const { return *object_; }
  bool enabled() const { return enabled_; }  // its own switch
  void set_enabled(bool enabled);            // runs OnEnable or OnDisable inside the call
  bool running() const { return running_; }  // enabled, and its object active
  void Destroy();                            // this component alone
  static void Destroy(const Ref<Object>& o) { engine::Destroy(o); }
  static void Destroy(const Ref<Component>& c) { engine::Destroy(c); }

  // --- deferred work; see engine/deferred.h for tweens
  // A delayed call: game time, stopped by CancelAll and with this component. After(0) comes on the next frame.
  DelayId After(float seconds, std::function<void()> fn);
  // Named timers: game time, not stopped by CancelAll; a switched-off component keeps them. The first call comes after
  // `seconds`; a period of 0 or less never fires again. One name may be pending several times.
  void Once(std::string_view name, float seconds, std::function<void()> fn);
  void Repeat(std::string_view name, float period, std::function<void()> fn) {
    Repeat(name, period, period, std::move(fn));
  }
  void Repeat(std::string_view name, float first, float period, std::function<void()> fn);
  void CancelTimer(std::string_view name);  // all of that name
  void CancelTimers();                      // all of this component
  bool TimerPending(std::string_view name) const;
  // A routine: its first step runs inside this call. Ends with the object. Refused while the object is inactive.
  RoutineId Run(Routine routine);

  // Late frame callbacks run by rising order, equal ones in creation order: rings -10, ordinary 0, the 3D view 100.
  int late_order = 0;

  const SceneRefBase* scene_refs() const { return scene_refs_; }  // for the wiring check

 protected:
  virtual void OnCreate() {}
  virtual void OnEnable() {}
  virtual void OnStart() {}  // once, before its first frame
  virtual void OnFrame() {}
  virtual void OnLateFrame() {}
  virtual void OnDisable() {}
  virtual void OnDestroy() {}
  virtual void OnFocus(bool /*gained*/) {}
  virtual void OnPause(bool /*paused*/) {}
  virtual void OnQuit() {}
  virtual void OnContact(const Ref<Object>& /*other*/) {}  // told also while this component is switched off

 private:
  friend class Object;
  friend class SceneRefBase;
  friend struct WorldParts;
  void Update();  // runs the callbacks that its switches ask for
  Object* object_ = nullptr;
  SceneRefBase* scene_refs_ = nullptr;
  int kind_ = -1;
  std::uint32_t place_ = 0;  // among its kind
  std::uint32_t run_ = 0;    // a new number each time it begins to run
  bool enabled_ = true, running_ = false, born_ = false, created_ = false, started_ = false, listed_ = false;
  detail::Own own_;
  bool has_routines_ = false;
};

// The one component of a type in the app, switched-off ones too; empty when there is none.
template <class T>
Ref<T> FindAny();
template <class T>
std::vector<Ref<T>> FindAll();

// Every component alive, in creation order.
void ForEachComponent(const std::function<void(Component&)>& fn);
// The root objects of the running scene, and the kept ones.
std::vector<Object*> RootObjects();

// --- templates
template <class T>
Ref<T> Object::find() const {
  for (Component* component : components())
    if (auto* match = dynamic_cast<T*>(component)) return match;
  return {};
}
template <class T>
Ref<T> Object::find_in_children(bool inactive_too) const {
  if (!inactive_too && !active_) return {};
  if (auto own = find<T>()) return own;
  for (const Object* c : children())
    if (auto match = c->find_in_children<T>(inactive_too)) return match;
  return {};
}
template <class T>
Ref<T> Object::find_in_parents() const {
  for (const Object* o = this; o; o = o->parent_)
    if (auto match = o->find<T>()) return match;
  return {};
}
template <class T>
std::vector<Ref<T>> Object::all_in_children(bool inactive_too) const {
  std::vector<Ref<T>> found;
  const auto visit = [&](auto&& self, const Object& o) -> void {
    if (!inactive_too && !o.active_) return;
    for (Component* component : o.components())
      if (auto* match = dynamic_cast<T*>(component)) found.push_back(match);
    for (const Object* c : o.children()) self(self, *c);
  };
  visit(visit, *this);
  return found;
}
template <class T>
std::vector<Ref<T>> FindAll() {  // in creation order
  std::vector<Ref<T>> found;
  for (const auto& kind : detail::Kinds())
    if (!kind.empty() && dynamic_cast<T*>(kind.front()))
      for (Component* component : kind) found.push_back(dynamic_cast<T*>(component));
  std::sort(found.begin(), found.end(), [](const Ref<T>& a, const Ref<T>& b) { return a.id() < b.id(); });
  return found;
}
template <class T>
Ref<T> FindAny() {
  const auto found = FindAll<T>();
  return found.empty() ? Ref<T>() : found.front();
}

}  // namespace engine
