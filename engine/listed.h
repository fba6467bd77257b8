#pragma once
#include <cstddef>
#include <vector>

namespace engine {

// Keeps a list of all living things of a type, in no order: what is looked through every frame.
template <class T>
class Listed {
  struct Place {
    Listed* const* at;
    T* operator*() const { return static_cast<T*>(*at); }
    Place& operator++() { return ++at, *this; }
    bool operator==(const Place&) const = default;
  };
  struct Range {
    const std::vector<Listed*>& list;
    std::size_t size() const { return list.size(); }
    Place begin() const { return {list.data()}; }
    Place end() const { return {list.data() + list.size()}; }
  };

 public:
  static Range All() { return {List()}; }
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
