// The climb's hundred levels in ten chapters.
#include <algorithm>

#include "game/mechanics/gear/rules/gear_ladder.h"

namespace QV::Policy {
namespace {

constexpr std::string_view kChapters[] = {"FIRST LIGHT", "CROSSWINDS", "UNDERTOW", "PRISM",    "ORBIT",
                                          "PULSE",       "MIRRORS",    "NEEDLE",   "GAUNTLET", "SUMMIT"};

}  // namespace

std::vector<GearLadder::Level> GearLadder::RowsByHand() {
  std::vector<Level> rows;
  for (const Spec& spec : std::initializer_list<Spec>{
#include "game/mechanics/gear/rules/gear_by_hand.inc"
       })
    rows.push_back(Row(spec));
  return rows;
}

std::vector<GearLadder::Level> GearLadder::RowsDesigned() {
  std::vector<Level> rows;
  for (const Spec& spec : std::initializer_list<Spec>{
#include "game/mechanics/gear/rules/gear_table.inc"
       })
    rows.push_back(Row(spec));
  return rows;
}

const std::vector<GearLadder::Level>& GearLadder::Levels() {
  static const std::vector<Level> levels = [] {
    std::vector<Level> rows = RowsByHand();
    for (Level& row : RowsDesigned()) rows.push_back(std::move(row));
    std::ranges::sort(rows, {}, &Level::Number);
    return rows;
  }();
  return levels;
}

const GearLadder::Level& GearLadder::For(int level) {
  return on_trial ? *on_trial : Levels()[std::clamp(level, 1, kLevels) - 1];
}

std::span<const std::string_view> GearLadder::Chapters() { return kChapters; }

}  // namespace QV::Policy
