/*
 * Learns how a ring of dots turns by comparing it from frame to frame, and forecasts its turning
 * from that. See takes each frame, finds the step the ring made and sets it against the expected
 * one; a difference goes into the habits as a beat, a pace or the factor of a tap. Tapped has to
 * come before the See that shows its effect, or the change is put down to the ring itself. Begin
 * clears all but the habits, so the next attempt starts with what was learnt.
 */
#include "tests/player/eye.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace player {
namespace {

// Twice the bound that turns_back() tests against, and small enough that subtracting a frame
// cannot overflow.
constexpr int kNever = 1 << 30;
constexpr int kWatch = 135;            // frames that a new level is watched
constexpr int kSettled = 20;           // frames after which a dot has its final size
constexpr double kStill = 1e-4;        // degrees per frame
constexpr double kUsualFlight = 6;     // frames
constexpr double kMayShrinkTo = 0.72;  // a ring that begins to shrink, until it is seen to grow again

double Degrees(engine::Vec2 at, engine::Vec2 hub) {
  return std::atan2(at.y - hub.y, at.x - hub.x) * 180 / std::numbers::pi;
}

bool Same(double speed, double other) { return std::abs(speed - other) < std::max(kStill, 0.01 * std::abs(other)); }

// Any name not matched here, even an unknown one, counts as a Blank.
Eye::Dot::Kind KindOf(const std::string& name) {
  if (name == "Empty_Stick") return Eye::Dot::FreeStick;
  if (name == "Stick_Hit") return Eye::Dot::Other;
  return name.find("Queue") != std::string::npos && !name.starts_with("Blank") ? Eye::Dot::Landed : Eye::Dot::Blank;
}

}  // namespace

// Two changes in one attempt give the period; the first alone gives the time from the start, if
// the ring was seen from there. Heard at 40 and 100: first_ is 40, period_ is 60.
void Beat::Heard(int frame, bool from_the_start) {
  if (heard_)
    period_ = frame - last_;
  else if (from_the_start)
    first_ = frame;
  last_ = frame;
  heard_ = true;
}

int Beat::Next(int after) const {
  const int usual = period_ ? period_ : first_;
  if (!usual) return kNever;
  // After Restart the count begins at frame 0 again: with first_ 40 and period_ 60, Next(50) goes
  // from 40 to 100.
  int next = last_ + (heard_ || !first_ ? usual : first_);
  while (next <= after) next += usual;
  return next;
}

double Forecast::At(double frames) const {
  const double at = std::clamp<double>(frames, 0, this->frames());
  // The last step is used for the very end too, so whole + 1 stays in range; turned needs two
  // entries. With {0, 2, 4}, At(1.5) is 3.
  const auto whole = std::min(static_cast<std::size_t>(at), turned.size() - 2);
  return std::lerp(turned[whole], turned[whole + 1], at - static_cast<double>(whole));
}

// Scales only what is turned after the tap: from 10 to 16 degrees with a factor of -1 gives 4.
double Forecast::AfterTap(double tap, double frames) const { return std::lerp(At(tap), At(tap + frames), tap_factor); }

void Eye::Begin() {
  const Habits known = habits_;
  *this = {};
  habits_ = known;
  // Restart keeps the learnt times and forgets only where this attempt stood.
  for (Beat* beat : {&habits_.pace, &habits_.direction, &habits_.stop}) beat->Restart();
  next_pace_ = habits_.pace_factor;
}

void Eye::See(const QV::GameProbe& board) {
  ++frame_;
  if (taps_ == 0) ++habits_.watched;
  surprised_ = false;
  // The order matters: flights are measured before Follow erases the landed shots, and Turn fills
  // the angles that Follow reads.
  Measure_Ring(board.ring);
  if (!flying_.empty()) Measure_Flight(board);
  Turn(board);
  Follow(board);
  just_tapped_ = false;
}

void Eye::Measure_Ring(double radius) {
  if (frame_ == 1) first_ring_ = last_ring_ = radius;
  const bool shrinks = radius<last_ring_ - kStill, grows = radius> last_ring_ + kStill;
  // The smallest size is known only when shrinking turns into growing. Until then a shrinking ring
  // that began at 100 is taken as 72.
  if (grows && shrinking_) habits_.smallest_ring = last_ring_;
  if (shrinks || grows) shrinking_ = shrinks;
  last_ring_ = radius;
  ring_ = habits_.smallest_ring > 0 ? habits_.smallest_ring : shrinking_ ? kMayShrinkTo * first_ring_ : radius;
}

// How long a shot flies, by how far it comes in its second frame.
void Eye::Measure_Flight(const QV::GameProbe& board) {
  for (const auto& dot : board.dots) {
    const auto fired = flying_.find(dot.id);
    if (fired == flying_.end() || dot.where != QV::GameProbe::Where::Flying) continue;
    Fired& shot = fired->second;
    const double away = std::hypot(dot.at.x - board.hub.x, dot.at.y - board.hub.y), come = shot.away - away;
    // Adding one step back to the first frame's distance gives the distance at the tap. From 350
    // to 300 with a ring of 100, no past and a full share: (350 + 50 - 100) / 50 = 6 frames.
    if (frame_ == shot.frame + 2 && come > kStill)
      habits_.flight[shot.parity] = (shot.away + come - board.ring + shot.past) / come / shot.share;
    shot.away = away;
  }
}

void Eye::Turn(const QV::GameProbe& board) {
  double step = 0;
  bool seen = false;
  std::unordered_map<std::uint64_t, double> angles;
  for (const auto& dot : board.dots) {
    if (dot.where != QV::GameProbe::Where::Turning) continue;
    const double angle = Degrees(dot.at, board.hub);
    if (const auto before = angles_.find(dot.id); !seen && before != angles_.end()) {
      // Angles jump at 180 degrees: from 179 to -179 is a step of 2, not -358.
      step = std::remainder(angle - before->second, 360);
      seen = true;
    }
    angles.emplace(dot.id, angle);
  }
  angles_ = std::move(angles);
  if (!seen) return;
  turned_ += step;
  const double expected = stands_ ? 0 : speed_;
  if (++compared_ == 1) seen_from_the_start_ = frame_ < 5;
  // The first four comparisons only set the speed; no habit is learnt from them.
  if (!sure() || speed_ == 0) {
    speed_ = std::abs(step) > kStill ? step : speed_;
  } else if (just_tapped_) {
    Learn_Tap(expected, step);
  } else {
    Compare(expected, step);
  }
}

// What the ring did by itself.
void Eye::Compare(double expected, double seen) {
  if (Same(seen, expected)) return;
  const auto heard = [&](Beat& beat) {
    // Asked before Heard moves the beat on. A change one frame early or late is still no surprise.
    surprised_ = surprised_ || std::abs(beat.Next(frame_ - 2) - frame_) > 1;
    beat.Heard(frame_, seen_from_the_start_);
  };
  const bool still = std::abs(seen) < kStill;
  if (still != stands_) {
    heard(habits_.stop);
    stands_ = still;
    if (still) return;
    // The speed is kept while the ring stands, so a turn back in the meantime shows only now.
    if (seen * speed_ < 0) heard(habits_.direction), speed_ = -speed_;
    surprised_ = surprised_ || std::abs(seen - speed_) > kStill;
    speed_ = seen;
    return;
  }
  if (seen * expected < 0) heard(habits_.direction);
  const double factor = std::abs(seen / expected);
  if (std::abs(factor - 1) > 0.01) {
    // Only the first change is stored, as later ones alternate: from 2 to 3 is 1.5, and 1 / 1.5 is
    // then expected to bring it back.
    if (next_pace_ == 1) habits_.pace_factor = factor;
    heard(habits_.pace);
    next_pace_ = 1 / factor;
  }
  speed_ = seen;
}

bool Eye::Taps_Turn() const {
  return std::ranges::any_of(habits_.taps, [](double factor) { return factor < 0; });
}

// As in earlier attempts; a new one undoes what the last one did.
double Eye::Next_Tap() const {
  const auto& taps = habits_.taps;
  return taps_ < static_cast<int>(taps.size()) ? taps[taps_] : taps.empty() ? 1 : 1 / taps.back();
}

// What happens by itself at the same time is no news of the tap.
void Eye::Learn_Tap(double before, double seen) {
  double& factor = habits_.taps[taps_ - 1];
  const bool due = std::ranges::any_of(std::array{&habits_.pace, &habits_.direction, &habits_.stop},
                                       [&](Beat* beat) { return std::abs(beat->Next(frame_ - 2) - frame_) <= 1; });
  // When the ring stands or a change of its own is due, the tap keeps its old factor and Compare
  // explains the rest.
  if (stands_ || due || std::abs(seen) < kStill || Same(seen, before * factor)) {
    speed_ *= factor;
    return Compare(before * factor, seen);
  }
  // Near 1 and -1 the factor is made exact, so that measuring errors are not learnt. The speed
  // before is not zero here, as Turn and the check above rule that out.
  factor = Same(seen, before) ? 1 : Same(seen, -before) ? -1 : seen / before;
  surprised_ = true;
  speed_ = seen;
}

void Eye::Follow(const QV::GameProbe& board) {
  std::unordered_map<std::uint64_t, Dot> dots;
  for (const auto& seen : board.dots) {
    const double away = std::hypot(seen.at.x - board.hub.x, seen.at.y - board.hub.y);
    if (seen.where == QV::GameProbe::Where::Waiting && !seen.name.starts_with("Blank"))
      habits_.gap = habits_.gap > 0 ? std::min(habits_.gap, away - board.ring) : away - board.ring;
    if (seen.where != QV::GameProbe::Where::Turning) continue;
    const auto known = dots_.find(seen.id);
    Dot dot = known != dots_.end() ? known->second : Dot{};
    if (known == dots_.end()) {
      // Taking off the turn so far gives a place that stays fixed on the ring: 100 degrees after a
      // turn of 30 is 70.
      dot.at = angles_[seen.id] - turned_;
      dot.first_radius = seen.radius;
      dot.since = frame_;
      flying_.erase(seen.id);
    }
    dot.kind = KindOf(seen.name);
    dot.away = away;
    dot.radius = seen.radius;
    dot.stick = seen.stick;
    const double size = dot.first_radius > 0 ? dot.radius / dot.first_radius : 1;
    if (dot.kind == Dot::Blank) habits_.swell = std::max(habits_.swell, size);
    // A fresh dot may still be growing, so its size counts only after it has settled.
    if (dot.kind == Dot::Landed && frame_ - dot.since > kSettled) habits_.growth = size;
    dots.emplace(seen.id, dot);
  }
  dots_ = std::move(dots);
}

void Eye::Tapped(const std::unordered_map<std::uint64_t, Fired>& shots) {
  // Must come before taps_ is raised, since the flight and the tap factor are those of this tap. A
  // flight of 6 frames gives 5 frames of turning.
  const double turned = turned_ + Ahead(60).AfterTap(0, std::ceil(flight() - 0.01) - 1);
  for (auto [id, fired] : shots) {
    fired.at = fired.entry - turned;
    fired.frame = frame_;
    fired.parity = taps_ % 2;
    flying_[id] = fired;
  }
  if (taps_ == static_cast<int>(habits_.taps.size())) habits_.taps.push_back(Next_Tap());
  ++taps_;
  just_tapped_ = true;
}

double Eye::flight() const {
  const double own = habits_.flight[taps_ % 2];
  // An unmeasured second shot borrows the flight of the first.
  return own > 0 ? own : habits_.flight[0] > 0 ? habits_.flight[0] : kUsualFlight;
}

bool Eye::watched() const { return taps_ > 0 || habits_.watched >= kWatch; }

double Eye::RadiusOf(const Dot& dot) const {
  const double factor = dot.kind == Dot::Blank ? habits_.swell : dot.kind == Dot::Landed ? habits_.growth : 1;
  // A dot that landed at 10 with a learnt growth of 1.5 counts as 15 before it has grown.
  return std::max(dot.radius, dot.first_radius * factor);
}

Forecast Eye::Ahead(int frames) const {
  Forecast ahead;
  ahead.tap_factor = Next_Tap();
  ahead.turned.reserve(frames + 1);
  ahead.turned.push_back(0);
  double speed = speed_, factor = next_pace_;
  bool stands = stands_;
  int pace = habits_.pace.Next(frame_), direction = habits_.direction.Next(frame_), stop = habits_.stop.Next(frame_);
  // Changes are applied before the frame's step is added, as they already show in it. Speed and
  // pace go on changing while the ring stands, and the next tap is left to AfterTap.
  for (int frame = frame_ + 1; frame <= frame_ + frames; ++frame) {
    if (frame == pace) speed *= factor, factor = 1 / factor, pace = habits_.pace.Next(frame);
    if (frame == direction) speed = -speed, ahead.returns = true, direction = habits_.direction.Next(frame);
    if (frame == stop) stands = !stands, stop = habits_.stop.Next(frame);
    ahead.turned.push_back(ahead.turned.back() + (stands ? 0 : speed));
  }
  return ahead;
}

}  // namespace player
