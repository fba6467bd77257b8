#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/math.h"

namespace engine {

class Field;
class Picture;

// One picture with the distance fields of all glyphs and drawings in use, in bytes: 128 on the edge, more inside. The
// card paints them from it crisply at any size, so each is drawn once. It only grows, in height; places are in its
// pixels, so they stay valid. Drawn into when somebody looks.
class Atlas {
 public:
  static constexpr int kWidth = 2048, kReach = 6;  // pixels from the edge to the field's end
  struct Place {
    int x = 0, y = 0, width = 0, height = 0;
  };
  struct Cell {
    Box2 quad;  // around the pen, in ems; a drawing's: around its lower left corner, in boxes
    Place place;
  };
  static Atlas& Get();
  static int Level(float pixels);  // for an em that large on the screen
  const Cell& Character(int weight, std::uint32_t character, int level);
  std::span<const Cell> Drawing(const Picture& drawing);  // one for each part

  // Draws what is due and answers the rows it touched, [first, end).
  std::pair<int, int> Update();
  const std::vector<std::uint8_t>& pixels() const { return pixels_; }
  int height() const { return height_; }
  std::size_t drawn = 0;  // pixels so far

 private:
  Place Take(int width, int height);
  Cell DrawPart(const std::string& strokes, float stroke, Vec2 box);
  struct Due;
  int height_ = 1024, shelf_ = 0, shelf_height_ = 0, pen_ = 0;
  std::vector<std::uint8_t> pixels_;
  std::unordered_map<std::uint64_t, Cell> cells_;
  std::unordered_map<std::string, Cell> parts_;  // by what they say: medals share theirs
  std::vector<Due> due_;
};

}  // namespace engine
