// Stand-ins until engine/interface.cpp and engine/store.cpp land; whoever lands them deletes these.
#include "engine/store.h"
#include "engine/world.h"

namespace engine {

__attribute__((weak)) void DispatchPointers() {}
__attribute__((weak)) void ArrangeInterface() {}

__attribute__((weak)) Store& Store::Get() {
  static Store& store = *new Store;
  return store;
}
__attribute__((weak)) void Store::Open(const std::string& path) { path_ = path; }
__attribute__((weak)) bool Store::Save() { return true; }

}  // namespace engine
