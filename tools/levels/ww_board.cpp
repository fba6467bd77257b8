/*
 * Plays a level by simulation to judge whether it can be won, and writes one as a row of its
 * table. PassableWW translates rings and queues into what RingAttempt wants and leaves the judging
 * to Passable; LineOf leaves out values that are as usual.
 */
#include "game/mechanics/ww/rules/ww_board.h"

#include "game/mechanics/kk/rules/kk_queues.h"
#include "tools/levels/attempt.h"
#include "tools/levels/row_line.h"
#include "tools/levels/ww.h"

namespace levels {

using QV::Policy::KKQueues, QV::Policy::RingBoard, QV::Policy::WWBoard, QV::Policy::WWDifficulty, QV::Policy::WWLadder;

bool PassableWW(const WWLadder::Level& l, double forgives) {
  RingAttempt::Level level{.flight = l.ShotTime, .flight_alt = l.ShotTimeAlt};
  for (int k = 0; k < l.RingCount(); ++k) {
    const auto& from = l.Rings[k];
    auto& ring = level.rings.emplace_back();
    // Turning clockwise is a negative speed here.
    ring = {CourseOf(l, from.Clockwise ? -from.Speed : from.Speed), from.Radius, {}};
    for (int i = 0; i < int(from.Blanks.size()); ++i)
      ring.bodies.push_back({from.Blanks[i], WWDifficulty::BlankRadiusMax(l, k, i)});
  }
  for (int feed = 0; feed < l.FeedCount(); ++feed) level.counts.push_back(l.CountOf(feed));
  // With `Choose` each ring offers its own volley; otherwise the queues give one in common. Empty
  // ones are dropped, so an empty list means there is nothing to fire.
  level.next = [&, queues = l.Volleys()](RingAttempt::Fired fired) {
    std::vector<std::vector<int>> next;
    if (!l.Choose) next.push_back(queues.NextVolley(fired));
    for (int ring = 0; l.Choose && ring < l.RingCount(); ++ring) next.push_back(WWBoard::RingVolley(l, ring, fired));
    std::erase_if(next, [](const auto& volley) { return volley.empty(); });
    return next;
  };
  level.shot = [&, gap = WWBoard::GapFor(l)](int feed, int) {
    const auto& to = l.Feeds[feed];
    const double radius = WWDifficulty::FeedRadius(l, feed);
    return RingBoard::Shot{to.Ring, KKQueues::EntryDegrees(to.Side), l.Rings[to.Ring].Radius + gap, radius, radius};
  };
  return Passable([&] { return std::make_unique<RingAttempt>(level); }, forgives, l.TimeLimit);
}

std::string LineOf(const WWLadder::Level& l) {
  RowLine<WWLadder> line(l);
  std::vector<std::string> rings, feeds;
  std::vector<std::vector<float>> blanks, sizes;
  for (const auto& r : l.Rings) {
    rings.push_back(Braced({{r.X, 0.f}, {r.Y, 0.f}, {r.Radius, 0.f}, {r.Speed, 0.f}, {r.Clockwise, false}}));
    blanks.push_back(r.Blanks);
    // Sizes that are all 1 become an empty list, and if that holds for each ring the column is
    // left out.
    sizes.push_back(std::ranges::count(r.BlankSizes, 1.0f) == std::ssize(r.BlankSizes) ? std::vector<float>{}
                                                                                       : r.BlankSizes);
  }
  for (const auto& f : l.Feeds)
    feeds.push_back(Braced({{f.Ring, 0}, {f.Side, 0}, {f.Count, 0}, {f.Lay, -1}, {f.Size, 0.f}, {f.Slots, {}}}));
  // Put_Text skips the comparison with the usual value, so rings and feeds are written even when
  // empty.
  line.Put_Text("rings", line.usual.rings, Joined(rings));
  if (!Empty(blanks)) line.Put_Text("blanks", line.usual.blanks, Written(blanks));
  if (!Empty(sizes)) line.Put_Text("blankSizes", line.usual.blankSizes, Written(sizes));
  line.Put_Text("feeds", line.usual.feeds, Joined(feeds));
  return line.Text();
}

}  // namespace levels
