#include "tests/player/gear_chances.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace player {
namespace {

constexpr double kLookFrame = 1.0 / 30, kCell = 0.1;  // seconds, units
constexpr int kLookFrames = 1800;
constexpr int kSoonestTap = 8;       // frames from tap to tap
constexpr double kLowest = -2.2;     // below the first gear
constexpr double kFallsAfter = 1.1;  // seconds without a tap
// How far a tap lands from its aim, in frames: a normal error of 0.05 s.
constexpr double kMissOdds[] = {0.26, 0.21, 0.11, 0.04, 0.01};
constexpr double kInside = GearBoard::kOrbit - kCell;
constexpr double kWaitCost = 0.1;  // what a second costs, of the chance

}  // namespace

GearChances::GearChances(const GearLadder::Level& level)
    : board_(level), rows_(static_cast<std::size_t>((board_.Y(board_.Last()) - kLowest) / kCell) + 2) {
  for (int k = 0; k * kLookFrame < kFallsAfter; ++k)
    rise_.push_back(level.JumpSpeed() * k * kLookFrame - level.Gravity() * k * kLookFrame * k * kLookFrame / 2);
  for (std::size_t k = 0; k <= rise_.size(); ++k)
    patience_.push_back(std::exp(-kWaitCost * kLookFrame * static_cast<double>(k)));
  gear_.assign(rows_, -1);
  for (int p = 0; p < board_.Count(); ++p)
    if (board_.IsGear(p))
      for (std::size_t row = 0; row < rows_; ++row)
        if (std::abs(kLowest + row * kCell - board_.Y(p)) < kInside) gear_[row] = p;
  Find_Blocked();
  tapped_.assign(kLookFrames * rows_, 0);
  riding_.assign(static_cast<std::size_t>(board_.Count()), std::vector<double>(kLookFrames + 1, 0));
  std::fill(riding_.back().begin(), riding_.back().end(), 1);
  for (int frame = kLookFrames - 1; frame >= 0; --frame) {
    for (std::size_t row = 0; row < rows_; ++row) At(frame, static_cast<int>(row)) = Best(frame, static_cast<int>(row));
    for (int p = 0; p < board_.Last(); ++p)
      if (board_.IsGear(p))
        riding_[p][frame] =
            std::max(riding_[p][frame + 1] * patience_[1], At(frame, Row(board_.Y(p) + GearBoard::kOrbit)));
  }
}

int GearChances::Row(double y) const {
  return std::clamp(static_cast<int>(std::lround((y - kLowest) / kCell)), 0, static_cast<int>(rows_) - 1);
}

// The dot has the mark of the last switcher below it.
void GearChances::Find_Blocked() {
  blocked_.assign(kLookFrames * rows_, false);
  int mark = board_.Level.StartMark;
  std::vector<int> marks(rows_, mark);
  for (int p = 0; p < board_.Count(); ++p)
    if (board_.IsSwitch(p))
      for (std::size_t row = Row(board_.Y(p) - 0.4); row < rows_; ++row) marks[row] = board_.Parts()[p].Mark;
  for (int frame = 0; frame < kLookFrames; ++frame)
    for (std::size_t row = 0; row < rows_; ++row)
      blocked_[frame * rows_ + row] = static_cast<bool>(
          board_.Touching(frame * kLookFrame, 0, kLowest + static_cast<double>(row) * kCell, marks[row]));
}

double GearChances::Best(int frame, int row) const {
  double then[64] = {};  // the chance after a next tap so many frames later
  int frames = 0;
  double landed = 0;  // where the fall ends, if it ends well
  const double y = kLowest + row * kCell;
  bool inside = gear_[row] >= 0;  // it left that gear from below, and rises through it
  for (int k = 1; k < static_cast<int>(rise_.size()) && frame + k < kLookFrames; ++k) {
    const int at = Row(y + rise_[k]);
    if (y + rise_[k] < kLowest || blocked_[(frame + k) * rows_ + at]) break;
    const int joined = inside && gear_[at] < 0 && rise_[k] < 0 ? gear_[row] : inside ? -1 : gear_[at];
    if (joined >= 0) {
      landed = riding_[joined][frame + k] * patience_[k];
      break;
    }
    inside = inside && gear_[at] >= 0;
    then[k] = At(frame + k, at) * patience_[k];
    frames = k;
  }
  const auto after = [&](int k) { return k > frames ? landed : then[k]; };
  double best = landed;
  for (int k = kSoonestTap; k <= frames; ++k) {
    double chance = kMissOdds[0] * after(k);
    for (int miss = 1; miss < 5; ++miss)
      chance += kMissOdds[miss] * (after(std::max(kSoonestTap, k - miss)) + after(k + miss));
    best = std::max(best, chance);
  }
  return best;
}

double GearChances::Tapped(double y, double t) const {
  const int frame = std::clamp(static_cast<int>(std::lround(t / kLookFrame)), 0, kLookFrames - 1);
  return At(frame, Row(y));
}

double GearChances::Riding(int gear, double t) const {
  return riding_[gear][std::clamp(static_cast<int>(std::lround(t / kLookFrame)), 0, kLookFrames)];
}

namespace {

// It has turned back so often, and now turns on for ever.
void Turn_On(GearLadder::Part& part, double spin, int times) {
  const double speed = part.Speed * spin;
  if (times % 2 == 0) {
    part.Phase -= speed * times * part.Flip;
  } else {
    part.Phase += speed * (times + 1) * part.Flip;
    part.Speed *= -1;
  }
  part.Flip = 0;
}

// As fast as it is on average.
void Turn_Evenly(GearLadder::Part& part, double spin) {
  part.Phase += part.Speed * spin * part.Wobble * part.Period / (2 * std::numbers::pi);
  part.Wobble = 0;
}

}  // namespace

const GearChances& GearExpectations::At(double now, const QV::Policy::Foresight& known) {
  std::vector<int> turned{known.pace};
  for (const auto& part : level_.Parts())
    turned.push_back(part.Flip > 0 && !known.direction ? static_cast<int>(now / part.Flip) : -1);
  if (const auto found = expected_.find(turned); found != expected_.end()) return found->second.chances;
  std::vector<GearLadder::Part> parts = level_.Parts();
  for (std::size_t p = 0; p < parts.size(); ++p) {
    if (turned[p + 1] >= 0) Turn_On(parts[p], level_.Spin, turned[p + 1]);
    if (parts[p].Wobble > 0 && !known.pace) Turn_Evenly(parts[p], level_.Spin);
  }
  GearLadder::Level expected = level_;
  expected.SetParts(std::move(parts));
  return expected_.try_emplace(turned, expected).first->second.chances;
}

namespace {

constexpr double kLook = 1.0 / 60;     // seconds
constexpr double kTurn = 8;            // that it looks ahead
constexpr double kBetweenTaps = 0.25;  // at least
constexpr double kMeets = 0.25;        // after a tap the dot is at what it was meant for
constexpr double kAsGood = 0.75;       // of the best moment's chances

// Does a dot that leaves its gear then come past the spokes?
bool Leaves(const GearBoard& board, GearFlight flight, double t) {
  flight.Tap(board, t);
  for (double end = t + board.Level.CentreTime(); t < end; t += kLook)
    if (flight.Step(board, t, kLook) == GearFlight::Event::Hit) return false;
  return true;
}

}  // namespace

GearOutlook::GearOutlook(const GearChances& chances, const GearFlight& from, double now) {
  const GearBoard& board = chances.board();
  GearFlight flight = from;
  turn = kTurn;
  Outlook::flight = kMeets;
  left = board.Level.Hops() - board.Score(flight.Highest);
  ready = !(flight.Riding && flight.Gear == board.Last());
  double best = 0, since = flight.Riding ? 1 : (board.Level.JumpSpeed() - flight.VY) / board.Level.Gravity();
  for (double t = now; t < now + kTurn; t += kLook, since += kLook) {
    const double y = flight.Position(board, t).y;
    const bool may = since > kBetweenTaps - kLook && (!flight.Riding || Leaves(board, flight, t));
    kept_.push_back(may ? chances.Tapped(y, t) : 0);
    const auto event = flight.Step(board, t, kLook);
    if (event == GearFlight::Event::Hit || event == GearFlight::Event::Fell) break;
    if (event != GearFlight::Event::Joined) continue;
    best = chances.Riding(flight.Gear, t);  // there it will look anew
    break;
  }
  best = std::max(best, *std::ranges::max_element(kept_));
  for (double& kept : kept_) kept = best > 0 ? kept / best : 0;
}

bool GearOutlook::Harms(double seconds, int) const {
  const auto frame = static_cast<std::size_t>(std::lround(seconds / kLook));
  return frame >= kept_.size() || kept_[frame] < kAsGood;
}

}  // namespace player
