#include "game/rules/course.h"

#include <algorithm>
#include <cmath>

namespace QV::Policy {
namespace {

constexpr int kFrames = 24 * 60;  // that are foreseen

// True when it comes in the frame that ends then.
bool Comes(Course::Change& change, double now) {
  if (change.every <= 0 || now < change.next) return false;
  change.next += change.every;
  return true;
}

}  // namespace

double Course::Frame(double now) {
  if (Comes(pace, now)) speed *= factor, factor = 1 / factor;
  if (Comes(direction, now)) speed = -speed;
  if (Comes(halt, now)) halted = !halted;
  return halted ? 0 : speed * kFrame;
}

void Course::Tap() {
  speed *= tap_factor;
  tap_factor = 1 / tap_factor;
}

Turning::Turning(const Course& course, const Foresight& known) : speed_(course.speed), tap_factor_(course.tap_factor) {
  Course now = course;
  if (!known.pace) now.pace = {};
  if (!known.direction) now.direction = {};
  if (!known.halts) now.halt = {};
  turned_.reserve(kFrames + 1);
  turned_.push_back(0);
  for (int frame = 1; frame <= kFrames; ++frame) turned_.push_back(turned_.back() + now.Frame(frame * kFrame));
}

double Turning::At(double seconds) const {
  if (seconds <= 0) return speed_ * seconds;
  const double frame = std::min(seconds / kFrame, kFrames - 0.001);
  const auto whole = static_cast<std::size_t>(frame);
  return std::lerp(turned_[whole], turned_[whole + 1], frame - static_cast<double>(whole));
}

double Turning::AfterTap(double tap, double seconds) const {
  return seconds < tap ? At(seconds) : std::lerp(At(tap), At(seconds), tap_factor_);
}

double Turning::turn() const { return speed_ == 0 ? 0 : 360 / std::abs(speed_); }

}  // namespace QV::Policy
