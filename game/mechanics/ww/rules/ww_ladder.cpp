#include "game/mechanics/ww/rules/ww_ladder.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "game/rules/volley_queues.h"

namespace QV::Policy {
namespace {

using Level = WWLadder::Level;

float SizeOf(const WWLadder::Feed& feed) { return feed.Size > 0 ? feed.Size : 1; }

}  // namespace

WWLadder::Ring WWLadder::C(float x, float y, float radius, float speed, bool cw, std::vector<float> blanks,
                           std::vector<float> blankSizes) {
  if (blanks.empty()) blankSizes.clear();
  return {x, y, radius, speed, cw, std::move(blanks), std::move(blankSizes)};
}

WWLadder::Feed WWLadder::Q(int ring, int side, int count, int lay, float size, std::string_view slots) {
  return {ring, side, lay, count, size, std::string(slots)};
}

Level WWLadder::Row(const Spec& s) {
  Level l;
  l.Number = s.n;
  l.Archetype = s.arch;
  l.Board = s.board;
  l.Rings.assign(s.rings.begin(), s.rings.end());
  l.Feeds.assign(s.feeds.begin(), s.feeds.end());
  l.Choose = s.choose;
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
  l.Size = s.size;
  l.PulseEvery = s.pulse;
  l.Card = s.card;
  l.Teaches = s.teaches;
  l.Pattern = s.pattern;
  Complete(l);
  return l;
}

void WWLadder::Complete(Level& l) {
  l.CardIsMilestone = !l.Card.empty() && l.Teaches.empty() && l.Number != 1;
  if (l.Pattern.empty()) l.Pattern = "each";
  l.Mechanics = Tags(l);
}

std::string WWLadder::Tags(const Level& l) {
  const auto any_ring = [&](auto&& has) { return std::ranges::any_of(l.Rings, has); };
  const auto any_feed = [&](auto&& has) { return std::ranges::any_of(l.Feeds, has); };
  const Ring first = l.Rings.empty() ? Ring{} : l.Rings[0];
  const Feed head = l.Feeds.empty() ? Feed{} : l.Feeds[0];
  const auto fed_twice = [&](const Feed& feed) { return std::ranges::count(l.Feeds, feed.Ring, &Feed::Ring) > 1; };
  const int rings = l.RingCount();
  const std::pair<bool, const char*> tags[] = {
      {rings == 1, "one_circle"},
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
      {l.Gapped(), "gaps"}};
  std::vector<std::string> used;
  for (const auto& [on, tag] : tags)
    if (on) used.push_back(tag);
  return Join(used, " ");
}

int Level::CountOf(int feed) const { return feed < 0 || feed >= FeedCount() ? 0 : std::max(0, Feeds[feed].Count); }

int Level::SlotOf(int feed, int dot) const {
  return Choose || feed < 0 || feed >= FeedCount() ? dot : VolleyQueues::SlotIn(Feeds[feed].Slots, dot);
}

bool Level::Gapped() const {
  for (int feed = 0; feed < FeedCount(); ++feed)
    if (const int last = CountOf(feed) - 1; last >= 0 && SlotOf(feed, last) != last) return true;
  return false;
}

int Level::Dots() const {
  int dots = 0;
  for (int feed = 0; feed < FeedCount(); ++feed) dots += CountOf(feed);
  return dots;
}

int Level::DotsFor(int ring) const {
  int dots = 0;
  for (int feed = 0; feed < FeedCount(); ++feed)
    if (Feeds[feed].Ring == ring) dots += CountOf(feed);
  return dots;
}

}  // namespace QV::Policy
