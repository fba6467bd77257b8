#include "tests/player/hand.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/preferences.h"
#include "engine/app.h"
#include "engine/engine.h"
#include "engine/input.h"
#include "game/probe.h"

namespace player {
namespace {

constexpr double kFrame = 1 / 60.0;
constexpr int kFinger = 0;
constexpr engine::Vec2 kThumb{642, 640};  // pixels

// Seconds.
constexpr double kFirstMove = 1, kBetween = 0.25, kReaction = 0.2;
constexpr double kFurthest = 8;        // that it looks ahead
constexpr double kLetsPass = 1;        // of a safe moment, at most
constexpr double kPause = 1;           // that is no waiting yet
constexpr double kOwnMiss = 0.05;      // standard deviation where the target itself is seen
constexpr double kReckonedMiss = 0.2;  // of what must be reckoned: the time to the nearest edge, and a long flight
constexpr double kUsualFlight = 0.1;
constexpr double kNoticed = 0.05;  // by how much an edge comes earlier or later than foreseen

constexpr double kEnough = 2.4;      // standard deviations that a moment should forgive
constexpr double kNearlyBest = 0.8;  // of what the best in sight forgives
constexpr double kSeen = 3;          // a change is foreseen once it has come so often

}  // namespace

void Hand::Begin() {
  playing_ = game_->id();
  attempt_ = {};
  aim_.reset();
  known_ = {.pace = heard_.pace >= kSeen,
            .direction = heard_.direction >= kSeen,
            .halts = heard_.halts >= kSeen,
            .sizes = heard_.sizes >= 1};
  last_ = look_again_ = 0;
  down_ = false;
}

// What changes by itself is heard as often as it comes, in all attempts together.
void Hand::Learn(const Outlook& outlook) {
  const double now = attempt_.seconds, before = now - kFrame;
  const auto hear = [&](double every, double& heard, double enough, bool& known) {
    if (every > 0) heard += std::floor(now / every) - std::floor(before / every);
    known = heard >= enough;
  };
  hear(outlook.beat.pace, heard_.pace, kSeen, known_.pace);
  hear(outlook.beat.direction, heard_.direction, kSeen, known_.direction);
  hear(outlook.beat.halts, heard_.halts, kSeen, known_.halts);
  hear(outlook.beat.sizes, heard_.sizes, 1, known_.sizes);
}

void Hand::Act() {
  if (!game_) game_ = engine::FindAny<QV::DotGameManager>();
  if (!game_ || game_->id() == ended_) return;
  if (game_->id() != playing_) Begin();
  if (game_->game_over) {
    attempt_.over = true;
    ended_ = playing_;
    attempt_.passed = game_->qvP->level_passed;
    return;
  }
  attempt_.seconds += kFrame;
  if (game_->jj2_row.Mechanic == QV::Policy::JJ2Ladder::Mechanic::T77) return Draw();
  const double now = attempt_.seconds;
  auto seen = known_;
  seen.sizes = seen.sizes && !Long_Shut(1);
  const auto outlook = Look(*game_, seen);
  if (down_ && !(outlook && outlook->hold)) engine::Input::Release(kFinger), down_ = false;
  if (!outlook) return;
  turn_ = std::max(outlook->turn, kFurthest);
  Learn(*outlook);
  if (now < kFirstMove - kReaction || !outlook->ready) return;
  if (aim_ ? due_ - now > kReaction && Surprised(*outlook) : now >= look_again_) Decide(*outlook);
  if (aim_ && now >= due_ - kFrame / 2) Move(*outlook);
}

// Nothing has opened for so many turns.
bool Hand::Long_Shut(int turns) const {
  return !aim_ && attempt_.seconds - std::max(last_, kFirstMove) > turns * turn_ + (turns - 1) * kFurthest;
}

void Hand::Draw() {
  finger_.Act(*game_);
  if (finger_.moves()) last_ = attempt_.seconds;
  if (attempt_.seconds > last_ + kPause) attempt_.waiting += kFrame;
}

// It does not go on as foreseen: the moment that was aimed at has moved or gone.
bool Hand::Surprised(const Outlook& outlook) const {
  const auto move = outlook.At(aimed_at_ - attempt_.seconds, aim_->choice);
  return move.harm || std::abs(move.edge - aim_->edge) > kNoticed;
}

void Hand::Decide(const Outlook& outlook) {
  if (!aim_) luck_ = std::normal_distribution<double>(0, 1)(random_);
  aim_.reset();
  const auto moments = Moments(outlook);
  const Moment* chosen = Chosen(moments);
  const double now = attempt_.seconds;
  look_again_ = now + kReaction;
  if (chosen)
    aim_ = *chosen;
  else if (Long_Shut(2))
    aim_ = Moment{.miss = kOwnMiss};
  else
    return;
  aimed_at_ = now + aim_->at;
  due_ = std::max({aimed_at_ + luck_ * aim_->miss, last_ + kBetween, kFirstMove});
}

double Hand::Time_For_Each(const Outlook& outlook) const {
  return game_->timeLimit ? game_->countdown / std::max(1, outlook.left) : 1e9;
}

std::vector<Hand::Moment> Hand::Moments(const Outlook& outlook) const {
  const double now = attempt_.seconds, first = std::max({0.0, last_ + kBetween - now, kFirstMove - now});
  const double last = first + std::min({outlook.turn, kFurthest, Time_For_Each(outlook)});
  std::vector<Moment> moments;
  for (int choice = 0; choice < std::max<int>(1, static_cast<int>(outlook.choices.size())); ++choice) {
    double since = -1;
    for (double t = first; t <= last + kFurthest; t += kFrame) {
      const bool harm = outlook.At(t, choice).harm;
      if (!harm && since < 0) {
        if (t > last) break;
        since = t;
      }
      if (since >= 0 && (harm || t + kFrame > last + kFurthest)) {
        // A tap falls in the nearest frame.
        moments.push_back(Aim(outlook, since - kFrame / 2, t - kFrame / 2, choice));
        since = -1;
      }
    }
  }
  std::ranges::sort(moments, {}, &Moment::at);
  return moments;
}

// In the middle; where more dots must go into the same gap, at the first of the places that it is divided into.
Hand::Moment Hand::Aim(const Outlook& outlook, double from, double to, int choice) const {
  const double places = std::ceil((to - from) / outlook.turn * (outlook.taken + outlook.left));
  const double parts = std::clamp<double>(places, 2, outlook.left + 1);
  const double at = from + std::min({(to - from) / parts, kLetsPass, Time_For_Each(outlook) / 2});
  const double edge = outlook.At(at, choice).edge, reckoned = edge + std::max(0.0, outlook.flight - kUsualFlight);
  return {at, std::min(at - from, to - at), std::hypot(kOwnMiss, kReckonedMiss * reckoned), edge, choice};
}

// The first that forgives enough, or nearly as much as any.
const Hand::Moment* Hand::Chosen(const std::vector<Moment>& moments) const {
  double best = 0;
  for (const Moment& moment : moments) best = std::max(best, moment.worth());
  const auto serves = [&](const Moment& moment) { return moment.worth() >= std::min(kEnough, kNearlyBest * best); };
  const auto found = std::ranges::find_if(moments, serves);
  return found == moments.end() ? nullptr : &*found;
}

void Hand::Move(const Outlook& outlook) {
  const auto& choices = outlook.choices;
  const auto at = choices.empty() ? kThumb : QV::Pixel_Of({choices[aim_->choice].x, choices[aim_->choice].y});
  if (std::exchange(down_, !down_))
    engine::Input::Release(kFinger);
  else
    engine::Input::Press(kFinger, at);
  attempt_.taps += 1;
  attempt_.waiting += std::max(0.0, attempt_.seconds - last_ - kPause);
  last_ = attempt_.seconds;
  aim_.reset();
}

Hand::Attempt Hand::Play(double patience) {
  attempt_ = {};
  if (const auto old = engine::FindAny<QV::DotGameManager>(); old && old->game_over) ended_ = old->id();
  for (double t = 0; t < patience && !attempt_.over; t += kFrame) {
    Act();
    engine::App::Frame(kFrame);
  }
  return attempt_;
}

}  // namespace player
