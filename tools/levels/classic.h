#pragma once
#include <array>
#include <set>
#include <vector>

#include "game/rules/classic_level.h"
#include "policy/rules/seeded.h"

namespace levels {

using QV::Policy::ClassicLevel;
using QV::Policy::ClassicPatch;
using QV::Policy::SeededGenerator;

struct Range {
  int from = 0, to = 0;
  bool Has(double value) const { return value >= from && value <= to; }
};

// What a row must be; the designer finds the rest.
struct ClassicWish {
  int level = 0;
  ClassicPatch fixed;  // its modifiers; values left out are chosen to suit the ring
  Range dots{}, blanks{}, speed{};
  double forgives = 0.1;  // seconds early or late that every tap may come
  double floor = 0.045;
};

struct ClassicRow {
  int level = 0;
  ClassicPatch patch;
};

// What the whole table must come to in each block of levels.
struct ClassicBlock {
  int first, last;
  int dots_min, dots_low, dots_high, dots_max;  // low and high: the two middle values
  int speed_min, speed_low, speed_high, speed_max;
  int blanks_low, blanks_high;
};
const std::vector<ClassicBlock>& ClassicBlocks();
const ClassicBlock& BlockOf(int level);

ClassicLevel LevelOf(const ClassicPatch& patch);
double ForgivesClassic(const ClassicLevel& level);
double SecondsNeeded(const ClassicLevel& level);

// Dots, blanks and speed: what a player recognises a ring by. No two designed rows share them.
using ClassicFigure = std::array<int, 3>;
ClassicFigure FigureOf(const ClassicPatch& patch);

// False when every attempt failed; tries tells how many it took.
bool DesignClassic(const ClassicWish& wish, const std::set<ClassicFigure>& taken, SeededGenerator& random,
                   ClassicPatch& row, int& tries);

std::vector<int> GivenClassicLevels();
std::vector<ClassicWish> PlanClassic(SeededGenerator& random);
// The same row again: its modifiers and its place in the block's statistics stay, its difficulty changes.
ClassicWish WishAgain(int level, double forgives);

}  // namespace levels
