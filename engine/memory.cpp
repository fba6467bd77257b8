#include "engine/memory.h"

#include <array>
#include <new>
#include <utility>
#include <vector>

namespace engine {
namespace {

constexpr std::size_t kGrain = 32, kLargest = 1024, kBlock = 64 * 1024;

struct Free {
  Free* next;
};
std::array<Free*, kLargest / kGrain + 1> free_pieces{};
char* block = nullptr;  // what is left of the newest one
std::size_t block_left = 0;
std::vector<std::pair<void*, std::size_t>> due;

// Under the address sanitizer each piece is its own allocation, so that it can tell who uses one too late.
#ifdef __SANITIZE_ADDRESS__
constexpr bool kPooled = false;
#else
constexpr bool kPooled = true;
#endif

}  // namespace

void* TakeMemory(std::size_t size) {
  if (!kPooled || size > kLargest) return ::operator new(size);
  const std::size_t row = (size + kGrain - 1) / kGrain;
  if (Free* piece = free_pieces[row]) {
    free_pieces[row] = piece->next;
    return piece;
  }
  const std::size_t rounded = row * kGrain;
  if (block_left < rounded) {
    block = static_cast<char*>(::operator new(kBlock));
    block_left = kBlock;
  }
  block_left -= rounded;
  return std::exchange(block, block + rounded);
}

void GiveMemory(void* piece, std::size_t size) {
  if (!kPooled || size > kLargest) return ::operator delete(piece);
  Free*& first = free_pieces[(size + kGrain - 1) / kGrain];
  first = new (piece) Free{first};
}

void GiveMemoryAtFrameEnd(void* piece, std::size_t size) { due.emplace_back(piece, size); }

void GiveDueMemory() {
  for (const auto& [piece, size] : due) GiveMemory(piece, size);
  due.clear();
}

}  // namespace engine
