#include "game/mechanics/ww/rules/ww_ladder.h"

#include <algorithm>
#include <cmath>

namespace QV::Policy {
namespace {

using Level = WWLadder::Level;

constexpr WWLadder::Spec kByHand[] = {
#include "game/mechanics/ww/rules/ww_by_hand.inc"
};
constexpr WWLadder::Spec kDesigned[] = {
#include "game/mechanics/ww/rules/ww_table.inc"
};

constexpr int kSizedFrom = 40;  // from that level on every ring dot has a size of its own

float SizeOf(const WWLadder::Feed& feed) { return feed.Size > 0 ? feed.Size : 1; }

}  // namespace

std::span<const WWLadder::Spec> WWLadder::ByHandRows() { return kByHand; }
std::span<const WWLadder::Spec> WWLadder::DesignedRows() { return kDesigned; }

WWLadder::Ring WWLadder::C(float x, float y, float radius, float speed, bool cw, std::vector<float> blanks,
                           std::vector<float> blankSizes) {
  if (blanks.empty()) blankSizes.clear();
  return {x, y, radius, speed, cw, std::move(blanks), std::move(blankSizes)};
}

WWLadder::Feed WWLadder::Q(int ring, int side, int count, int lay, float size, std::string_view slots) {
  return {ring, side, lay, count, size, std::string(slots)};
}

Level WWLadder::Row(const Spec& s) {
  Level l = LevelOf<Level>(s);
  for (int k = 0; k < int(std::size(s.rings)) && s.rings[k].radius > 0; ++k) {
    const auto& ring = s.rings[k];
    l.Rings.push_back(C(ring.x, ring.y, ring.radius, ring.speed, ring.cw, s.blanks[k], s.blankSizes[k]));
    if (s.n >= kSizedFrom) l.Rings[k].BlankSizes.resize(l.Rings[k].Blanks.size(), 1);
  }
  for (const auto& feed : s.feeds)
    if (feed.count > 0) l.Feeds.push_back(Q(feed.ring, feed.side, feed.count, feed.lay, feed.size, feed.slots));
  if (l.Pattern.empty()) l.Pattern = "each";
  l.Mechanics = Tags(l);
  return l;
}

std::string WWLadder::Tags(const Level& l) {
  const auto any_ring = [&](auto&& has) { return std::ranges::any_of(l.Rings, has); };
  const auto any_feed = [&](auto&& has) { return std::ranges::any_of(l.Feeds, has); };
  const Ring first = l.Rings.empty() ? Ring{} : l.Rings[0];
  const Feed head = l.Feeds.empty() ? Feed{} : l.Feeds[0];
  const auto fed_twice = [&](const Feed& feed) { return std::ranges::count(l.Feeds, feed.Ring, &Feed::Ring) > 1; };
  const int rings = l.RingCount();
  return TagsOf(
      {{rings == 1, "one_circle"},
       {rings == 3, "three"},
       {rings >= 4, "four"},
       {l.Choose, "choose"},
       {any_ring([&](const Ring& r) { return r.Clockwise != first.Clockwise; }), "counter"},
       {any_ring([&](const Ring& r) { return std::abs(r.Speed - first.Speed) > 0.5f; }), "own_speed"},
       {any_ring([&](const Ring& r) { return std::abs(r.Radius - first.Radius) > 0.01f; }), "circle_sizes"},
       {any_feed([&](const Feed& f) { return f.Ring >= 0 && f.Ring < rings && fed_twice(f); }), "more_feeds"},
       {rings == 2 && !l.Board.empty() && !l.Board.starts_with("stack"), "side"},
       {any_ring([](const Ring& r) { return !r.Blanks.empty(); }), "ring_dots"},
       {any_feed([&](const Feed& f) { return std::max(0, f.Count) != std::max(0, head.Count); }), "uneven"},
       {any_feed([&](const Feed& f) { return std::abs(double(SizeOf(f)) - SizeOf(head)) > 0.0001; }), "mixed"},
       {l.Size >= 1.2499f, "big"},
       {l.Size <= 0.8501f, "small"},
       {l.SpeedVary > 0 && l.Surge, "surge"},
       {l.SpeedVary > 0 && !l.Surge, "speed"},
       {l.AlterEvery > 0, "alternate"},
       {l.StopEvery > 0, "stop"},
       {l.TimeLimit > 0, "clock"},
       {l.ShotTime > 0.1001f, "slow_shot"},
       {l.ShotTimeAlt > 0, "pace"},
       {l.TapReverses, "dir_tap"},
       {l.TapSlowRatio > 0, "slow_tap"},
       {l.PulseEvery > 0, "pulse"},
       {l.Volleys().Gapped(), "gaps"}});
}

int Level::CountOf(int feed) const { return feed < 0 || feed >= FeedCount() ? 0 : std::max(0, Feeds[feed].Count); }

VolleyQueues Level::Volleys() const {
  VolleyQueues volleys{{}, Choose};
  for (int feed = 0; feed < FeedCount(); ++feed) volleys.queues.push_back({CountOf(feed), Feeds[feed].Slots});
  return volleys;
}

}  // namespace QV::Policy
