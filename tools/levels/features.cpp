#include "tools/levels/features.h"

#include <cmath>

#include "game/rules/jj2_ladder.h"
#include "policy/rules/numbers.h"

namespace levels {
namespace {

using QV::Policy::JJ2Ladder;

constexpr int kOpeningMasters = 60;
constexpr double kFloor = 0.045;

// One new thing at a time at first, more together later.
int MostTogether(int level) { return level < 91 ? 1 : level < 171 ? 2 : level < 251 ? 3 : 4; }

const JJ2Ladder::Row* Placed(int mechanic, int level) {
  static std::vector<JJ2Ladder::Row> rows;
  if (rows.empty())
    for (int i = 1; i <= JJ2Ladder::kLevels; ++i) rows.push_back(JJ2Ladder::For(i));
  for (const auto& row : rows)
    if (int(row.Mechanic) == mechanic && row.Source == level) return &row;
  return nullptr;
}

// The master level of each lesson; what is missing here explains itself.
struct Lesson {
  int mechanic;  // -1: for all
  std::string_view feature;
  int master;
};
constexpr Lesson kLessons[] = {{-1, "vary", 27},     {-1, "alter", 28}, {-1, "clock", 71},  {-1, "dirTap", 99},
                               {-1, "slowTap", 141}, {-1, "stop", 311}, {-1, "shot", 171},  {-1, "shotAlt", 171},
                               {-1, "ring", 234},    {2, "choose", 91}, {2, "sizes", 121},  {2, "pulse", 197},
                               {2, "gaps", 304},     {1, "sizes", 104}, {1, "blocks", 157}, {1, "divi", 177},
                               {1, "mixed", 261},    {1, "widths", 334}};

}  // namespace

bool Taught(int mechanic, int level, const std::string& feature) {
  const auto* row = Placed(mechanic, level);
  return !row || std::none_of(std::begin(kLessons), std::end(kLessons), [&](const Lesson& lesson) {
    return lesson.feature == feature && (lesson.mechanic < 0 || lesson.mechanic == mechanic) &&
           row->Level <= lesson.master;
  });
}

void SpreadFeature(int mechanic, const Feature& feature, const std::vector<int>& closed, int used_by_closed, int last,
                   QV::Policy::SeededGenerator& random, FeatureMap& map) {
  const auto open = [&](int level) {
    const auto& used = map[level];
    if (!Taught(mechanic, level, feature.name)) return false;
    if (std::find(closed.begin(), closed.end(), level) != closed.end() || used.count(feature.name)) return false;
    if (int(used.size()) >= MostTogether(level)) return false;
    return std::none_of(feature.never_with.begin(), feature.never_with.end(),
                        [&](const std::string& other) { return used.count(other) > 0; });
  };
  std::vector<int> levels;
  const int wanted = feature.rows - used_by_closed;
  if (wanted > 0 && open(feature.first + 1)) levels.push_back(feature.first + 1);  // the lesson is practised at once
  const double step = double(last - feature.first) / std::max(1, wanted);
  for (int i = int(levels.size()); i < wanted; ++i) {
    const int about = feature.first + 2 + int((i + random.Unit()) * step);
    for (int away = 0; away < last; ++away) {
      const int level = about + (away % 2 ? -(away + 1) / 2 : away / 2);
      if (level <= feature.first + 1 || level > last || !open(level)) continue;
      if (std::find(levels.begin(), levels.end(), level) != levels.end()) continue;
      levels.push_back(level);
      break;
    }
  }
  std::sort(levels.begin(), levels.end());
  for (std::size_t i = 0; i < levels.size(); ++i)
    map[levels[i]][feature.name] = Between(feature.from, feature.to, double(i + 1) / levels.size());
}

double ForgivenessOf(int mechanic, int level, double otherwise) {
  const auto* row = Placed(mechanic, level);
  if (!row) return std::max(otherwise, kFloor);
  const double waves = std::clamp(0.165 - 0.036 * row->Target, kFloor, 0.17);
  return OpensTheGame(mechanic, level) ? std::max(waves, 0.105) : waves;
}

bool OpensTheGame(int mechanic, int level) {
  const auto* row = Placed(mechanic, level);
  return row && row->Level <= kOpeningMasters;
}

double Rounded(double value, int decimals) {
  const double unit = std::pow(10, decimals);
  return std::round(value * unit) / unit;
}

std::string ListOf(const std::vector<float>& values) {
  std::string list;
  for (float value : values) list += (list.empty() ? "" : ", ") + QV::Policy::Text(value);
  return "{" + list + "}";
}

}  // namespace levels
