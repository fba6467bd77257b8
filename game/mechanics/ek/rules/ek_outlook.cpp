#include "game/mechanics/ek/rules/ek_outlook.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/mechanics/ek/rules/ek_board.h"
#include "game/mechanics/ek/rules/ek_orbits.h"

namespace QV::Policy {
namespace {

constexpr double kFlight = 0.1;  // seconds
constexpr double kFurthest = 24;
constexpr double kCounts = 0.1;   // after its landing the last dot has passed the level
constexpr double kFarApart = 60;  // degrees between dots of one pace that never meet
constexpr double kStep = 3;       // of the turning, degrees
constexpr double kAbout = 24;     // degrees of the turning in which two that run against each other pass

double Distance(double r, double other, double degrees) {
  return std::sqrt(r * r + other * other - 2 * r * other * std::cos(degrees * std::numbers::pi / 180));
}

}  // namespace

EKOutlook::EKOutlook(const EKLadder::Level& level, double clock, double theta, std::vector<Body> riding,
                     std::vector<std::vector<int>> next, const Foresight& known)
    : level_(level), riding_(std::move(riding)), next_(std::move(next)), ahead_{theta} {
  const auto motion = EKDifficulty::MotionOf(level);
  for (double t = clock + kFrame / 2; t < clock + kFurthest; t += kFrame)
    ahead_.push_back(ahead_.back() + kFrame * MotionSchedule::RateOf(motion, known.pace ? t : clock,
                                                                     known.direction ? t : clock,
                                                                     known.halts ? t : clock));
  later_.resize(ahead_.size(), {ahead_.back(), ahead_.back()});
  for (std::size_t i = ahead_.size() - 1; i-- > 0;)
    later_[i] = {std::min(ahead_[i], later_[i + 1].least), std::max(ahead_[i], later_[i + 1].most)};
  flight = kFlight;
  if (level.Speed > 0) turn = 360 / level.Speed;
  beat = {.pace = level.SpeedVary > 0 ? level.SpeedEvery : 0,
          .direction = level.AlterEvery,
          .halts = level.StopEvery,
          .sizes = level.PulseEvery};
  if (next_.empty() || next_[0].empty()) return;
  const Body shot = Landing(next_[0][0], 0);
  apart = Apart(shot, shot) / 360 * turn;
}

double EKOutlook::Theta(double seconds) const {
  if (seconds < 0) return ahead_[0] + (ahead_[1] - ahead_[0]) / kFrame * seconds;
  const double at = std::min(seconds / kFrame, static_cast<double>(ahead_.size()) - 1.001);
  const auto whole = static_cast<std::size_t>(at);
  return std::lerp(ahead_[whole], ahead_[whole + 1], at - static_cast<double>(whole));
}

EKOutlook::Body EKOutlook::Landing(int feed, double seconds) const {
  const double angle = level_.Feeds[feed].Angle, theta = Theta(seconds + kFlight);
  const int orbit = EKOrbits::TargetAt(level_, angle, theta);
  return {orbit, angle - level_.SpinOf(orbit) * theta, EKDifficulty::FeedRadius(level_, feed)};
}

bool EKOutlook::FliesInto(const Body& shot, int feed, double seconds) const {
  const double angle = level_.Feeds[feed].Angle, lands = Theta(seconds + kFlight);
  const double from = EKBoard::Front(level_), to = EKOrbits::RadiusAt(level_, shot.orbit, angle, lands);
  for (double share = 0; share < 1.01; share += kFrame / kFlight) {
    const double theta = Theta(seconds + share * kFlight), away = std::lerp(from, to, std::min(share, 1.0));
    for (const Body& body : riding_) {
      const double deg = body.a + level_.SpinOf(body.orbit) * theta;
      if (std::abs(std::remainder(deg - angle, 360)) > kFarApart) continue;
      if (Distance(away, EKOrbits::RadiusAt(level_, body.orbit, deg, theta), deg - angle) < shot.radius + body.radius)
        return true;
    }
  }
  return false;
}

double EKOutlook::Between(const Body& a, const Body& b, double theta) const {
  const double deg_a = a.a + level_.SpinOf(a.orbit) * theta, deg_b = b.a + level_.SpinOf(b.orbit) * theta;
  return Distance(EKOrbits::RadiusAt(level_, a.orbit, deg_a, theta), EKOrbits::RadiusAt(level_, b.orbit, deg_b, theta),
                  deg_a - deg_b);
}

// Degrees that two dots of one pace need between them on their orbits, wherever the board stands.
double EKOutlook::Apart(const Body& a, const Body& b) const {
  const double touch = a.radius + b.radius;
  for (const Pair& pair : pairs_)
    if (pair.orbit == a.orbit && pair.other == b.orbit && pair.touch == touch) return pair.apart;
  double apart = 0;
  for (double deg = 0; deg < 360; deg += kStep) {
    const double r = EKOrbits::RadiusAt(level_, a.orbit, deg, 0);
    for (const double side : {-1.0, 1.0}) {
      const auto meets = [&](double degrees) {
        return Distance(r, EKOrbits::RadiusAt(level_, b.orbit, deg + side * degrees, 0), degrees) < touch;
      };
      while (apart < kFarApart && meets(apart)) apart += 0.25;
    }
  }
  pairs_.push_back({a.orbit, b.orbit, touch, apart});
  return apart;
}

// While the board turns that far. Dots of one pace keep their degrees; two that run against each other pass twice a
// turn, both times at the same distance.
bool EKOutlook::Meet(const Body& a, const Body& b, Span turns) const {
  const double touch = a.radius + b.radius, closing = level_.SpinOf(a.orbit) - level_.SpinOf(b.orbit);
  const double apart = std::abs(std::remainder(a.a - b.a, 360));
  double from = turns.least, to = turns.most;
  if (closing == 0) {
    if (apart > kFarApart) return false;
    if ((to - from) * std::abs(1 - level_.Precess) >= 360) return apart < Apart(a, b);
  } else {
    const double once = 360 / std::abs(closing), met = std::fmod((b.a - a.a) / closing - from, once);
    const double next = from + (met < 0 ? met + once : met);
    if (Between(a, b, from) < touch) return true;
    from = std::max(from, next - kAbout);
    to = std::min(to, next + kAbout);
  }
  for (double theta = from; theta < to + kStep; theta += kStep)
    if (Between(a, b, std::min(theta, to)) < touch) return true;
  return false;
}

bool EKOutlook::Harms(double seconds, int choice) const {
  const auto& feeds = next_[choice];
  const double lands = seconds + kFlight;
  Span turns = later_[std::min(later_.size() - 1, static_cast<std::size_t>(std::max(0.0, lands / kFrame)))];
  if (left <= static_cast<int>(feeds.size())) {
    const auto [least, most] = std::minmax({Theta(lands), Theta(lands + kCounts)});
    turns = {least, most};
  }
  std::vector<Body> landed;
  for (const int feed : feeds) {
    const Body shot = Landing(feed, seconds);
    const auto meets = [&](const Body& other) { return Meet(shot, other, turns); };
    if (std::ranges::any_of(riding_, meets) || std::ranges::any_of(landed, meets) || FliesInto(shot, feed, seconds))
      return true;
    landed.push_back(shot);
  }
  return false;
}

}  // namespace QV::Policy
