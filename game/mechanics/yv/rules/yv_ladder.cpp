/*
 * Makes playable levels out of table rows that are compiled in from two include files. Row copies
 * the common columns, adds rings and lanes, and only then settles the spacing and the tags, which
 * are reckoned from the filled level. The Level methods put defaults in place of missing values
 * and accept lane numbers out of range. Ww() hands the same board to the ring code, with each lane
 * as a feed.
 */
#include "game/mechanics/yv/rules/yv_ladder.h"

#include <algorithm>
#include <cmath>

#include "game/mechanics/yv/rules/yv_board.h"

namespace QV::Policy {
namespace {

using Level = YVLadder::Level;

constexpr YVLadder::Spec kByHand[] = {
#include "game/mechanics/yv/rules/yv_by_hand.inc"
};
constexpr YVLadder::Spec kDesigned[] = {
#include "game/mechanics/yv/rules/yv_table.inc"
};

constexpr int kSizedFrom = 41;  // from that level on every ring dot has a size of its own

}  // namespace

std::span<const YVLadder::Spec> YVLadder::ByHandRows() { return kByHand; }
std::span<const YVLadder::Spec> YVLadder::DesignedRows() { return kDesigned; }

// The arguments stand in another order than the fields: count comes before lay here, but Lay
// before Count in Lane.
YVLadder::Lane YVLadder::Q(int ring, int side, int count, int lay, float size, std::string_view slots, float pace) {
  return {ring, side, lay, count, size, std::string(slots), pace};
}

Level YVLadder::Row(const Spec& s) {
  Level l = LevelOf<Level>(s);
  // The first ring without a radius ends the list, so rings behind such a hole are not read.
  for (int k = 0; k < int(std::size(s.rings)) && s.rings[k].radius > 0; ++k) {
    const auto& ring = s.rings[k];
    l.Rings.push_back(WWLadder::C(ring.x, ring.y, ring.radius, ring.speed, ring.cw, s.blanks[k], s.blankSizes[k]));
    // Fills missing sizes with 1 and cuts off extra ones: three blanks with the single size 1.2
    // become 1.2, 1, 1.
    if (s.n >= kSizedFrom) l.Rings[k].BlankSizes.resize(l.Rings[k].Blanks.size(), 1);
  }
  // Unlike rings, empty lanes are skipped wherever they stand. The lanes behind them move up, so a
  // lane's number in the level can be lower than in the row.
  for (const auto& lane : s.lanes)
    if (lane.count > 0)
      l.Lanes.push_back(Q(lane.ring, lane.side, lane.count, lane.lay, lane.size, lane.slots, lane.pace));
  if (l.Pattern.empty()) l.Pattern = "each";
  // Resolve reads the level's number, rings and lanes, and converts the level with Ww(), which
  // copies the pattern too. All of these must be set by now.
  l.Spacing = float(YVBoard::Resolve(l));
  l.Mechanics = Tags(l);
  return l;
}

std::string YVLadder::Tags(const Level& l) {
  const auto ring = [&](auto&& is) { return std::ranges::any_of(l.Rings, is); };
  const auto lane = [&](auto&& is) {
    for (int f = 0; f < l.LaneCount(); ++f)
      if (is(f)) return true;
    return false;
  };
  // A default ring takes the place of the first one when there is none, so that Rings[0] is not
  // read from an empty list.
  const WWLadder::Ring first = l.Rings.empty() ? WWLadder::Ring{} : l.Rings[0];
  const int rings = l.RingCount();
  // Some limits lie just beside the round value because the fields are floats: 1.3f is slightly
  // less than 1.3 and would miss a limit of exactly 1.3, but passes 1.2999.
  return TagsOf(
      {{rings == 2, "two"},
       {rings == 3, "three"},
       {rings > 3, "four"},
       {l.Choose, "choose"},
       {l.Brake, "brake"},
       {l.Heavy, "heavy"},
       {l.Min > 0.35f, "fast_creep"},
       {ring([&](const auto& r) { return r.Clockwise != first.Clockwise; }), "counter"},
       {ring([&](const auto& r) { return std::abs(r.Speed - first.Speed) > 0.5f; }), "own_speed"},
       {ring([&](const auto& r) { return std::abs(r.Radius - first.Radius) > 0.01f; }), "circle_sizes"},
       {lane([&](int f) { return std::ranges::count(l.Lanes, l.Lanes[f].Ring, &Lane::Ring) > 1; }), "more_lanes"},
       {rings == 2 && !l.Board.empty() && !l.Board.starts_with("stack"), "side"},
       {ring([](const auto& r) { return !r.Blanks.empty(); }), "ring_dots"},
       {lane([&](int f) { return l.CountOf(f) != l.CountOf(0); }), "uneven"},
       {lane([&](int f) { return std::abs(YVDifficulty::LaneSize(l, f) - YVDifficulty::LaneSize(l, 0)) > 1e-4; }),
        "mixed"},
       {lane([&](int f) { return l.PaceOf(f) >= 1.2999; }), "fast_lane"},
       {lane([&](int f) { return l.PaceOf(f) <= 0.7501; }), "slow_lane"},
       {l.Size >= 1.2499f, "big"},
       {l.Size <= 0.8501f, "small"},
       {l.SpeedVary > 0 && l.Surge, "surge"},
       {l.SpeedVary > 0 && !l.Surge, "speed"},
       {l.AlterEvery > 0, "alternate"},
       {l.StopEvery > 0, "stop"},
       {l.TimeLimit >= 1, "clock"},
       {l.PulseEvery > 0, "pulse"},
       {l.Ww().Volleys().Gapped(), "gaps"}});
}

int Level::CountOf(int lane) const { return lane < 0 || lane >= LaneCount() ? 0 : std::max(0, Lanes[lane].Count); }

double Level::PaceOf(int lane) const {
  // A pace of 0 or less counts as 1, so ArriveU can divide by the result.
  return lane < 0 || lane >= LaneCount() || Lanes[lane].Pace <= 0 ? 1 : Lanes[lane].Pace;
}

int Level::SlotOf(int lane, int dot) const {
  return lane < 0 || lane >= LaneCount() ? dot : VolleyQueues::SlotIn(Lanes[lane].Slots, dot);
}

WWLadder::Level Level::Ww() const {
  WWLadder::Level level;
  // Copies the columns that both kinds of level share. Pace, Choose, Brake and the creep speeds
  // are not carried over, so whatever depends on them must ask the original level.
  static_cast<LevelRow&>(level) = *this;
  level.Board = Board;
  level.Pattern = Pattern;
  level.Rings = Rings;
  for (const Lane& lane : Lanes)
    level.Feeds.push_back(WWLadder::Q(lane.Ring, lane.Side, lane.Count, lane.Lay, lane.Size, lane.Slots));
  return level;
}

}  // namespace QV::Policy
