#pragma once
#include <cstddef>
#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>

namespace engine {

// A span that throws when it is asked for what it does not have.
template <class T>
class Checked : public std::span<T> {
 public:
  using std::span<T>::span;
  T& operator[](std::size_t i) const {
    if (i >= this->size())
      throw std::out_of_range("no entry " + std::to_string(i) + " of " + std::to_string(this->size()));
    return std::span<T>::operator[](i);
  }
  T& front() const { return (*this)[0]; }
  T& back() const { return (*this)[this->size() - 1]; }
};

// Memory for objects and components: pieces given back are kept by size and used again. Main thread only.
void* TakeMemory(std::size_t size);
void GiveMemory(void* piece, std::size_t size);
void GiveMemoryAtFrameEnd(void* piece, std::size_t size);
void GiveDueMemory();

// Pointers in order. A view taken from it stays readable until the end of the frame, whatever happens to the list:
// loops may add, move and destroy what they walk over.
template <class T>
class Members {
 public:
  Members() = default;
  Members(const Members&) = delete;
  Members& operator=(const Members&) = delete;
  ~Members() {
    if (items_ != few_) GiveMemory(items_, room_ * sizeof(T*));
  }
  Checked<T* const> all() const { return {items_, size_}; }
  std::size_t size() const { return size_; }
  void push(T* item) {
    if (size_ == room_) Renew(size_, size_, room_ * 2);
    items_[size_++] = item;
  }
  void insert_front(T* item) {
    Renew(0, size_, size_ + 1 > room_ ? room_ * 2 : room_, 1);
    items_[0] = item;
    ++size_;
  }
  void erase(const T* item) {
    std::uint32_t at = size_;
    while (at > 0 && items_[at - 1] != item) --at;
    if (at == 0) return;
    if (at < size_) Renew(at - 1, size_, room_, -1);
    --size_;
  }

 private:
  // A new buffer: what stands before `from` stays, the rest up to `to` moves by `shift`.
  void Renew(std::uint32_t from, std::uint32_t to, std::uint32_t room, int shift = 0) {
    T** items = static_cast<T**>(TakeMemory(room * sizeof(T*)));
    for (std::uint32_t i = 0; i < from; ++i) items[i] = items_[i];
    for (std::uint32_t i = shift < 0 ? from + 1 : from; i < to; ++i) items[static_cast<int>(i) + shift] = items_[i];
    if (items_ != few_) GiveMemoryAtFrameEnd(items_, room_ * sizeof(T*));
    items_ = items;
    room_ = room;
  }
  static constexpr std::uint32_t kFew = 4;
  T* few_[kFew];
  T** items_ = few_;
  std::uint32_t size_ = 0, room_ = kFew;
};

}  // namespace engine
