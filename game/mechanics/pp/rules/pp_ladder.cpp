/*
 * Turns the compact rows of two constexpr tables into full PP levels. Row lets LevelOf carry the
 * columns over, fills in what a row leaves unsaid and then has MechanicsOf derive the tags from
 * the finished level, so that they follow the values played.
 */
#include "game/mechanics/pp/rules/pp_ladder.h"

namespace QV::Policy {
namespace {

constexpr PPLadder::Spec kByHand[] = {
#include "game/mechanics/pp/rules/pp_by_hand.inc"
};
constexpr PPLadder::Spec kDesigned[] = {
#include "game/mechanics/pp/rules/pp_table.inc"
};

}  // namespace

std::span<const PPLadder::Spec> PPLadder::ByHandRows() { return kByHand; }
std::span<const PPLadder::Spec> PPLadder::DesignedRows() { return kDesigned; }

PPLadder::Level PPLadder::Row(const Spec& s) {
  Level l = LevelOf<Level>(s);
  l.NormalDirection = !s.cw;
  if (l.StickAngles.empty()) l.Layout = "even";
  // Without blocks, a size list or format in the row is dropped; blocks without a format get
  // "flank".
  if (l.BlockAngles.empty()) {
    l.BlockSizes.clear();
    l.BlockFormat = {};
  } else if (l.BlockFormat.empty()) {
    l.BlockFormat = "flank";
  }
  l.Mechanics = MechanicsOf(l);
  return l;
}

std::string PPLadder::MechanicsOf(const Level& l) {
  // "surge" and "speed" exclude each other, and both need a SpeedVary above 0. A shot counts as
  // slow only above 0.1, the default in Spec.
  return TagsOf({{l.Dots < l.Sticks, "spare"},
                 {!l.NormalDirection, "reverse"},
                 {l.SpeedVary > 0 && l.Surge, "surge"},
                 {l.SpeedVary > 0 && !l.Surge, "speed"},
                 {l.AlterEvery > 0, "alternate"},
                 {l.DiviThru >= 1, "divi"},
                 {l.StopEvery > 0, "stop"},
                 {l.TimeLimit >= 1, "clock"},
                 {l.ShotTime > 0.1f, "slow_shot"},
                 {l.TapReverses, "dir_tap"},
                 {l.TapSlowRatio > 0, "slow_tap"},
                 {l.Radius < 2, "ring"},
                 {l.MixedSizes, "mixed"},
                 {!l.Sizes.empty(), "sizes"},
                 {!l.StickPrecision.empty(), "widths"},
                 {!l.BlockAngles.empty(), "blocks"}});
}

}  // namespace QV::Policy
