#include "game/mechanics/kk/rules/kk_ladder.h"

#include <algorithm>
#include <iterator>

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

}  // namespace

std::span<const KKLadder::Spec> KKLadder::ByHandRows() { return kByHand; }
std::span<const KKLadder::Spec> KKLadder::DesignedRows() { return kDesigned; }

KKLadder::Level KKLadder::Row(const Spec& s) {
  Level l = LevelOf<Level>(s);
  l.NormalDirection = !s.cw;
  if (l.BlankAngles.empty()) l.BlankSizes.clear();
  if (l.Pattern.empty()) l.Pattern = "all";
  l.Layout = l.BlankAngles.empty() ? "none" : s.layout.empty() ? "even" : s.layout;
  l.Mechanics = MechanicsOf(l);
  return l;
}

std::string KKLadder::MechanicsOf(const Level& l) {
  return TagsOf({{l.Choose, "choose"},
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
                 {AnyGiven(l.Slots) && !l.Choose, "gaps"}});
}

int KKLadder::Level::QueueCount(int side) const { return side < 0 || side > 3 ? 0 : std::max(0, Queues[side]); }

VolleyQueues KKLadder::Level::Volleys() const {
  VolleyQueues volleys{{}, Choose};
  for (int side = 0; side < 4; ++side) volleys.queues.push_back({QueueCount(side), Slots[side]});
  return volleys;
}

}  // namespace QV::Policy
