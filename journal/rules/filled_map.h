#pragma once
#include <algorithm>
#include <cstddef>
#include <utility>
#include <vector>

namespace QV::Policy {

// A small map by number that keeps the order in which it was filled: that order is visible in stored texts.
template <class T>
class FilledMap {
 public:
  using Entry = std::pair<int, T>;

  const T* find(int key) const {
    const auto at = std::ranges::find(entries_, key, &Entry::first);
    return at == entries_.end() ? nullptr : &at->second;
  }
  T* find(int key) { return const_cast<T*>(std::as_const(*this).find(key)); }
  T& operator[](int key) {  // a new key goes to the end
    if (T* known = find(key)) return *known;
    return entries_.emplace_back(key, T{}).second;
  }
  void erase(int key) {
    std::erase_if(entries_, [key](const Entry& entry) { return entry.first == key; });
  }

  auto begin() const { return entries_.begin(); }
  auto end() const { return entries_.end(); }
  std::size_t size() const { return entries_.size(); }
  bool empty() const { return entries_.empty(); }

 private:
  std::vector<Entry> entries_;
};

}  // namespace QV::Policy
