#pragma once
#include <cstddef>
#include <ranges>
#include <vector>

namespace engine {

// Keeps a list of all living things of a type, in no order: what is looked through every frame.
template <class T>
class Listed {
 public:
  static auto All() {
    return List() | std::views::transform([](Listed* one) { return static_cast<T*>(one); });
  }
  Listed(const Listed&) = delete;
  Listed& operator=(const Listed&) = delete;

 protected:
  Listed() : place_(List().size()) { List().push_back(this); }
  ~Listed() {
    auto& all = List();
    all[place_] = all.back();
    all[place_]->place_ = place_;
    all.pop_back();
  }

 private:
  static std::vector<Listed*>& List() {
    static std::vector<Listed*> all;
    return all;
  }
  std::size_t place_;
};

}  // namespace engine
