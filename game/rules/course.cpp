#include "game/rules/course.h"

namespace QV::Policy {
namespace {

constexpr double kFrame = 1 / 60.0;

// True when it comes in the frame that ends then.
bool Comes(Course::Change& change, double now) {
  if (change.every <= 0 || now < change.next) return false;
  change.next += change.every;
  return true;
}

}  // namespace

std::vector<double> Course::Ahead(double seconds, const Foresight& known) const {
  Course now = *this;
  if (!known.pace) now.pace = {};
  if (!known.direction) now.direction = {};
  if (!known.halts) now.halt = {}, now.halted = false;
  std::vector<double> turned{0};
  for (double t = kFrame; t < seconds + kFrame; t += kFrame) {
    if (Comes(now.pace, t)) now.speed *= now.factor, now.factor = 1 / now.factor;
    if (Comes(now.direction, t)) now.speed = -now.speed;
    if (Comes(now.halt, t)) now.halted = !now.halted;
    turned.push_back(turned.back() + (now.halted ? 0 : now.speed * kFrame));
  }
  return turned;
}

}  // namespace QV::Policy
