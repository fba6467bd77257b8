#include "game/mechanics/ek/rules/ek_board.h"

#include <array>
#include <cmath>

#include "base/numbers.h"
#include "game/mechanics/ek/rules/ek_orbits.h"
#include "game/mechanics/ek/rules/ek_outlook.h"
#include "tools/levels/ek.h"
#include "tools/levels/features.h"

namespace levels {
namespace {

using QV::Policy::EKBoard, QV::Policy::EKDifficulty, QV::Policy::EKLadder, QV::Policy::EKOrbits, QV::Policy::EKOutlook;
using Level = EKLadder::Level;
using Body = EKOutlook::Body;

constexpr double kAir = 0.0799;
constexpr double kLook = 1 / 40.0, kBetweenTaps = 0.3, kPatience = 7;  // seconds

std::vector<Body> RingDots(const Level& l) {
  std::vector<Body> dots;
  for (int k = 0; k < int(l.Orbits.size()); ++k)
    for (int i = 0; i < int(l.Orbits[k].Blanks.size()); ++i)
      dots.push_back({k, l.Orbits[k].Blanks[i], EKDifficulty::BlankRadiusMax(l, k, i)});
  return dots;
}

EKBoard::Point At(const Level& l, const Body& body, double theta) {
  const double deg = body.a + l.SpinOf(body.orbit) * theta;
  return EKBoard::Polar(EKOrbits::RadiusAt(l, body.orbit, deg, theta), deg);
}

double Apart(EKBoard::Point a, EKBoard::Point b) { return std::hypot(a.x - b.x, a.y - b.y); }

bool RingDotsNeverMeet(const Level& l) {
  const auto dots = RingDots(l);
  for (double theta = 0; theta < (l.Precess == 0 ? 360 : 720); theta += 2)
    for (std::size_t i = 0; i < dots.size(); ++i)
      for (std::size_t j = 0; j < i; ++j)
        if (Apart(At(l, dots[i], theta), At(l, dots[j], theta)) < dots[i].radius + dots[j].radius + kAir / 2) return false;
  return true;
}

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
      queued.push_back({feed, EKBoard::SlotPosition(l, feed, queues.SlotsBack(feed, dot, {})),
                        EKDifficulty::FeedRadius(l, feed)});
  const double reach = EKOrbits::OuterMax(l) + EKDifficulty::Largest(l);
  for (std::size_t i = 0; i < queued.size(); ++i) {
    if (Apart(queued[i].at, {}) < reach + queued[i].radius + kAir) return false;
    for (std::size_t j = 0; j < i; ++j) {
      const double air = queued[i].feed == queued[j].feed ? 0 : kAir;
      if (Apart(queued[i].at, queued[j].at) <= queued[i].radius + queued[j].radius + air) return false;
    }
  }
  return RingDotsNeverMeet(l);
}

// Looks ahead before every tap and takes the first moment that forgives enough, or the narrowest, or the widest.
bool PassableEK(const Level& l, double forgives) {
  const auto turning = EKDifficulty::Turning(l);
  const auto queues = l.Volleys();
  enum Taste { Soon, Snug, Wide };
  const auto passes = [&](Taste taste) {
    std::vector<int> fired(l.Feeds.size());
    auto riding = RingDots(l);
    double now = 1;
    for (int left = l.Dots(), tap = 0; left > 0; ++tap) {
      std::vector<int> feeds = l.Choose ? std::vector<int>{} : queues.NextVolley(fired);
      for (int i = 0; l.Choose && feeds.empty(); ++i)
        if (const int feed = (tap + i) % int(fired.size()); fired[feed] < l.CountOf(feed)) feeds = {feed};
      EKOutlook outlook(l, now, turning.At(now), riding, {feeds}, {true, true, true, true});
      outlook.left = left;
      double best = 1e9, when = -1;
      for (double t = 0, since = -1; t < kPatience; t += kLook) {
        const bool harm = outlook.At(t, 0).harm;
        if (!harm && since < 0) since = t;
        if (!harm || since < 0) continue;
        const double wide = t - since, worth = taste == Soon ? since : taste == Snug ? wide : -wide;
        if (wide >= 2 * forgives && worth < best) best = worth, when = since + forgives;
        since = -1;
      }
      if (when < 0 && !outlook.At(0, 0).harm && !outlook.At(kPatience / 2, 0).harm) when = forgives;  // nothing in sight
      if (when < 0) return false;
      for (const int feed : feeds) riding.push_back(outlook.Landing(feed, when)), ++fired[feed], --left;
      now += when + kBetweenTaps;
    }
    return l.TimeLimit <= 0 || now < l.TimeLimit;
  };
  return passes(Soon) || passes(Snug) || passes(Wide);
}

std::string LineOf(const Level& l) {
  using QV::Policy::Join, QV::Policy::Text;
  const EKLadder::Spec usual;
  std::string row = "{.n = " + Text(l.Number);
  const auto put = [&](const char* name, const std::string& value) {
    row += std::string(", .") + name + " = " + value;
  };
  const auto number = [&](const char* name, auto value, decltype(value) same) {
    if (value != same) put(name, Text(value));
  };
  const auto flag = [&](const char* name, bool on) {
    if (on) put(name, "true");
  };
  const auto text = [&](const char* name, std::string_view value) {
    if (!value.empty()) put(name, '"' + std::string(value) + '"');
  };
  const auto list = [](std::vector<std::string> parts) {
    while (parts.size() > 1 && parts.back() == "0") parts.pop_back();
    return "{" + Join(parts, ", ") + "}";
  };
  std::vector<std::string> orbits, blanks, sizes, feeds;
  bool dots = false, sized = false;
  for (const auto& o : l.Orbits) {
    orbits.push_back(list({Text(o.Radius), Text(o.Flat), Text(o.Tilt), Text(o.Spin)}));
    blanks.push_back(ListOf(o.Blanks));
    sizes.push_back(ListOf(o.BlankSizes));
    dots = dots || !o.Blanks.empty();
    sized = sized || !o.BlankSizes.empty();
  }
  for (const auto& f : l.Feeds) {
    std::vector<std::string> parts = {Text(f.Angle), Text(f.Count), Text(f.Lay), Text(f.Size)};
    if (!f.Slots.empty()) parts.push_back('"' + f.Slots + '"');
    feeds.push_back(list(parts));
  }
  text("arch", l.Archetype);
  text("board", l.Board);
  put("orbits", "{" + Join(orbits, ", ") + "}");
  if (dots) put("blanks", "{" + Join(blanks, ", ") + "}");
  if (sized) put("blankSizes", "{" + Join(sizes, ", ") + "}");
  put("feeds", "{" + Join(feeds, ", ") + "}");
  put("speed", Text(l.Speed));
  flag("cw", l.Clockwise);
  number("precess", l.Precess, usual.precess);
  flag("choose", l.Choose);
  number("vary", l.SpeedVary, usual.vary);
  number("every", l.SpeedEvery, usual.every);
  flag("surge", l.Surge);
  number("alter", l.AlterEvery, usual.alter);
  number("stop", l.StopEvery, usual.stop);
  number("clock", l.TimeLimit, usual.clock);
  number("size", l.Size, usual.size);
  number("pulse", l.PulseEvery, usual.pulse);
  text("card", l.Card);
  text("teaches", l.Teaches);
  text("pattern", l.Pattern);
  return row + "},\n";
}

}  // namespace levels
