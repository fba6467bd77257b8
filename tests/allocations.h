#pragma once
// Counts the pieces of memory that are taken. Included by one file of a program, which then counts for all of it.
#include <cstdlib>
#include <new>

#ifndef __SANITIZE_ADDRESS__  // which keeps its own books
namespace {
long allocations = 0, living = 0;
}  // namespace

[[gnu::noinline]] void* operator new(std::size_t size) {
  ++allocations;
  ++living;
  if (void* piece = std::malloc(size)) return piece;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* piece) noexcept {
  living -= piece != nullptr;
  std::free(piece);
}
void operator delete(void* piece, std::size_t) noexcept { operator delete(piece); }
#endif
