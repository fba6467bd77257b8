// A row of the snake's table as it is judged and written.
#include "game/mechanics/gv/rules/gv_board.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "game/mechanics/gv/rules/gv_outlook.h"
#include "tools/levels/attempt.h"
#include "tools/levels/features.h"
#include "tools/levels/gv.h"

namespace levels {
namespace {

using namespace QV::Policy;

constexpr double kHub = 0.94;    // nothing comes nearer to the board's middle
constexpr double kApart = 0.63;  // waiting dots
// Spare room on top of the reach of two dots: the first for a waiting dot and its target on the
// loop, the second for a waiting dot and another's lane.
constexpr double kBeadAir = 0.08, kLaneAir = 0.12;
constexpr double kFirstTap = 1;  // second

// One playthrough of a board, as the search in Passable sees it: which dots are fired, which beads
// ride and what time it is. The board is held by reference and must outlive the attempt.
class SnakeAttempt final : public Attempt {
 public:
  explicit SnakeAttempt(const GVBoard& board) : b(board), riding(b.Beads), fired(b.ShooterX.size()) {}

  std::unique_ptr<Outlook> Look() const override {
    // No dot is left to fire, so there is nothing more to look out for.
    if (std::ranges::count(fired, false) == 0) return nullptr;
    return std::make_unique<GVOutlook>(b, clock, riding, fired, Foresight{true, true, true, true});
  }
  int Choices() const override { return int(fired.size()); }
  void Fire(double seconds, int shooter) override {
    // The bead joins when its flight is over, so this must be worked out before the clock moves.
    // With the clock at 1, a wait of 0.5 and a flight of 0.3, it joins at 1.8.
    riding.push_back(b.JoinsAt(shooter, clock + seconds + b.Flight[shooter]));
    fired[shooter] = true;
    clock += seconds + std::max(kBetweenTaps, double(b.Flight[shooter]));
  }

 private:
  const GVBoard& b;
  std::vector<double> riding;
  std::vector<bool> fired;
  double clock = kFirstTap;
};

}  // namespace

double LaneGV::From(double px, double py) const {
  const double dx = to_x - x, dy = to_y - y, square = dx * dx + dy * dy;
  // How far along the lane the nearest point lies, kept between its ends. For a lane from (0, 0)
  // to (2, 0) and the point (3, 1), 1.5 becomes 1 and the distance is 1.41. A lane without length
  // counts as a point.
  const double u = square > 0 ? std::clamp(((px - x) * dx + (py - y) * dy) / square, 0.0, 1.0) : 0;
  return std::hypot(px - x - u * dx, py - y - u * dy);
}

bool LaneGV::Fits(double reach) const {
  return From(0, 0) >= kHub && std::hypot(to_x - x, to_y - y) >= reach + kBeadAir;
}

bool LaneGV::Disturbs(const LaneGV& other, double reach) const {
  // Lanes may cross. What counts is that the two dots wait far enough apart and that neither waits
  // in the other's way. The test is the same both ways round, so ClearGV need only compare a lane
  // with earlier ones.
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
  // The train must leave room between its last slot and its first on the closed loop. The size is
  // made a double before 1 is taken off, so an empty train can't wrap round to a huge number.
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

bool PassableGV(const GVLadder::Level& level, double forgives) {
  const GVBoard board(level);
  // The search starts over many times, so it gets a maker of fresh attempts, all on this one
  // board.
  return Passable([&] { return std::make_unique<SnakeAttempt>(board); }, forgives, level.TimeLimit);
}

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
    // Takes the note apart again: "boss: coil, 12 shooters, slow, reverse" gives the shape "coil"
    // and the uses "slow reverse". The count of shooters is skipped. NoteOf in the designer must
    // keep to this form.
    put("shape", quoted(parts[0].substr(parts[0].find(": ") + 2)));
    std::vector<std::string> uses;
    for (std::size_t i = 2; i < parts.size(); ++i) uses.emplace_back(Trim(parts[i]));
    if (!uses.empty()) put("uses", quoted(Join(uses, " ")));
  }
  const auto& loop = l.Loop;
  // A loop is written in one form only: the spine goes before the points, and the round measures
  // are used when both are empty.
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
