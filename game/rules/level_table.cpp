#include "game/rules/level_table.h"

#include "base/numbers.h"

namespace QV::Policy {

std::string TagsOf(std::initializer_list<LevelTag> tags) {
  std::vector<std::string> used;
  for (const auto& [on, tag] : tags)
    if (on) used.emplace_back(tag);
  return Join(used, " ");
}

}  // namespace QV::Policy
