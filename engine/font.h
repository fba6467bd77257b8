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

// One picture with the distance fields of all glyphs and simple drawings in use, in bytes: 128 on the edge, more
// inside. It only grows, in height; places are in its pixels, so they stay valid. Drawn into when somebody looks.
class Atlas {
 public:
  static constexpr int kWidth = 2048, kReach = 6;  // pixels from the edge to the field's end
  struct Place {
    int x = 0, y = 0, width = 0, height = 0;
  };
  struct Cell {
    Box2 quad;  // around the pen, in ems
    Place place;
  };
  static Atlas& Get();
  static int Level(float pixels);  // for an em that large on the screen
  const Cell& Character(int weight, std::uint32_t character, int level);
  const Place& Drawing(std::uint64_t picture, std::string_view strokes, float stroke, int box, float scale);

  // Draws what is due and answers the rows it touched, [first, end).
  std::pair<int, int> Update();
  const std::vector<std::uint8_t>& pixels() const { return pixels_; }
  int height() const { return height_; }

 private:
  Place Take(int width, int height);
  struct Due;
  int height_ = 1024, shelf_ = 0, shelf_height_ = 0, pen_ = 0;
  std::vector<std::uint8_t> pixels_;
  std::unordered_map<std::uint64_t, Cell> cells_;
  std::unordered_map<std::uint64_t, Place> drawings_;
  std::vector<Due> due_;
};

}  // namespace engine
