/*
 * Plays an attempt frame by frame: Play lets Act decide and then advances the app, until the game
 * is over or patience runs out. Act tells a new game by its id, starts afresh through Begin, and
 * leads to Draw or, when mind_ picks a choice, to Move. Both reckon waiting from last_, the time
 * of the latest move.
 */
#include "tests/player/hand.h"

#include <utility>

#include "core/preferences.h"
#include "engine/app.h"
#include "engine/engine.h"
#include "engine/input.h"
#include "game/probe.h"
#include "game/rules/outlook.h"
#include "tests/player/sight.h"

namespace player {
namespace {

using QV::Policy::kFrame;
constexpr double kPause = 1;  // second that is no waiting yet

}  // namespace

void Hand::Begin() {
  playing_ = game_->id();
  attempt_ = {};
  mind_.Begin();
  last_ = 0;
  down_ = false;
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
  Look_Around(*game_);
  if (game_->jj2_row.Mechanic == QV::Policy::JJ2Ladder::Mechanic::T77) return Draw();
  const auto outlook = Look(*game_, mind_.known());
  if (down_ && !(outlook && outlook->hold)) engine::Input::Release(kFinger), down_ = false;
  if (!outlook) return;
  if (game_->timeLimit) outlook->time = game_->countdown;
  if (const auto choice = mind_.Moves(*outlook, attempt_.seconds)) Move(*outlook, *choice);
}

void Hand::Draw() {
  finger_.Act(*game_);
  if (finger_.moves()) last_ = attempt_.seconds;
  if (attempt_.seconds > last_ + kPause) attempt_.waiting += kFrame;
}

void Hand::Move(const Outlook& outlook, int choice) {
  const auto& choices = outlook.choices;
  // A move while the finger is down lifts it, and counts as a tap as well.
  if (std::exchange(down_, !down_))
    engine::Input::Release(kFinger);
  else
    engine::Input::Press(kFinger, choices.empty() ? kThumb : QV::Pixel_Of({choices[choice].x, choices[choice].y}));
  attempt_.taps += 1;
  // A move at 6.5 s after one at 4 s adds 1.5 s.
  attempt_.waiting += std::max(0.0, attempt_.seconds - last_ - kPause);
  last_ = attempt_.seconds;
}

Hand::Attempt Hand::Play(double patience) {
  attempt_ = {};
  // The finished game may still be found until the new scene is there; unmarked, it would end this
  // attempt at once.
  if (const auto old = engine::FindAny<QV::DotGameManager>(); old && old->game_over) ended_ = old->id();
  for (double t = 0; t < patience && !attempt_.over; t += kFrame) {
    Act();
    engine::App::Frame(kFrame);
  }
  return attempt_;
}

}  // namespace player
