#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/rules/classic_level.h"

namespace QV::Policy {

// A classic level retuned from afar: values that replace those of its table row.
struct LevelOverride {
  ClassicPatch patch;
  std::optional<std::string> message;  // shown as a card in place of the row's

  struct Answer;
  // config: a JSON object keyed by level number. row: the level as the table wrote it.
  // An entry that would not make a playable level is refused whole.
  static Answer Read(std::string_view config, std::string_view level, const ClassicLevel& row);
  // Which of the three remote texts holds the level: 0 (1–50), 1 (51–100), 2 (101–150) or -1.
  static int GroupOf(int level) { return level < 1 || level > 150 ? -1 : (level - 1) / 50; }
};

struct LevelOverride::Answer {
  std::optional<LevelOverride> entry;
  std::vector<std::string> log;  // why it was refused, or what was ignored
};

}  // namespace QV::Policy
