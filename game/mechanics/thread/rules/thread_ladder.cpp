/*
 * Builds the parts of Thread levels and hands out a level by number. The small factories put each
 * argument into the Part field that its kind reads and leave the others at 0, since the fields
 * change meaning from kind to kind. Designated initializers must follow the order in which Part
 * declares its fields.
 */
#include "game/mechanics/thread/rules/thread_ladder.h"

#include <algorithm>

#include "game/mechanics/thread/rules/thread_rows.h"

namespace QV::Policy {

using Part = ThreadLadder::Part;

int ThreadLadder::Level::Goals() const { return int(std::ranges::count(Parts, ThreadLadder::Kind::Goal, &Part::Kind)); }

// A level on trial wins whatever the number. Otherwise 0 gives level 1 and 250 gives level 100.
ThreadLadder::Level ThreadLadder::For(int level) {
  return on_trial ? *on_trial : ThreadLadderRows::Row(std::clamp(level, 1, kLevels));
}

Part ThreadLadder::Peg(double x, double y) { return {.Kind = Kind::Peg, .X = x, .Y = y}; }

Part ThreadLadder::Goal(double x, double y) { return {.Kind = Kind::Goal, .X = x, .Y = y}; }

// The kind is Goal, so a mover is counted and reached in list order like a still one.
Part ThreadLadder::Mover(double x, double y, double dx, double dy, double period, double phase) {
  return {.Kind = Kind::Goal, .X = x, .Y = y, .DX = dx, .DY = dy, .Period = period, .Phase = phase};
}

Part ThreadLadder::Slider(double x, double y, double dx, double dy, double period, double phase) {
  return {.Kind = Kind::Slider, .X = x, .Y = y, .DX = dx, .DY = dy, .Period = period, .Phase = phase};
}

// The depth of the breath travels in DX and its length in Period; phase is the ring's angle in
// degrees.
Part ThreadLadder::Orbit(double x, double y, double radius, int count, double span, double speed, double phase,
                         double breath, double breath_period) {
  return {.Kind = Kind::Orbit,
          .X = x,
          .Y = y,
          .DX = breath,
          .Period = breath_period,
          .Phase = phase,
          .Radius = radius,
          .Count = count,
          .Span = span,
          .Speed = speed};
}

Part ThreadLadder::Blink(double x, double y, double period, double on, double phase) {
  return {.Kind = Kind::Blink, .X = x, .Y = y, .Period = period, .Phase = phase, .On = on};
}

// The spacing goes into Span, in board units here and not in degrees as for an orbit.
Part ThreadLadder::Spoke(double x, double y, double radius, int count, double spacing, double speed, double phase) {
  return {.Kind = Kind::Spoke,
          .X = x,
          .Y = y,
          .Phase = phase,
          .Radius = radius,
          .Count = count,
          .Span = spacing,
          .Speed = speed};
}

// Numbers are taken in pairs; an odd one at the end is ignored.
std::vector<Part> ThreadLadder::Pegs(std::initializer_list<double> xy) {
  std::vector<Part> pegs;
  for (std::size_t i = 0; i + 1 < xy.size(); i += 2) pegs.push_back(Peg(xy.begin()[i], xy.begin()[i + 1]));
  return pegs;
}

}  // namespace QV::Policy
