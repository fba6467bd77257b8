/*
 * Spreads features over the rows of a level table, and reads and formats the short lists that
 * plans use. SpreadFeature is called with one feature at a time on a shared FeatureMap. What
 * earlier calls put there limits where later ones may go, so the order of calls matters. The other
 * functions keep no state and can be called at any time.
 */
#include "tools/levels/features.h"

#include <cmath>

#include "base/numbers.h"

namespace levels {
namespace {

// One new thing at a time at first, more together later.
int MostTogether(int level) { return level < 91 ? 1 : level < 171 ? 2 : level < 251 ? 3 : 4; }

}  // namespace

void SpreadFeature(const Feature& feature, const std::vector<int>& closed, int used_by_closed, int last,
                   QV::Policy::SeededGenerator& random, FeatureMap& map) {
  const auto open = [&](int level) {
    const auto& used = map[level];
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
      // Looks outwards from the wished place: with about = 40 it tries 40, 39, 41, 38, 42. If
      // nothing is open, this row is dropped and the feature gets fewer rows than wanted.
      const int level = about + (away % 2 ? -(away + 1) / 2 : away / 2);
      if (level <= feature.first + 1 || level > last || !open(level)) continue;
      if (std::find(levels.begin(), levels.end(), level) != levels.end()) continue;
      levels.push_back(level);
      break;
    }
  }
  std::sort(levels.begin(), levels.end());
  // The first row is already one step above `from` and the last gets exactly `to`: 1 to 2 over
  // four rows gives 1.25, 1.5, 1.75 and 2.
  for (std::size_t i = 0; i < levels.size(); ++i)
    map[levels[i]][feature.name] = Between(feature.from, feature.to, double(i + 1) / levels.size());
}

double ValueIn(std::string_view list, int level) {
  for (const auto& entry : QV::Policy::Split(list, ',')) {
    const auto value = QV::Policy::Split(entry, ':');
    const auto span = QV::Policy::Split(value[0], '-');
    // Both ends belong to the span, a lone number is a span of one, and the first entry that holds
    // the level wins.
    if (level < std::stoi(span.front()) || level > std::stoi(span.back())) continue;
    return value.size() > 1 ? std::stod(value[1]) : 1;
  }
  return 0;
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
