/*
 * Tells whether a level can be beaten by playing it through with up to three greedy players, one
 * for each Taste. Passes repeats Look, Choose and Fire until Look gives nothing, which is a win,
 * or until no moment is wide enough or the time is spent. RingAttempt keeps the rings as they
 * stand at the present moment, so Fire must move them through wait, flight and pause in that
 * order. A false answer means that these players failed, not that no order of taps exists.
 */
#include "tools/levels/attempt.h"

#include <algorithm>
#include <array>
#include <optional>

namespace levels {
namespace {

using QV::Policy::Course, QV::Policy::Outlook, QV::Policy::RingBoard;

constexpr double kLook = 1 / 40.0, kPatience = 8;  // seconds
constexpr QV::Policy::Foresight kAll{true, true, true, true};

enum class Taste { Soon, Snug, Wide };  // which of the good moments is taken

struct Moment {
  double at = 0;
  int choice = 0;
  double cost = 1e9;
};

// A tap comes as early in its moment as it may, so that the rest of the gap serves another dot.
std::optional<Moment> Choose(const Outlook& outlook, int choices, double forgives, Taste taste) {
  Moment best;
  for (int choice = 0; choice < choices; ++choice) {
    double since = -1, last = -1;
    for (double t = 0; t <= kPatience; t += kLook) {
      const bool good = !outlook.At(t, choice).harm;
      if (good && since < 0) since = t;
      if (good) last = t;
      const bool ends = since >= 0 && (!good || t + kLook > kPatience);
      if (!ends) continue;
      const double wide = last - since, cost = taste == Taste::Soon ? since : taste == Taste::Snug ? wide : -wide;
      // The gap must hold the error on both sides. With forgives at 0.1, a gap from 0.5 to 0.75 is
      // wide enough and is tapped at 0.6. On equal cost the earlier find stays.
      if (wide >= 2 * forgives && cost < best.cost) best = {since + forgives, choice, cost};
      since = -1;
      if (taste == Taste::Soon && best.cost < 1e9) break;
    }
  }
  return best.cost < 1e9 ? std::optional(best) : std::nullopt;
}

bool Passes(Attempt& attempt, double forgives, Taste taste, double time_limit) {
  double spent = 0;
  while (const auto outlook = attempt.Look()) {
    const auto moment = Choose(*outlook, attempt.Choices(), forgives, taste);
    if (!moment) return false;
    attempt.Fire(moment->at, moment->choice);
    spent += moment->at + kBetweenTaps;
    if (time_limit > 0 && spent > time_limit) return false;
  }
  return true;
}

}  // namespace

bool Passable(const std::function<std::unique_ptr<Attempt>()>& begin, double forgives, double time_limit) {
  return std::ranges::any_of(std::array{Taste::Soon, Taste::Snug, Taste::Wide},
                             [&](Taste taste) { return Passes(*begin(), forgives, taste, time_limit); });
}

// Keeps a reference to the level, which must outlive the attempt.
RingAttempt::RingAttempt(const Level& level) : level_(level), fired_(level.counts.size()) {
  board_.rings = level.rings;
  board_.flight = level.flight;
  Line_Up();
}

void RingAttempt::Line_Up() {
  board_.next.clear();
  for (const auto& queues : level_.next(fired_)) {
    auto& volley = board_.next.emplace_back();
    for (const int queue : queues) volley.push_back(level_.shot(queue, fired_[queue]));
  }
}

std::unique_ptr<Outlook> RingAttempt::Look() const {
  if (board_.next.empty()) return nullptr;
  return std::make_unique<QV::Policy::RingOutlook>(board_, kAll);
}

void RingAttempt::Turn(double seconds) {
  for (auto& ring : board_.rings) {
    const double turned = ring.course.GoOn(seconds);
    for (auto& body : ring.bodies) body.angle += turned;
  }
}

void RingAttempt::Fire(double seconds, int choice) {
  Turn(seconds);
  for (auto& ring : board_.rings) ring.course.Tap();
  Turn(board_.flight);
  // Added only after the flight, because the entry angles hold for the moment of landing; the last
  // Turn then carries the new dots along.
  for (const auto& shot : board_.next[choice]) board_.rings[shot.ring].bodies.push_back({shot.entry, shot.landed});
  // Asked before fired_ changes, so that choice still means the volley that board_.next was built
  // from.
  const auto queues = level_.next(fired_)[choice];
  for (const int queue : queues) ++fired_[queue];
  Turn(std::max(0.0, kBetweenTaps - board_.flight));
  if (level_.flight_alt > 0) board_.flight = board_.flight == level_.flight ? level_.flight_alt : level_.flight;
  Line_Up();
}

Course CourseOf(const QV::Policy::LevelRow& l, double speed) {
  Course course{.speed = speed};
  if (l.SpeedVary > 0) {
    // At speed 60 and SpeedVary 1.5 a surge starts at 90 with factor 2/3, another row at 40 with
    // factor 1.5; speed times factor is 60 both ways.
    course.speed = l.Surge ? speed * l.SpeedVary : speed / l.SpeedVary;
    course.factor = speed / course.speed;
    course.pace = {l.SpeedEvery, l.SpeedEvery};
  }
  if (l.AlterEvery > 0) course.direction = {l.AlterEvery, l.AlterEvery};
  if (l.StopEvery > 0) course.halt = {2 * l.StopEvery, l.StopEvery};
  if (l.TapReverses) course.tap_factor = -1;
  if (l.TapSlowRatio > 0) course.tap_factor /= l.TapSlowRatio;
  return course;
}

}  // namespace levels
