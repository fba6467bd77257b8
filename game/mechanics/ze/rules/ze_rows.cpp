// The written rows. Those by hand are met by players or teach; a search laid out the others.
#include "game/mechanics/ze/rules/ze_ladder.h"

namespace QV::Policy {

std::span<const ZELadder::Spec> ZELadder::ByHandRows() {
  static const std::vector<Spec> rows = {
#include "game/mechanics/ze/rules/ze_by_hand.inc"
  };
  return rows;
}

std::span<const ZELadder::Spec> ZELadder::DesignedRows() {
  static const std::vector<Spec> rows = {
#include "game/mechanics/ze/rules/ze_table.inc"
  };
  return rows;
}

}  // namespace QV::Policy
