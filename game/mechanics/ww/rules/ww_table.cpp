#include <algorithm>

#include "game/mechanics/ww/rules/ww_ladder.h"

namespace QV::Policy {
namespace {

using Level = WWLadder::Level;

constexpr int kSizedFrom = 40;  // from that level on every ring dot has a size of its own

const std::vector<Level>& HandMade() {
  static const std::vector<Level> rows = [] {
    std::vector<Level> rows;
    const auto row = [&](const WWLadder::Spec& spec) { rows.push_back(WWLadder::Row(spec)); };
#include "game/mechanics/ww/rules/ww_by_hand.inc"
    return rows;
  }();
  return rows;
}

std::vector<Level> Build() {
  std::vector<Level> rows = HandMade();
  const auto row = [&](const WWLadder::Spec& spec) { rows.push_back(WWLadder::Row(spec)); };
#include "game/mechanics/ww/rules/ww_table.inc"
  std::ranges::sort(rows, {}, &Level::Number);
  for (Level& level : rows)
    if (level.Number >= kSizedFrom)
      for (auto& ring : level.Rings) ring.BlankSizes.resize(ring.Blanks.size(), 1);
  return rows;
}

}  // namespace

const std::vector<Level>& WWLadder::Table() {
  static const std::vector<Level> rows = Build();
  return rows;
}

Level WWLadder::For(int level) { return Table()[std::clamp(level, 1, int(Table().size())) - 1]; }

bool WWLadder::ByHand(int level) { return std::ranges::find(HandMade(), level, &Level::Number) != HandMade().end(); }

}  // namespace QV::Policy
