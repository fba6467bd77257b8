/*
 * Draws repeatable pseudo-random numbers from a seed and hashes strings, using unsigned arithmetic
 * that wraps by definition.
 */
#pragma once
#include <cstdint>
#include <string_view>

namespace QV::Policy {

// The same draws for the same seed on every device and compiler.
class SeededGenerator {
 public:
  explicit SeededGenerator(int seed) : state_(static_cast<std::uint32_t>(seed)) {}

  int Below(int limit) {  // 0 … limit − 1
    // A limit below 2 returns 0 without calling Next, so the state stays put and the following
    // draws do not shift.
    return limit < 2 ? 0 : static_cast<int>(Next() % static_cast<std::uint64_t>(limit));
  }
  // Dropping 11 bits leaves 53, which a double holds exactly, so no result rounds up to 1.
  double Unit() { return static_cast<double>(Next() >> 11) * 0x1.0p-53; }  // [0, 1)

 private:
  std::uint64_t Next() {
    std::uint64_t z = (state_ += 0x9E3779B97F4A7C15u);
    z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9u;
    z = (z ^ (z >> 27)) * 0x94D049BB133111EBu;
    return z ^ (z >> 31);
  }
  std::uint64_t state_;
};

constexpr std::uint32_t Fnv1a(std::string_view bytes) {
  std::uint32_t hash = 2166136261u;
  for (char c : bytes) hash = (hash ^ static_cast<unsigned char>(c)) * 16777619u;
  return hash;
}

}  // namespace QV::Policy
