/*
 * Steers a dot along a timed way with human error. Lead runs each frame, and once a glance is over
 * it calls Look, which keeps or replaces way_ and draws a new slip. Between glances Lead
 * interpolates along way_ and blends the old offset into that slip. Begin or See must come first,
 * as they set the board and the way finder that Look needs.
 */
#include "tests/player/thread_hand.h"

#include <algorithm>
#include <cmath>

#include "tests/player/mind.h"

namespace player {
namespace {

using QV::Policy::ThreadRun;

// Seconds.
constexpr double kGlance = 0.25;
constexpr double kBetter = 0.3;      // sooner a way must arrive to replace the one that is followed
constexpr double kCaution = 1.2;     // of waiting that each step of care is worth
constexpr double kHandRests = 0.05;  // units a glance: the finger lies still
constexpr double kCheck = 1 / 60.0;

// Interpolates between the two stops around t and rests at the first or last stop outside them.
// Stops at t 1 and 2 with x 0 and 0.8 give x 0.2 at 1.25. The way must not be empty.
Stop At(const std::vector<Stop>& way, double t) {
  for (std::size_t i = 1; i < way.size(); ++i) {
    const Stop &a = way[i - 1], &b = way[i];
    if (t > b.t) continue;
    const double part = b.t > a.t ? std::clamp((t - a.t) / (b.t - a.t), 0.0, 1.0) : 1;
    return {t, a.x + (b.x - a.x) * part, a.y + (b.y - a.y) * part};
  }
  return way.back();
}

double Length(const std::vector<Stop>& way, double from, double to) {
  const Stop first = At(way, from), last = At(way, to);
  double length = 0;
  Stop before = first;
  for (const Stop& stop : way) {
    if (stop.t <= from || stop.t >= to) continue;
    length += std::hypot(stop.x - before.x, stop.y - before.y);
    before = stop;
  }
  return length + std::hypot(last.x - before.x, last.y - before.y);
}

// A wait is two stops in a row at exactly the same point, which is how ThreadWay::Next writes one.
double Pause(const std::vector<Stop>& way) {
  double pause = 0;
  for (std::size_t i = 1; i < way.size(); ++i)
    if (way[i].x == way[i - 1].x && way[i].y == way[i - 1].y) pause += way[i].t - way[i - 1].t;
  return pause;
}

}  // namespace

ThreadHand::Skill ThreadHand::Of(unsigned player) {
  Skill skill;
  for (double* miss : {&skill.stray, &skill.per_speed, &skill.timing}) *miss *= Clumsiness(player);
  return skill;
}

// Only the address of the board is kept, so it must outlive its use here. No goal is numbered -1
// and looks_ is 0, so the next Lead plans and looks at once.
void ThreadHand::See(const QV::Policy::ThreadBoard& board) {
  board_ = &board;
  ways_.emplace(board);
  plan_.clear();
  planned_from_ = -1;
  way_.clear();
  looks_ = 0;
}

void ThreadHand::Begin(const QV::Policy::ThreadBoard& board) {
  See(board);
  begins_ = std::uniform_real_distribution<double>(skill_.first, skill_.until)(random_);
  // Must be read before stuck_ is cleared: one dead end makes the hand look ahead in all later
  // attempts.
  if (stuck_ > 0) skill_.looks_ahead = true;
  stuck_ = 0;
}

// Would what it is doing still lead there, as far as it can tell?
bool ThreadHand::Holds(double now, double off) const {
  if (way_.empty() || now >= way_.back().t) return false;
  for (double t = now; t < way_.back().t; t += kCheck) {
    const Stop at = At(way_, t);
    if (board_->Touching(t + off, at.x, at.y)) return false;
  }
  return true;
}

void ThreadHand::Look(const ThreadRun& run, double now) {
  std::vector<Stop> later;
  if (skill_.looks_ahead && board_->Goals() - run.Goal > 1) {
    if (planned_from_ != run.Goal) {
      plan_ = ways_->Whole(run, now);
      planned_from_ = run.Goal;
    }
    // The first part of the plan leads to the present goal and is left out: only what comes after
    // it has to stay clear.
    for (std::size_t i = 1; i < plan_.size(); ++i) later.insert(later.end(), plan_[i].begin(), plan_[i].end());
  }
  // It keeps well away from everything, and less so where that leaves no way.
  constexpr ThreadWay::Care kCares[] = {{0.13, 0.2}, {0.09, 0.13}, {0.05, 0.07}, {0.02, 0.03}};
  // One timing error serves the whole glance, so the old way and the new ones are judged by the
  // same mistake.
  const double off = Normal(skill_.timing);
  const bool holds = led_to_ == run.Goal && Holds(now, off);
  if (!holds) way_.clear();
  // Less care is worth a long wait less.
  double best = holds ? way_.back().t + care_ * kCaution - kBetter : 1e9;
  // A way scores its arrival plus 1.2 s for each step of care given up, and the lowest wins:
  // arriving at 6 with full care beats arriving at 5 with one step less, which scores 6.2. A way
  // still held that arrives at 6 with full care counts as 5.7, so small gains do not make the hand
  // waver.
  for (int i = 0; i < int(std::size(kCares)); ++i) {
    ThreadWay::Care care = kCares[i];
    care.off = off;
    care.still = skill_.stray;
    care.per_speed = skill_.per_speed;
    auto way = ways_->Next(run, now, care, later);
    if (way.empty() || way.back().t + i * kCaution >= best) continue;
    best = way.back().t + i * kCaution;
    way_ = std::move(way);
    care_ = i;
    led_to_ = run.Goal;
    if (Pause(way_) < kCaution) break;
  }
  const double speed = way_.empty() ? 0 : (length_ = Length(way_, now, now + kGlance)) / kGlance;
  // At 3 units a second the default skill gives the root of 0.04² + 0.105², about 0.11 units on
  // each axis.
  const double deviation = std::hypot(skill_.stray, skill_.per_speed * speed);
  slip_ = {Normal(deviation), Normal(deviation)};
  gone_ = 0;
  if (!way_.empty()) {
    const Stop here = At(way_, now);
    beside_ = {run.X - here.x, run.Y - here.y};
  }
  // No way at this moment may just mean waiting. Only when even the line that ignores moving
  // things fails does the thread itself bar the rest.
  if (way_.empty() && ways_->Whole(run, now).empty()) ++stuck_;
}

ThreadHand::Drag ThreadHand::Lead(const ThreadRun& run, double now, double seconds) {
  if (now < begins_ || run.Finished) return {};
  if (now >= looks_) {
    Look(run, now);
    looks_ = now + kGlance;
  }
  if (way_.empty()) return {};
  const Stop from = At(way_, now), to = At(way_, now + seconds);
  if (length_ <= kHandRests) return {};
  // The blend follows distance, not time: halfway along the glance's stretch, half of the old
  // offset and half of the new slip apply.
  gone_ = std::min(1.0, gone_ + std::hypot(to.x - from.x, to.y - from.y) / length_);
  return {to.x + beside_.x * (1 - gone_) + slip_.x * gone_ - run.X,
          to.y + beside_.y * (1 - gone_) + slip_.y * gone_ - run.Y};
}

}  // namespace player
