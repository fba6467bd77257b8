#include "game/mechanics/kk/rules/kk_ladder.h"

#include <algorithm>
#include <iterator>

#include "policy/rules/numbers.h"

namespace QV::Policy {
namespace {

constexpr KKLadder::Spec kByHand[] = {
#include "game/mechanics/kk/rules/kk_by_hand.inc"
};
constexpr KKLadder::Spec kDesigned[] = {
#include "game/mechanics/kk/rules/kk_table.inc"
};

template <class Lists>
bool AnyGiven(const Lists& lists) {
  return std::any_of(std::begin(lists), std::end(lists), [](const auto& list) { return list.size() > 0; });
}

std::vector<KKLadder::Level> Build() {
  std::vector<KKLadder::Level> rows;
  for (const auto& spec : kByHand) rows.push_back(KKLadder::Row(spec));
  for (const auto& spec : kDesigned) rows.push_back(KKLadder::Row(spec));
  std::ranges::sort(rows, {}, &KKLadder::Level::Number);
  return rows;
}

}  // namespace

const std::vector<KKLadder::Level>& KKLadder::Table() {
  static const std::vector<Level> rows = Build();
  return rows;
}

KKLadder::Level KKLadder::For(int level) { return Table()[std::clamp(level, 1, int(Table().size())) - 1]; }

bool KKLadder::ByHand(int level) { return std::ranges::find(kByHand, level, &Spec::n) != std::end(kByHand); }

KKLadder::Level KKLadder::Row(const Spec& s) {
  Level l;
  l.Number = s.n;
  l.Archetype = s.arch;
  l.Queues = {s.bottom, s.left, s.top, s.right};
  l.Choose = s.choose;
  l.Speed = s.speed;
  l.NormalDirection = !s.cw;
  l.SpeedVary = s.vary;
  l.SpeedEvery = s.every;
  l.Surge = s.surge;
  l.AlterEvery = s.alter;
  l.StopEvery = s.stop;
  l.TimeLimit = s.clock;
  l.ShotTime = s.shot;
  l.ShotTimeAlt = s.shotAlt;
  l.TapReverses = s.dirTap;
  l.TapSlowRatio = s.slowTap;
  l.Radius = s.ring;
  l.Size = s.size;
  for (int side = 0; side < 4; ++side) {
    l.QueueSizes[side] = s.sizes[side];
    l.Slots[side] = s.slots[side];
  }
  l.BlankAngles = s.blanks;
  if (s.blanks.size() > 0) l.BlankSizes = s.blankSizes;
  l.PulseEvery = s.pulse;
  l.Card = s.card;
  l.CardIsMilestone = !s.card.empty() && s.n != 1 && s.teaches.empty();
  l.Teaches = s.teaches;
  l.Pattern = s.pattern.empty() ? "all" : s.pattern;
  l.Layout = l.BlankAngles.empty() ? "none" : s.layout.empty() ? "even" : s.layout;
  l.Mechanics = MechanicsOf(l);
  return l;
}

std::string KKLadder::MechanicsOf(const Level& l) {
  const std::pair<bool, const char*> tags[] = {{l.Choose, "choose"},
                                               {!l.NormalDirection, "clockwise"},
                                               {l.SpeedVary > 0 && l.Surge, "surge"},
                                               {l.SpeedVary > 0 && !l.Surge, "speed"},
                                               {l.AlterEvery > 0, "alternate"},
                                               {l.StopEvery > 0, "stop"},
                                               {l.TimeLimit >= 1, "clock"},
                                               {l.ShotTime > 0.1001f, "slow_shot"},
                                               {l.ShotTimeAlt > 0, "pace"},
                                               {l.TapReverses, "dir_tap"},
                                               {l.TapSlowRatio > 0, "slow_tap"},
                                               {l.Radius < 1.7999f, "ring"},
                                               {AnyGiven(l.QueueSizes), "sizes"},
                                               {!l.BlankAngles.empty(), "ring_dots"},
                                               {l.PulseEvery > 0, "pulse"},
                                               {AnyGiven(l.Slots) && !l.Choose, "gaps"}};
  std::vector<std::string> used;
  for (const auto& [on, tag] : tags)
    if (on) used.push_back(tag);
  return Join(used, " ");
}

int KKLadder::Level::QueueCount(int side) const { return side < 0 || side > 3 ? 0 : std::max(0, Queues[side]); }

int KKLadder::Level::Dots() const { return QueueCount(0) + QueueCount(1) + QueueCount(2) + QueueCount(3); }

int KKLadder::Level::SlotOf(int side, int dot) const {
  return Choose || side < 0 || side > 3 ? dot : SlotIn(Slots[side], dot);
}

int KKLadder::SlotIn(std::string_view slots, int dot) {
  int seen = 0;
  for (std::size_t slot = 0; slot < slots.size(); ++slot)
    if (slots[slot] == 'o' && seen++ == dot) return int(slot);
  return dot + int(slots.size()) - seen;
}

}  // namespace QV::Policy
