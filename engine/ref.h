#pragma once
#include <cstddef>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <string>
#include <type_traits>

namespace engine {

struct Missing : std::runtime_error {  // a reference was used that is not set or whose object is gone
  using std::runtime_error::runtime_error;
};

// What a Ref can point at: objects and components. Its identity number is never reused in the process.
class Handled {
 public:
  Handled(const Handled&) = delete;
  Handled& operator=(const Handled&) = delete;
  std::uint64_t id() const { return id_; }
  bool gone() const { return gone_; }  // destroyed, though its memory may live until the end of the frame

 protected:
  Handled();
  virtual ~Handled();
  void MarkGone();  // from now on every Ref to it is empty

 private:
  template <class T>
  friend class Ref;
  std::uint64_t id_;
  std::uint32_t slot_;
  bool gone_ = false;
};

namespace detail {
struct Slot {
  std::uint64_t id;  // 0 once gone
};
extern Slot* slots;  // grows; indexed by Handled::slot_
[[noreturn]] void ThrowMissing(const char* type);
}  // namespace detail

// A weak, checked handle. False when never set or its object is destroyed; using it then throws Missing.
// Compares and hashes by identity, dead or alive.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) : target_(target) {
    if (target) id_ = target->id_, slot_ = target->slot_;
  }
  Ref(T& target) : Ref(&target) {}
  template <class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>>
  Ref(const Ref<U>& other)
      : target_(other ? static_cast<T*>(other.target_) : nullptr), id_(other.id_), slot_(other.slot_) {}

  explicit operator bool() const { return id_ != 0 && detail::slots[slot_].id == id_; }
  T* get() const { return *this ? target_ : nullptr; }
  T& operator*() const { return *operator->(); }
  T* operator->() const {
    if (!*this) detail::ThrowMissing(typeid(T).name());
    return target_;
  }
  std::uint64_t id() const { return id_; }  // 0 when never set
  friend bool operator==(const Ref& a, const Ref& b) { return a.id_ == b.id_; }
  friend bool operator==(const Ref& a, const T* b) { return a.id_ == (b ? b->id() : 0); }

 private:
  template <class U>
  friend class Ref;
  T* target_ = nullptr;
  std::uint64_t id_ = 0;
  std::uint32_t slot_ = 0;
};

class Component;

// The part of a SceneRef that the wiring check reads.
class SceneRefBase {
 public:
  const char* name() const { return name_; }
  virtual bool set() const = 0;
  const SceneRefBase* next() const { return next_; }
  SceneRefBase(const SceneRefBase&) = delete;
  SceneRefBase& operator=(const SceneRefBase&) = delete;

 protected:
  SceneRefBase(Component* owner, const char* name);
  ~SceneRefBase() = default;

 private:
  const char* name_;
  SceneRefBase* next_;
};

// A reference that the scene's builder must set: `SceneRef<Sprite> disc{this, "disc"};`
// The wiring check lists every one that was forgotten.
template <class T>
class SceneRef final : public SceneRefBase {
 public:
  SceneRef(Component* owner, const char* name) : SceneRefBase(owner, name) {}
  SceneRef& operator=(Ref<T> target) {
    ref_ = target;
    return *this;
  }
  SceneRef& operator=(T& target) { return *this = Ref<T>(target); }
  SceneRef& operator=(T* target) { return *this = Ref<T>(target); }
  SceneRef& operator=(std::nullptr_t) { return *this = Ref<T>(); }
  operator Ref<T>() const { return ref_; }
  const Ref<T>& ref() const { return ref_; }
  explicit operator bool() const { return static_cast<bool>(ref_); }
  T* get() const { return ref_.get(); }
  T& operator*() const { return *ref_; }
  T* operator->() const { return ref_.operator->(); }
  bool set() const override { return static_cast<bool>(ref_); }

 private:
  Ref<T> ref_;
};

}  // namespace engine

template <class T>
struct std::hash<engine::Ref<T>> {
  std::size_t operator()(const engine::Ref<T>& ref) const { return std::hash<std::uint64_t>{}(ref.id()); }
};
