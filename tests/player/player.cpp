/*
 * Plays a level by touch, one Act per frame. Each step looks at the board, lifts a finger that is
 * due, notes whether an attempt has ended or begun, and asks the skill for a moment; Decide turns
 * that into a frame, human error included, and Tap presses once it comes. Skills count in frames
 * from now and hands in seconds, so times are converted with kFrame on the way. Begin has to come
 * first in an attempt: it picks the skill and restarts the frame count that due_ and last_tap_
 * refer to.
 */
#include "tests/player/player.h"

#include <cmath>
#include <utility>

#include "core/preferences.h"
#include "engine/app.h"
#include "engine/input.h"
#include "engine/interface.h"
#include "engine/object.h"
#include "engine/time.h"
#include "game/dot_game_manager.h"
#include "game/rules/outlook.h"
#include "tests/player/look.h"
#include "tests/player/sight.h"

namespace player {
namespace {

using QV::Policy::kFrame;
constexpr int kFirstLook = 30;         // frames in which it may still wait for what comes out from behind the rest
constexpr double kFirstTap = 0.46;     // seconds that a board has stood
constexpr double kReactionFrames = 9;  // frames; what is nearer than this can't be changed any more

}  // namespace

// Without taps it gives 0, so the starting 1e9 never gets out.
double Attempt::Window() const {
  double least = 1e9;
  for (const Tap& tap : taps) least = std::min(least, tap.window);
  return taps.empty() ? 0 : least;
}

double Attempt::Wait() const {
  double most = 0;
  for (const Tap& tap : taps) most = std::max(most, tap.wait);
  return most;
}

// Frames, not seconds: half as much again as an even share of the clock. With 60 seconds for 10
// dots that is 9 seconds' worth. A negative clock gives the upper limit.
double Patience(const QV::GameProbe& board) {
  constexpr double kEnough = 4000, kShares = 1.5;
  return board.clock < 0 ? kEnough : std::min(kEnough, kShares * board.clock / kFrame / std::max(1, board.left));
}

std::unique_ptr<Skill> Skill_For(std::string_view mechanic) {
  if (mechanic == "JJ" || mechanic == "KK") return Ring_Skill();
  if (mechanic == "PP") return Stick_Skill();
  if (mechanic == "WW") return Volley_Skill();
  if (mechanic == "YV") return Lane_Skill();
  if (mechanic == "VV") return Gear_Skill();
  if (mechanic == "T77") return Drawing_Skill();
  if (mechanic == "GV" || mechanic == "EK" || mechanic == "ZE") return Outlook_Skill();
  return nullptr;
}

void Player::Begin(const QV::GameProbe& board) {
  const std::string level = board.mechanic + " " + std::to_string(board.level);
  // The skill survives while mechanic and level stay the same, so what it has learnt serves the
  // next attempt.
  if (std::exchange(level_, level) != level) skill_ = Skill_For(board.mechanic);
  if (skill_) skill_->Begin();
  frame_ = 0;
  attempt_ = {};
  aim_.reset();
  last_tap_ = -1000, waiting_since_ = 0;
  playing_ = board.attempt;
}

namespace {

// Nobody avoids what they have never seen.
QV::GameProbe Look_At_Board() {
  auto board = QV::Probe();
  static engine::Ref<QV::DotGameManager> game;
  if (!game) game = engine::FindAny<QV::DotGameManager>();
  if (!game || board.over) return board;
  Look_Around(*game);
  for (const engine::Object* piece : game->dot_parent->children())
    if (piece->active_self() && !Noticed(*piece))
      std::erase_if(board.dots, [&](const auto& dot) {
        // Only dots on the ring are struck out; waiting ones stay in the list even if unnoticed.
        return dot.id == piece->id() && dot.where == QV::GameProbe::Where::Turning;
      });
  return board;
}

}  // namespace

void Player::Act() {
  const auto board = Look_At_Board();
  if (lift_ >= 0 && frame_ >= lift_) {
    engine::Input::Release(kFinger);
    lift_ = -1;
  }
  // ended_ makes the end count once, and keeps the player still until the board shows another
  // attempt number.
  if (board.over && board.attempt == playing_ && playing_ != ended_) {
    attempt_.over = true;
    attempt_.passed = board.passed;
    ended_ = playing_;
    if (skill_) skill_->Ended(board.passed);
  }
  if (board.over || board.attempt == ended_ || board.dots.empty()) return;
  if (board.attempt != playing_) Begin(board);
  attempt_.seconds += kFrame;
  ++frame_;
  if (!skill_) return;
  skill_->See(board);
  auto& game = *engine::FindAny<QV::DotGameManager>();
  if (engine::Time::now() - game.plays_since < kFirstTap) return;
  if (frame_ < kFirstLook && !Look_Around(game).empty()) return;
  // A surprise may change an aim that is 10 frames off, but not one that is 9 off: that tap goes
  // through as planned.
  if (!aim_ || (skill_->surprised() && due_ - frame_ > kReactionFrames)) Decide(board);
  if (aim_ && frame_ >= due_) Tap();
}

void Player::Decide(const QV::GameProbe& board) {
  aim_.reset();
  const double margin = std::max(hands_.care, hands_.slip + 0.015) / kFrame;
  aim_ = skill_->Next(board, margin);
  if (!aim_) return;
  double miss = std::normal_distribution<double>(0, 1)(random_) * hands_.scatter;
  miss += random_() % 2 ? hands_.slip : -hands_.slip;
  // The gap since the last tap is rounded up, so it never falls short of what the hand needs. A
  // moment already past is tapped in this same frame.
  due_ =
      std::max<double>(frame_ + std::round(aim_->at + miss / kFrame), last_tap_ + std::ceil(hands_.between / kFrame));
}

// Nobody taps what they do not see.
void Player::Tap() {
  // Dropping the aim makes the next frame decide anew, while waiting_since_ stays, so the wait
  // goes on counting.
  if (aim_->touch && !Can_Be_Tapped(*engine::FindAny<QV::DotGameManager>(), *aim_->touch)) return aim_.reset();
  engine::Input::Press(kFinger, Place_Of_Touch());
  lift_ = frame_ + std::max(1.0, aim_->hold);
  attempt_.taps.push_back({aim_->window * kFrame, (frame_ - waiting_since_) * kFrame});
  skill_->Tapped(*aim_);
  last_tap_ = waiting_since_ = frame_;
  aim_.reset();
}

engine::Vec2 Player::Place_Of_Touch() {
  if (!aim_->touch) return kThumb;
  // The finger lands at exactly this distance, in a random direction. Its own generator keeps
  // these draws from shifting those of the timing.
  const float reach = hands_.stray * engine::Screen::pixels_per_unit();
  const auto angle = std::uniform_real_distribution<float>(0, 2 * engine::kPi)(finger_);
  return QV::Pixel_Of(*aim_->touch) + engine::Vec2{std::cos(angle), std::sin(angle)} * reach;
}

// Patience is game time, counted in frames. When it runs out first, the result comes back with
// over still false.
Attempt Player::Play(double patience) {
  attempt_ = {};
  for (double t = 0; t < patience && !attempt_.over; t += kFrame) {
    Act();
    engine::App::Frame(kFrame);
  }
  return attempt_;
}

}  // namespace player
