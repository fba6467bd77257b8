/*
 * Predicts whether firing a shooter after some seconds would hit the train, for a player who
 * foresees just part of its motion. The constructor sums the expected speed into a table of
 * distances, which Travelled reads. Touches uses it to find the dots near the landing place and
 * compares them with the shot at several moments.
 */
#include "game/mechanics/gv/rules/gv_outlook.h"

#include <algorithm>
#include <cmath>

namespace QV::Policy {
namespace {

constexpr double kFurthest = 20;  // seconds
constexpr double kNear = 2;       // dots that far along the loop can't be met, in reaches
constexpr int kLooks = 5;         // at the end of a flight, while it comes near the train

}  // namespace

GVOutlook::GVOutlook(const GVBoard& board, double clock, std::vector<double> riding, std::vector<bool> fired,
                     const Foresight& known)
    : board(board),
      clock(clock),
      riding(std::move(riding)),
      fired(std::move(fired)),
      ahead{board.Motion.Distance(clock)} {
  // Off searches this list by halves, so it must be sorted. `this->` is needed because the
  // parameter of that name has been moved from.
  std::ranges::sort(this->riding);
  const GVLadder::Level& l = board.Level;
  const auto motion = GVMotion::MotionOf(l);
  for (double t = clock + kFrame / 2; t < clock + kFurthest; t += kFrame) {
    // A change that is not foreseen is left at its state of the present clock; the middle of the
    // frame stands for the whole frame.
    const double rate =
        MotionSchedule::RateOf(motion, known.pace ? t : clock, known.direction ? t : clock, known.halts ? t : 0);
    ahead.push_back(ahead.back() + rate * kFrame);
  }
  turn = board.Path.Length / std::abs(l.Speed);
  left = static_cast<int>(std::ranges::count(this->fired, false));
  apart = board.Reach / std::abs(l.Speed);
  beat = {l.SpeedVary > 0 ? l.SpeedEvery : 0, l.ReverseEvery, l.StopEvery, 0};
}

double GVOutlook::Travelled(double seconds) const {
  if (seconds < 0) return board.Motion.Distance(clock + seconds);
  // The limit keeps whole + 1 inside the table: 5 entries allow at most 3.999, which reads entries
  // 3 and 4.
  const double at = std::min(seconds / kFrame, static_cast<double>(ahead.size()) - 1.001);
  const auto whole = static_cast<std::size_t>(at);
  return std::lerp(ahead[whole], ahead[whole + 1], at - static_cast<double>(whole));
}

// From a place of the loop to the i-th next dot in front of it, or with a negative i behind it (-1: the nearest).
double GVOutlook::Off(double place, int i) const {
  const auto count = static_cast<int>(riding.size());
  const auto next = static_cast<int>(std::ranges::upper_bound(riding, place) - riding.begin()) + i;
  // Rounds down for negative indices too. With dots at 2 and 8, a length of 20 and place 9, i = 0
  // gives 2 + 20 - 9 = 13 and i = -3 gives 8 - 20 - 9 = -21. There must be at least one dot.
  const int laps = next >= 0 ? next / count : (next + 1) / count - 1;
  return riding[static_cast<std::size_t>(next - laps * count)] + laps * board.Path.Length - place;
}

bool GVOutlook::Touches(int shooter, double seconds) const {
  const auto j = static_cast<std::size_t>(shooter);
  const double flies = board.Flight[j], landed = Travelled(seconds + flies);
  const double place = board.Path.Wrap(board.TargetS[j] - landed);
  if (riding.empty()) return false;
  const double near = std::min(1.0, 1.5 * board.Reach / board.Lane[j]);  // the share of its lane that beads can reach
  // How far the train moves during that last part; a dot ahead of the landing place may have
  // passed the target meanwhile, so the search widens by it.
  const double moved = landed - Travelled(seconds + (1 - near) * flies);
  const auto meets = [&](double off) {
    for (int i = 0; i < kLooks; ++i) {
      const double f = 1 - near * i / kLooks;
      double x, y, other_x, other_y;
      board.InFlight(shooter, f, x, y);
      board.Path.At(place + off + Travelled(seconds + f * flies), other_x, other_y);
      if (std::hypot(x - other_x, y - other_y) < board.Reach) return true;
    }
    return false;
  };
  const double front = kNear * board.Reach + std::max(0.0, moved), back = kNear * board.Reach + std::max(0.0, -moved);
  for (int i = 0; Off(place, i) < front; ++i)
    if (meets(Off(place, i))) return true;
  for (int i = -1; - Off(place, i) < back; --i)
    if (meets(Off(place, i))) return true;
  return false;
}

bool GVOutlook::Harms(double seconds, int choice) const {
  // A fired shooter does harm at any time, whatever the train does.
  return fired[static_cast<std::size_t>(choice)] || Touches(choice, seconds);
}

}  // namespace QV::Policy
