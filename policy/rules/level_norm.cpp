#include "policy/rules/level_norm.h"

#include <array>

namespace QV::Policy {
namespace {

struct Row {
  int first, last;
  int p50, p75, p90, tenths;
};

// Measured levels first, then the bands that speak for the rest.
constexpr std::array<Row, 18> kIos{{
    {1, 1, 0, 0, 0, 30},
    {2, 2, 0, 0, 0, 20},
    {16, 16, 0, 1, 2, 90},
    {30, 30, 1, 3, 7, 133},
    {31, 31, 25, 61, 123, 175},
    {35, 35, 38, 92, 192, 125},
    {100, 100, 10, 21, 46, 123},
    {500, 500, 3, 6, 10, 120},
    {1302, 1302, 0, 1, 3, 120},
    {1, 30, 0, 0, 0, 80},
    {31, 35, 9, 19, 38, 135},
    {36, 50, 10, 24, 52, 134},
    {51, 100, 8, 16, 32, 117},
    {101, 200, 3, 7, 13, 123},
    {201, 400, 2, 4, 7, 138},
    {401, 700, 1, 2, 4, 118},
    {701, 1000, 1, 2, 3, 120},
    {1001, 1302, 3, 6, 10, 121},
}};
constexpr std::array<Row, 18> kAndroid{{
    {1, 1, 0, 0, 0, 30},
    {2, 2, 0, 0, 0, 20},
    {16, 16, 1, 2, 5, 114},
    {30, 30, 2, 7, 14, 140},
    {31, 31, 36, 92, 176, 140},
    {35, 35, 55, 143, 297, 101},
    {100, 100, 12, 29, 59, 118},
    {500, 500, 6, 12, 17, 125},
    {1302, 1302, 0, 1, 2, 130},
    {1, 30, 0, 0, 1, 85},
    {31, 35, 12, 30, 66, 124},
    {36, 50, 15, 36, 79, 118},
    {51, 100, 9, 24, 47, 107},
    {101, 200, 4, 8, 17, 119},
    {201, 400, 2, 4, 9, 133},
    {401, 700, 1, 3, 6, 120},
    {701, 1000, 3, 6, 10, 140},
    {1001, 1302, 4, 7, 12, 120},
}};

}  // namespace

LevelNorm::Norm LevelNorm::ForJj(int level, bool is_android) {
  for (const Row& row : is_android ? kAndroid : kIos)
    if (row.first <= level && level <= row.last)
      return {row.p50, row.p75, row.p90, row.tenths, row.first != row.last, true};
  return {};
}

}  // namespace QV::Policy
