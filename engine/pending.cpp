// Empty until engine/interface.cpp and engine/store.cpp land; whoever lands them deletes their part here.
#include "engine/interface.h"
#include "engine/store.h"
#include "engine/world.h"

namespace engine {

void DispatchPointers() {}
void ArrangeInterface() {}

Store& Store::Get() {
  static Store& store = *new Store;
  return store;
}
void Store::Open(const std::string& path) { path_ = path; }
void Store::set(std::string_view key, std::string_view value) { values_[std::string(key)] = value; }
bool Store::Save() { return true; }

}  // namespace engine
