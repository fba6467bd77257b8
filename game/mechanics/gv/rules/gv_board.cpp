/*
 * Turns a level description into fixed geometry and answers where beads, shots and shooters are at
 * a given time. Construction builds the loop first, since the spacing, the beads and the shooters'
 * targets are measured on it. Bead positions are kept for clock 0, and the distance travelled is
 * added when a place is asked for. The board's extents then serve both to centre it and to size
 * the camera.
 */
#include "game/mechanics/gv/rules/gv_board.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "game/rules/dot_size.h"

namespace QV::Policy {
namespace {

constexpr double kTouchReach = 1.1, kSteep = -0.6;
constexpr double kLabelRoom = 2.3;  // dot radii
constexpr float kHub = 0.675f, kMargin = 0.06f;
constexpr float kTopWithoutRoom = 0.5f, kUsualTop = 0.19f;

// Half the screen or more above the board leaves it none: as if there were no card.
double Free(float share) { return 1 - 2 * static_cast<double>(share < kTopWithoutRoom ? share : kUsualTop); }

}  // namespace

GVBoard::GVBoard(const GVLadder::Level& l)
    : Level(l),
      Path(l.Loop),
      Motion(l),
      DotScale(l.Size > 0 ? 0.1f * l.Size : 0.1f),
      DotRadius(DotScale * kDotRadius),
      Reach(2 * DotRadius) {
  // A pitch of 0 or less takes the safe spacing plus a little, which needs Path and Reach to be
  // set already.
  Pitch = l.Pitch > 0 ? static_cast<double>(l.Pitch) : Safe() + 0.01;
  const double start = Path.Length * l.Start;
  // An empty slot still takes up its pitch: with "o.o" and a pitch of 1 the beads lie at start and
  // start + 2.
  for (std::size_t i = 0; i < l.Beads.size(); ++i)
    if (l.Beads[i] == 'o') Beads.push_back(Path.Wrap(start + Pitch * double(i)));
  for (const auto& shooter : l.Shooters) Place(shooter);
}

void GVBoard::Place(const GVLadder::Shooter& shooter) {
  double x = shooter.X, y = shooter.Y, s = 0, lane = 0, px = 0, py = 0;
  if (shooter.At < 0) {
    Path.Closest(x, y, s, lane);
    Path.At(s, px, py);
  } else {
    double tx, ty, nx, ny, c, d;
    s = Path.Wrap(Path.Length * shooter.At);
    Path.At(s, px, py);
    Path.Frame(s, tx, ty, nx, ny);
    GVGeometry::Unit(shooter.Tilt, c, d);
    // The outward normal, turned by the tilt and scaled by Out. A negative Out lands inside the
    // loop, so the lane takes its absolute value.
    x = px + shooter.Out * (nx * c - ny * d);
    y = py + shooter.Out * (nx * d + ny * c);
    lane = std::fabs(shooter.Out);
  }
  // These lists share one index, which must stay that of Level.Shooters, because Bounds reads
  // both.
  ShooterX.push_back(x);
  ShooterY.push_back(y);
  TargetX.push_back(px);
  TargetY.push_back(py);
  TargetS.push_back(s);
  Lane.push_back(lane);
  Lean.push_back(shooter.At < 0 ? 0 : shooter.Tilt);
  // A lane of 3 at factor 2 and 12 units a second takes 3 / 24 = 0.125 seconds.
  Flight.push_back(lane / (SpeedOf(shooter) * ShotSpeed(Level)));
}

double GVBoard::ShotSpeed(const GVLadder::Level& l) { return l.ShotSpeed > 0 ? l.ShotSpeed : 12; }
double GVBoard::SpeedOf(const GVLadder::Shooter& shooter) { return shooter.Speed > 0 ? shooter.Speed : 1; }

std::string GVBoard::SpeedLabel(const GVLadder::Shooter& shooter) {
  const double v = SpeedOf(shooter);
  if (std::fabs(v - 1) < 0.001) return "";
  return "x" + AtMost(v, v < 1 ? 2 : 1);
}

// The loop measures from sample to sample; dots ride between them too.
double GVBoard::Touching() const { return Path.SafeSpacing(Reach - GVPath::Air) + Path.Length / GVPath::Samples; }

bool GVBoard::SpeedLabelAbove(int j) const {
  const auto i = static_cast<std::size_t>(j);
  const double ex = TargetX[i] - ShooterX[i], ey = TargetY[i] - ShooterY[i];
  // A lane of (0, -3) gives -3 < -1.8, so its label goes above; (3, -1) gives -1 against about
  // -1.9 and keeps it below.
  return ey < kSteep * std::sqrt(ex * ex + ey * ey);
}

void GVBoard::Riding(double s0, double t, double& x, double& y) const { Path.At(s0 + Motion.Distance(t), x, y); }

void GVBoard::InFlight(int j, double f, double& x, double& y) const {
  const auto i = static_cast<std::size_t>(j);
  f = std::clamp(f, 0.0, 1.0);
  x = ShooterX[i] + f * (TargetX[i] - ShooterX[i]);
  y = ShooterY[i] + f * (TargetY[i] - ShooterY[i]);
}

double GVBoard::JoinsAt(int j, double t) const {
  // Undoes Riding: with a length of 20, a target at 3 and 5 travelled, -2 wraps to 18, and 18 + 5
  // comes round to 3.
  return Path.Wrap(TargetS[static_cast<std::size_t>(j)] - Motion.Distance(t));
}

int GVBoard::Nearest(double x, double y, const std::vector<bool>& fired) const {
  int best = -1;
  double nearest = kTouchReach;
  for (std::size_t j = 0; j < ShooterX.size(); ++j) {
    // A list shorter than the shooters counts the rest as not fired.
    if (j < fired.size() && fired[j]) continue;
    const double away = std::hypot(x - ShooterX[j], y - ShooterY[j]);
    if (away <= nearest) nearest = away, best = static_cast<int>(j);
  }
  return best;
}

void GVBoard::Bounds(double& x_min, double& x_max, double& y_min, double& y_max) const {
  Path.Bounds(x_min, x_max, y_min, y_max);
  const auto take = [&](double x, double y, double radius) {
    x_min = std::min(x_min, x - radius), x_max = std::max(x_max, x + radius);
    y_min = std::min(y_min, y - radius), y_max = std::max(y_max, y + radius);
  };
  x_min -= DotRadius, x_max += DotRadius, y_min -= DotRadius, y_max += DotRadius;
  for (std::size_t j = 0; j < ShooterX.size(); ++j) {
    take(ShooterX[j], ShooterY[j], DotRadius);
    if (SpeedLabel(Level.Shooters[j]).empty()) continue;
    const double room = kLabelRoom * DotRadius;
    take(ShooterX[j], ShooterY[j] + (SpeedLabelAbove(static_cast<int>(j)) ? room : -room), 0);
  }
  take(0, 0, kHub);
}

void GVBoard::Placement(float top, float bottom, double& dx, double& dy) const {
  double x_min, x_max, y_min, y_max;
  Bounds(x_min, x_max, y_min, y_max);
  const double a = Free(top), b = Free(bottom);
  dx = -(x_min + x_max) / 2;
  // The shift at which the top and bottom edges, margin included, ask for the same camera half
  // height.
  dy = ((a - b) * kMargin - y_min * a - y_max * b) / (a + b);
}

float GVBoard::FitSize(float base_size, float aspect, float top, float bottom) const {
  if (!(aspect > 0)) return base_size;
  double x_min, x_max, y_min, y_max, dx, dy;
  Bounds(x_min, x_max, y_min, y_max);
  Placement(top, bottom, dx, dy);
  const double margin = kMargin;
  const double wide = (std::max(std::fabs(x_min + dx), std::fabs(x_max + dx)) + margin) / aspect;
  // The largest need decides; base_size is the lower limit.
  return std::max({base_size, static_cast<float>(wide), static_cast<float>((y_max + dy + margin) / Free(top)),
                   static_cast<float>((margin - (y_min + dy)) / Free(bottom))});
}

}  // namespace QV::Policy
