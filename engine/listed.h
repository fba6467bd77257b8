#pragma once
#include <cstddef>
#include <vector>

namespace engine {

// Keeps a list of all living things of a type, in no order: what is looked through every frame.
template <class T>
class Listed {
 public:
  static const std::vector<T*>& All() { return List(); }
  Listed(const Listed&) = delete;
  Listed& operator=(const Listed&) = delete;

 protected:
  Listed() : place_(List().size()) { List().push_back(static_cast<T*>(this)); }
  ~Listed() {
    auto& all = List();
    all[place_] = all.back();
    static_cast<Listed*>(all[place_])->place_ = place_;
    all.pop_back();
  }

 private:
  static std::vector<T*>& List() {
    static std::vector<T*> all;
    return all;
  }
  std::size_t place_;
};

}  // namespace engine
