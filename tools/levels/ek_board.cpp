/*
 * Judges a level in two ways and writes it out as text. StandsClear is pure geometry: first the
 * queued dots before any tap, then the ring dots through the whole turn. PassableEK hands Passable
 * a maker of OrbitAttempts; an attempt answers Look with the outlook at its clock, and Fire turns
 * a tap into riding dots and moves that clock on. LineOf only formats a level and checks nothing.
 */
#include "game/mechanics/ek/rules/ek_board.h"

#include <cmath>
#include <numeric>

#include "game/mechanics/ek/rules/ek_orbits.h"
#include "game/mechanics/ek/rules/ek_outlook.h"
#include "tools/levels/attempt.h"
#include "tools/levels/ek.h"
#include "tools/levels/row_line.h"

namespace levels {
namespace {

using QV::Policy::EKBoard, QV::Policy::EKDifficulty, QV::Policy::EKLadder, QV::Policy::EKOrbits, QV::Policy::EKOutlook;
using Level = EKLadder::Level;
using Body = EKOutlook::Body;

constexpr double kAir = 0.0799;
constexpr double kFirstTap = 1;  // second

std::vector<Body> RingDots(const Level& l) {
  std::vector<Body> dots;
  for (int k = 0; k < int(l.Orbits.size()); ++k)
    for (int i = 0; i < int(l.Orbits[k].Blanks.size()); ++i)
      dots.push_back({k, l.Orbits[k].Blanks[i], EKDifficulty::BlankRadiusMax(l, k, i)});
  return dots;
}

// The angle first moves with the orbit's own spin, and the radius is then read at the moved angle,
// so both must use the same theta.
EKBoard::Point At(const Level& l, const Body& body, double theta) {
  const double deg = body.a + l.SpinOf(body.orbit) * theta;
  return EKBoard::Polar(EKOrbits::RadiusAt(l, body.orbit, deg, theta), deg);
}

double Apart(EKBoard::Point a, EKBoard::Point b) { return std::hypot(a.x - b.x, a.y - b.y); }

// Compares every pair at steps of two degrees and asks for half of kAir between the edges. A level
// that precesses is followed through 720 degrees, others through 360.
bool RingDotsNeverMeet(const Level& l) {
  const auto dots = RingDots(l);
  for (double theta = 0; theta < (l.Precess == 0 ? 360 : 720); theta += 2)
    for (std::size_t i = 0; i < dots.size(); ++i)
      for (std::size_t j = 0; j < i; ++j)
        if (Apart(At(l, dots[i], theta), At(l, dots[j], theta)) < dots[i].radius + dots[j].radius + kAir / 2)
          return false;
  return true;
}

// One play-through of a level, which it holds by reference, so the level must outlive it. Only
// riding, fired and clock change; Next and Now work everything else out from them at each call.
class OrbitAttempt final : public Attempt {
 public:
  explicit OrbitAttempt(const Level& level) : l(level), riding(RingDots(level)), fired(level.Feeds.size()) {}

  std::unique_ptr<QV::Policy::Outlook> Look() const override {
    return Next().empty() ? nullptr : std::make_unique<EKOutlook>(Now());
  }
  int Choices() const override { return int(Next().size()); }
  // The choice is a place in Next(), so it must lie below Choices(); once Look gives null there is
  // nothing left to fire.
  void Fire(double seconds, int choice) override {
    // Outlook and volley are taken before anything changes, so all dots of one volley land by the
    // same picture.
    const auto outlook = Now();
    const auto volley = Next()[choice];
    for (const int feed : volley) riding.push_back(outlook.Landing(feed, seconds)), ++fired[feed];
    clock += seconds + kBetweenTaps;
  }

 private:
  std::vector<std::vector<int>> Next() const {  // the queues that fire together, for each choice
    std::vector<std::vector<int>> next;
    if (!l.Choose) next.push_back(queues.NextVolley(fired));
    // A choice is not a queue number: with queue 0 spent and queues 1 and 2 still holding dots,
    // choice 0 fires queue 1.
    for (int feed = 0; l.Choose && feed < int(fired.size()); ++feed)
      if (fired[feed] < l.CountOf(feed)) next.push_back({feed});
    std::erase_if(next, [](const auto& volley) { return volley.empty(); });
    return next;
  }
  EKOutlook Now() const {
    EKOutlook outlook(l, clock, turning.At(clock), riding, Next(), {true, true, true, true});
    outlook.left = l.Dots() - std::accumulate(fired.begin(), fired.end(), 0);
    return outlook;
  }

  // Must stay the first member, since turning and queues are built from it in order of
  // declaration.
  const Level& l;
  QV::Policy::MotionSchedule turning = EKDifficulty::Turning(l);
  QV::Policy::VolleyQueues queues = l.Volleys();
  std::vector<Body> riding;
  std::vector<int> fired;
  double clock = kFirstTap;
};

}  // namespace

bool StandsClear(const Level& l) {
  struct Waiting {
    int feed;
    EKBoard::Point at;
    double radius;
  };
  std::vector<Waiting> queued;
  const auto queues = l.Volleys();
  for (int feed = 0; feed < int(l.Feeds.size()); ++feed)
    for (int dot = 0; dot < l.CountOf(feed); ++dot)
      queued.push_back(
          {feed, EKBoard::SlotPosition(l, feed, queues.SlotsBack(feed, dot, {})), EKDifficulty::FeedRadius(l, feed)});
  // The farthest orbit plus the largest dot, as a full circle: a queue outside it is clear at
  // whatever angle the orbits stand.
  const double reach = EKOrbits::OuterMax(l) + EKDifficulty::Largest(l);
  for (std::size_t i = 0; i < queued.size(); ++i) {
    if (Apart(queued[i].at, {}) < reach + queued[i].radius + kAir) return false;
    for (std::size_t j = 0; j < i; ++j) {
      // Dots of one queue may stand as close as they like without touching; those of different
      // queues need more than kAir between their edges.
      const double air = queued[i].feed == queued[j].feed ? 0 : kAir;
      if (Apart(queued[i].at, queued[j].at) <= queued[i].radius + queued[j].radius + air) return false;
    }
  }
  return RingDotsNeverMeet(l);
}

bool PassableEK(const Level& l, double forgives) {
  return Passable([&] { return std::make_unique<OrbitAttempt>(l); }, forgives, l.TimeLimit);
}

std::string LineOf(const Level& l) {
  RowLine<EKLadder> line(l);
  std::vector<std::string> orbits, feeds;
  std::vector<std::vector<float>> blanks, sizes;
  for (const auto& o : l.Orbits) {
    orbits.push_back(Braced({{o.Radius, 0}, {o.Flat, 0}, {o.Tilt, 0}, {o.Spin, 0}}));
    // Added even when empty, so that place k in blanks and sizes still belongs to orbit k.
    blanks.push_back(o.Blanks);
    sizes.push_back(o.BlankSizes);
  }
  for (const auto& f : l.Feeds)
    feeds.push_back(Braced({{f.Angle, 0}, {f.Count, 0}, {f.Lay, 0}, {f.Size, 0}, {f.Slots, {}}}));
  line.Put_Text("orbits", line.usual.orbits, Joined(orbits));
  if (!Empty(blanks)) line.Put_Text("blanks", line.usual.blanks, Written(blanks));
  if (!Empty(sizes)) line.Put_Text("blankSizes", line.usual.blankSizes, Written(sizes));
  line.Put_Text("feeds", line.usual.feeds, Joined(feeds));
  return line.Text();
}

}  // namespace levels
