#include "game/mechanics/pp/rules/pp_ladder.h"

#include <algorithm>
#include <iterator>

#include "policy/rules/numbers.h"

namespace QV::Policy {
namespace {

constexpr PPLadder::Spec kByHand[] = {
#include "game/mechanics/pp/rules/pp_by_hand.inc"
};
constexpr PPLadder::Spec kDesigned[] = {
#include "game/mechanics/pp/rules/pp_table.inc"
};

std::vector<PPLadder::Level> Build() {
  std::vector<PPLadder::Level> rows;
  for (const auto& spec : kByHand) rows.push_back(PPLadder::R(spec));
  for (const auto& spec : kDesigned) rows.push_back(PPLadder::R(spec));
  std::ranges::sort(rows, {}, &PPLadder::Level::Number);
  return rows;
}

}  // namespace

const std::vector<PPLadder::Level>& PPLadder::Table() {
  static const std::vector<Level> rows = Build();
  return rows;
}

PPLadder::Level PPLadder::For(int level) { return Table()[std::clamp(level, 1, int(Table().size())) - 1]; }

bool PPLadder::ByHand(int level) { return std::ranges::find(kByHand, level, &Spec::n) != std::end(kByHand); }

PPLadder::Level PPLadder::R(const Spec& s) {
  Level l;
  l.Number = s.n;
  l.Archetype = s.arch;
  l.Dots = s.dots;
  l.Sticks = s.sticks;
  l.Speed = s.speed;
  l.NormalDirection = !s.cw;
  l.SpeedVary = s.vary;
  l.SpeedEvery = s.every;
  l.Surge = s.surge;
  l.AlterEvery = s.alter;
  l.DiviThru = s.divi;
  l.StopEvery = s.stop;
  l.TimeLimit = s.clock;
  l.ShotTime = s.shot;
  l.TapReverses = s.dirTap;
  l.TapSlowRatio = s.slowTap;
  l.Radius = s.ring;
  l.MixedSizes = s.mixed;
  l.Sizes = s.sizes;
  l.Card = s.card;
  l.CardIsMilestone = !s.card.empty() && s.n != 1 && s.teaches.empty();
  l.Teaches = s.teaches;
  l.Layout = s.angles.size() == 0 ? "even" : s.layout;
  l.StickAngles = s.angles;
  l.Precision = s.prec;
  l.StickPrecision = s.precs;
  l.Size = s.size;
  if (s.blocks.size() > 0) {
    l.BlockAngles = s.blocks;
    l.BlockSizes = s.blockSizes;
    l.BlockFormat = s.blockFormat.empty() ? "flank" : s.blockFormat;
  }
  l.Mechanics = MechanicsOf(l);
  return l;
}

std::string PPLadder::MechanicsOf(const Level& l) {
  const std::pair<bool, const char*> tags[] = {{l.Dots < l.Sticks, "spare"},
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
                                               {!l.BlockAngles.empty(), "blocks"}};
  std::vector<std::string> used;
  for (const auto& [on, tag] : tags)
    if (on) used.push_back(tag);
  return Join(used, " ");
}

}  // namespace QV::Policy
