/*
 * Answers what a plan holds for a level, with 0 or an empty Greeting where nothing is found, so
 * callers need no check first.
 */
#include "tools/levels/plan.h"

#include <algorithm>

namespace levels {

double Plan::Feature(std::string_view name, int level) const {
  const auto found = std::ranges::find(features, name, &Named::name);
  return found == features.end() ? 0 : ValueIn(found->levels, level);
}

Greeting Plan::CardOf(int level) const {
  const auto found = std::ranges::find(cards, level, &Greeting::level);
  return found == cards.end() ? Greeting{} : *found;
}

// The last digit decides: level 40 takes index 0, boss. The level must not be negative.
std::string_view UsualRole(int level) {
  constexpr std::string_view roles[] = {"boss",  "relief", "practice", "standard", "marathon",
                                        "twist", "sniper", "breather", "combo",    "preboss"};
  return roles[level % 10];
}

}  // namespace levels
