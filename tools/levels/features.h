#pragma once
#include <algorithm>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "policy/rules/seeded.h"

namespace levels {

// A feature of a 300-level table: introduced once, then spread over so many rows, each a little stronger than the last.
struct Feature {
  std::string name;
  int rows = 0;             // in the whole table
  int first = 0;            // level
  double from = 0, to = 0;  // its value on the first row and on the last
  std::vector<std::string> never_with;
};

// For each level the features it uses, with their values; levels in `closed` are written elsewhere but count.
using FeatureMap = std::map<int, std::map<std::string, double>>;
void SpreadFeature(const Feature& feature, const std::vector<int>& closed, int used_by_closed, int last,
                   QV::Policy::SeededGenerator& random, FeatureMap& map);

// What a plan says of some levels of a table.
struct Named {
  std::string_view name, levels;
};
// The value that a list like "11-12, 56:1.65" gives a level; 1 when it only names it, 0 when it doesn't.
double ValueIn(std::string_view list, int level);
inline std::string_view NameOf(std::span<const Named> names, int level) {
  return std::ranges::find_if(names, [=](const Named& n) { return ValueIn(n.levels, level) > 0; })->name;
}

inline double Between(double from, double to, double share) { return from + (to - from) * share; }
double Rounded(double value, int decimals);
std::string ListOf(const std::vector<float>& values);  // "{1, 0.5}"

}  // namespace levels
