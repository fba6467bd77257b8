#include "game/mechanics/ww/rules/ww_board.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "game/mechanics/kk/rules/kk_queues.h"
#include "tools/levels/features.h"
#include "tools/levels/room.h"
#include "tools/levels/ww.h"

namespace levels {
namespace {

using QV::Policy::KKQueues;
using QV::Policy::WWBoard;
using QV::Policy::WWDifficulty;
using QV::Policy::WWLadder;
using Level = WWLadder::Level;

constexpr double kStep = 0.01, kBetweenTaps = 0.3, kPatience = 9;  // seconds

// The rings of a level in motion, and a player who looks at them.
class Play {
 public:
  enum Taste { Snug, Wide, Soon };  // which of the good moments is taken

  explicit Play(const Level& l) : l_(l) {
    for (const auto& ring : l.Rings) {
      Turning t{0, ring.Clockwise ? -double(ring.Speed) : double(ring.Speed), {}};
      for (int i = 0; i < int(ring.Blanks.size()); ++i)
        t.dots.push_back({ring.Blanks[i], WWDifficulty::BlankRadiusMax(l, int(rings_.size()), i)});
      rings_.push_back(t);
    }
  }

  bool Passes(double forgives, Taste taste) {
    std::vector<int> fired(l_.FeedCount());
    for (int tap = 0;; ++tap) {
      auto feeds = l_.Choose ? std::vector<int>{} : queues_.NextVolley(fired);
      for (int i = 0; l_.Choose && feeds.empty() && i < l_.RingCount(); ++i)
        feeds = WWBoard::RingVolley(l_, (tap + i) % l_.RingCount(), fired);
      if (feeds.empty()) return l_.TimeLimit <= 0 || now_ < l_.TimeLimit;
      if (!Shoot(feeds, forgives, taste)) return false;
      for (int feed : feeds) ++fired[feed];
    }
  }

 private:
  struct Turning {
    double angle, speed;
    std::vector<Obstacle> dots;  // where they would be had the ring not turned
  };

  double Pace() const {
    if (l_.StopEvery > 0 && now_ >= 2 * l_.StopEvery && int(now_ / l_.StopEvery) % 2 == 0) return 0;
    double pace = l_.AlterEvery > 0 && int(now_ / l_.AlterEvery) % 2 ? -1 : 1;
    if (l_.SpeedVary > 0 && int(now_ / l_.SpeedEvery) % 2 == 0) pace *= l_.Surge ? l_.SpeedVary : 1 / l_.SpeedVary;
    return pace;
  }

  void Wait(double seconds) {
    for (double end = now_ + seconds; now_ < end; now_ += kStep)
      for (auto& ring : rings_) ring.angle += ring.speed * Pace() * kStep;
  }

  // How early or late a landing at this moment could be without touching a dot.
  double Room(const std::vector<int>& feeds) const {
    double least = 1e9;
    for (int feed : feeds) {
      const auto& to = l_.Feeds[feed];
      const Turning& ring = rings_[to.Ring];
      for (const auto& dot : ring.dots) {
        const double away = std::abs(KKQueues::Wrap(dot.angle + ring.angle - KKQueues::EntryDegrees(to.Side)));
        const double touch = TouchDegrees(dot.radius, WWDifficulty::FeedRadius(l_, feed), l_.Rings[to.Ring].Radius);
        least = std::min(least, (away - touch) / std::abs(ring.speed));
      }
    }
    return least;
  }

  bool Shoot(const std::vector<int>& feeds, double forgives, Taste taste) {
    for (auto& ring : rings_) {  // what the tap itself changes is known before
      if (l_.TapReverses) ring.speed = -ring.speed;
      if (l_.TapSlowRatio > 0) ring.speed = slowed_ ? ring.speed * l_.TapSlowRatio : ring.speed / l_.TapSlowRatio;
    }
    slowed_ = !slowed_;
    Wait(kBetweenTaps);
    const Play start = *this;
    double best = -1, when = -1;
    for (double waited = 0; waited < kPatience; waited += kStep) {
      const double room = Room(feeds);
      const double worth = taste == Snug ? 1 / (room + 0.01) : room;
      if (room >= forgives && worth > best) {
        best = worth;
        when = waited;
        if (taste == Soon) break;
      }
      Wait(kStep);
    }
    Return_To(start);
    if (when < 0) return false;
    Wait(when);
    for (int feed : feeds) {
      Turning& ring = rings_[l_.Feeds[feed].Ring];
      ring.dots.push_back(
          {KKQueues::EntryDegrees(l_.Feeds[feed].Side) - ring.angle, WWDifficulty::FeedRadius(l_, feed)});
    }
    return true;
  }

  void Return_To(const Play& start) {
    now_ = start.now_;
    rings_ = start.rings_;
  }

  const Level& l_;
  QV::Policy::VolleyQueues queues_ = l_.Volleys();
  std::vector<Turning> rings_;
  double now_ = 0;
  bool slowed_ = false;
};

}  // namespace

bool PassableWW(const Level& l, double forgives) {
  return std::ranges::any_of(std::array{Play::Snug, Play::Soon, Play::Wide},
                             [&](auto taste) { return Play(l).Passes(forgives, taste); });
}

std::string LineOf(const Level& l) {
  using QV::Policy::Text;
  const WWLadder::Spec usual;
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
  const auto quoted = [](std::string_view value) { return '"' + std::string(value) + '"'; };
  const auto text = [&](const char* name, std::string_view value) {
    if (!value.empty()) put(name, quoted(value));
  };
  text("arch", l.Archetype);
  text("board", l.Board);
  std::vector<std::string> rings, blanks, sizes, feeds;
  for (const auto& r : l.Rings) {
    rings.push_back("{" + Text(r.X) + ", " + Text(r.Y) + ", " + Text(r.Radius) + ", " + Text(r.Speed) +
                    (r.Clockwise ? ", true}" : "}"));
    blanks.push_back(ListOf(r.Blanks));
    const bool sized = std::ranges::count(r.BlankSizes, 1.0f) != int(r.BlankSizes.size());
    sizes.push_back(sized ? ListOf(r.BlankSizes) : "{}");
  }
  for (const auto& f : l.Feeds) {
    std::vector<std::string> parts = {Text(f.Ring), Text(f.Side), Text(f.Count)};
    if (f.Lay != -1 || f.Size > 0 || !f.Slots.empty()) parts.push_back(Text(f.Lay));
    if (f.Size > 0 || !f.Slots.empty()) parts.push_back(Text(f.Size));
    if (!f.Slots.empty()) parts.push_back(quoted(f.Slots));
    feeds.push_back("{" + QV::Policy::Join(parts, ", ") + "}");
  }
  const auto lists = [&](const char* name, const std::vector<std::string>& parts) {
    if (std::ranges::any_of(parts, [](const auto& part) { return part != "{}"; }))
      put(name, "{" + QV::Policy::Join(parts, ", ") + "}");
  };
  lists("rings", rings);
  lists("blanks", blanks);
  lists("blankSizes", sizes);
  lists("feeds", feeds);
  flag("choose", l.Choose);
  number("vary", l.SpeedVary, usual.vary);
  number("every", l.SpeedEvery, usual.every);
  flag("surge", l.Surge);
  number("alter", l.AlterEvery, usual.alter);
  number("stop", l.StopEvery, usual.stop);
  number("clock", l.TimeLimit, usual.clock);
  number("shot", l.ShotTime, usual.shot);
  number("shotAlt", l.ShotTimeAlt, usual.shotAlt);
  flag("dirTap", l.TapReverses);
  number("slowTap", l.TapSlowRatio, usual.slowTap);
  number("size", l.Size, usual.size);
  number("pulse", l.PulseEvery, usual.pulse);
  text("card", l.Card);
  text("teaches", l.Teaches);
  text("pattern", l.Pattern);
  return row + "},\n";
}

}  // namespace levels
