#include "engine/ref.h"

#include <vector>

#include "engine/guard.h"
#include "engine/object.h"

namespace engine {
namespace detail {

Slot* slots = nullptr;

void ThrowMissing(const char* type) { throw Missing("missing " + TypeName(type)); }

}  // namespace detail

namespace {

std::vector<detail::Slot>& all_slots = *new std::vector<detail::Slot>;
std::vector<std::uint32_t>& free_slots = *new std::vector<std::uint32_t>;
std::uint64_t last_handle = 0;

std::uint32_t TakeSlot(std::uint64_t id) {
  if (free_slots.empty()) {
    all_slots.push_back({id});
    detail::slots = all_slots.data();
    return static_cast<std::uint32_t>(all_slots.size() - 1);
  }
  const std::uint32_t slot = free_slots.back();
  free_slots.pop_back();
  all_slots[slot].id = id;
  return slot;
}

}  // namespace

Handled::Handled() : id_(++last_handle), slot_(TakeSlot(id_)) {}

Handled::~Handled() { MarkGone(); }

void Handled::MarkGone() {
  if (gone_) return;
  gone_ = true;
  all_slots[slot_].id = 0;
  free_slots.push_back(slot_);
}

SceneRefBase::SceneRefBase(Component* owner, const char* name) : name_(name), next_(owner->scene_refs_) {
  owner->scene_refs_ = this;
}

}  // namespace engine
