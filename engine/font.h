#pragma once
#include <cstdint>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/math.h"

namespace engine {

class Contours;

// One weight of the house's font; characters it lacks come from a wide fallback. Lengths are in sizes (ems).
class Font {
 public:
  struct Character {
    float advance = 0;
    Box2 ink;  // from the pen; empty for blanks
    unsigned glyph = 0;
    bool fallback = false;
  };
  static Font& Of(int weight);
  const Character& Get(std::uint32_t character);
  float Kern(std::uint32_t left, std::uint32_t right);
  float digit_width();
  void Outline(std::uint32_t character, Vec2 origin, float scale, Contours& out);  // y up, scale: pixels of one em
  static constexpr float kCapitals = 0.72f;                                        // their height

 private:
  explicit Font(int weight);
  struct Face;
  Face* face_;
  Face* fallback_;
  float digit_width_ = 0;
  std::unordered_map<std::uint32_t, Character> characters_;
  std::unordered_map<std::uint64_t, float> kerns_;  // by both characters
};

}  // namespace engine
