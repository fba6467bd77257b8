// A row of the snake's table as it is judged and written.
#include "game/mechanics/gv/rules/gv_board.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "tools/levels/features.h"
#include "tools/levels/gv.h"

namespace levels {
namespace {

using namespace QV::Policy;

constexpr double kHub = 0.94;    // nothing comes nearer to the board's middle
constexpr double kApart = 0.63;  // waiting dots
constexpr double kBeadAir = 0.08, kLaneAir = 0.12;
constexpr double kLongest = 60, kStep = 0.04, kFirstTap = 1;  // seconds

class Play {
 public:
  Play(const GVBoard& board, double forgives) : b(board), forgives(forgives), touch(b.Touching()), riding(b.Beads) {}

  bool Passes() {
    std::vector<bool> fired(b.ShooterX.size(), false);
    auto left = fired.size();
    for (double t = kFirstTap; t < kLongest && left > 0; t += kStep)
      for (std::size_t j = 0; j < fired.size(); ++j) {
        if (fired[j] || !Clear(j, t) || !Clear(j, t - forgives) || !Clear(j, t + forgives)) continue;
        riding.push_back(b.JoinsAt(static_cast<int>(j), t + b.Flight[j]));
        fired[j] = true;
        --left;
        t += b.Flight[j] + 2 * kStep;
      }
    return left == 0;
  }

 private:
  bool Clear(std::size_t j, double t) const {
    const double lands = t + b.Flight[j], s0 = b.JoinsAt(static_cast<int>(j), lands);
    for (const double other : riding) {
      const double apart = std::abs(std::remainder(other - s0, b.Path.Length));
      if (apart <= touch) return false;
    }
    for (double f = 0.5; f < 1; f += 0.1) {
      double x, y, ox, oy;
      b.InFlight(static_cast<int>(j), f, x, y);
      for (const double other : riding) {
        b.Riding(other, t + f * b.Flight[j], ox, oy);
        if (std::hypot(x - ox, y - oy) <= b.Reach) return false;
      }
    }
    return true;
  }

  const GVBoard& b;
  double forgives, touch;
  std::vector<double> riding;
};

}  // namespace

double LaneGV::From(double px, double py) const {
  const double dx = to_x - x, dy = to_y - y, square = dx * dx + dy * dy;
  const double u = square > 0 ? std::clamp(((px - x) * dx + (py - y) * dy) / square, 0.0, 1.0) : 0;
  return std::hypot(px - x - u * dx, py - y - u * dy);
}

bool LaneGV::Fits(double reach) const {
  return From(0, 0) >= kHub && std::hypot(to_x - x, to_y - y) >= reach + kBeadAir;
}

bool LaneGV::Disturbs(const LaneGV& other, double reach) const {
  return std::hypot(x - other.x, y - other.y) < kApart || From(other.x, other.y) < reach + kLaneAir ||
         other.From(x, y) < reach + kLaneAir;
}

bool OffHubGV(const GVPath& path) {
  double s, away;
  path.Closest(0, 0, s, away);
  return away >= kHub;
}

bool ClearGV(const GVLadder::Level& level) {
  const GVBoard b(level);
  if (!OffHubGV(b.Path) || b.Pitch * (double(level.Beads.size()) - 1) + b.Safe() > b.Path.Length) return false;
  std::vector<LaneGV> lanes;
  for (std::size_t j = 0; j < b.ShooterX.size(); ++j) {
    const LaneGV lane{b.ShooterX[j], b.ShooterY[j], b.TargetX[j], b.TargetY[j]};
    if (!lane.Fits(b.Reach) ||
        std::ranges::any_of(lanes, [&](const LaneGV& other) { return lane.Disturbs(other, b.Reach); }))
      return false;
    lanes.push_back(lane);
  }
  return true;
}

bool PassableGV(const GVLadder::Level& level, double forgives) { return Play(GVBoard(level), forgives).Passes(); }

std::string LineOf(const GVLadder::Level& l) {
  std::string row = "{.n = " + Text(l.Number);
  const auto put = [&](const char* name, const std::string& value) {
    row += std::string(", .") + name + " = " + value;
  };
  const auto number = [&](const char* name, float value) {
    if (value != 0) put(name, Text(value));
  };
  const auto quoted = [](std::string_view value) { return '"' + std::string(value) + '"'; };
  const auto parts = Split(l.Note, ',');
  const bool first_rows = l.Number < 10;
  if (!first_rows) {
    put("shape", quoted(parts[0].substr(parts[0].find(": ") + 2)));
    std::vector<std::string> uses;
    for (std::size_t i = 2; i < parts.size(); ++i) uses.emplace_back(Trim(parts[i]));
    if (!uses.empty()) put("uses", quoted(Join(uses, " ")));
  }
  const auto& loop = l.Loop;
  if (!loop.Spine.empty()) {
    put("loop", "{.spine = " + ListOf(loop.Spine) + ", .half = " + Text(loop.Half) + "}");
  } else if (!loop.Points.empty()) {
    put("loop", "{.points = " + ListOf(loop.Points) + "}");
  } else {
    std::string round = "{.width = " + Text(loop.Width) + ", .height = " + Text(loop.Height);
    if (loop.Square > 0) round += ", .square = " + Text(loop.Square);
    if (loop.Lobes > 0) round += ", .lobes = " + Text(loop.Lobes) + ", .wobble = " + Text(loop.Wobble);
    if (loop.Phase > 0) round += ", .phase = " + Text(loop.Phase);
    put("loop", round + "}");
  }
  number("tilt", loop.Tilt);
  put("beads", quoted(l.Beads));
  number("start", l.Start);
  number("speed", l.Speed);
  number("vary", l.SpeedVary);
  number("every", l.SpeedEvery);
  if (l.Surge) put("surge", "true");
  number("reverse", l.ReverseEvery);
  number("stop", l.StopEvery);
  number("size", l.Size);
  std::vector<std::string> shooters;
  for (const auto& s : l.Shooters)
    shooters.push_back("{" + Text(s.X) + ", " + Text(s.Y) + (s.Speed > 0 ? ", " + Text(s.Speed) : "") + "}");
  put("shooters", "{" + Join(shooters, ", ") + "}");
  if (first_rows) put("note", quoted(l.Note));
  return row + "},\n";
}

}  // namespace levels
