// A climb as it is played: taps, steps of the flight, what it meets, and the way back after a fail.
#include "game/mechanics/gear/gear_mechanic.h"

#include <algorithm>

#include "base/numbers.h"
#include "core/audio_manager.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/stored.h"
#include "core/vibration_manager.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/outcome/game_hud.h"
#include "game/outcome/outcome.h"
#include "game/pulse.h"
#include "game/rules/core_feel.h"

namespace QV {
namespace {

using Policy::GearBoard, Policy::GearLadder;
using Event = Policy::GearFlight::Event;

constexpr float kOwnSize = 0.1f, kSwollen = 0.14f, kSwellSeconds = 0.2f;
constexpr double kRewind = 1;  // seconds that a retry takes back
constexpr double kLowestWait = GearBoard::kOrbit + GearBoard::kDot + 0.1;

// The mark of a contact lies in the piece that was met, and must not show beyond its end.
float Contact_Scale(GearLadder::Kind kind) {
  const float half = kind == GearLadder::Kind::Bar ? 0.12f : kind == GearLadder::Kind::Ring ? 0.1f : 0.09f;
  return 0.9f * half / DotGameManager::kDotRadius;
}

}  // namespace

// --- taps

Press GearMechanic::Touched(const Tap&) {
  return gear_dot && (!gear_flight.Riding || gear_flight.Gear < gear_board->Last()) ? Press::Shot : Press::Ignored;
}

int GearMechanic::shots_left() const { return game.totalDots; }

void GearMechanic::Fire(const Tap&) {
  engine::Guard("DotGameManager.Gear_Fire", [&] {
    game.touch_available = true;
    gear_hold = false;
    game.Shot_Audio();
    game.qvP->qv_vibration_manager->Dot_Shot();
    game.Hide_First_Hint();
    if (gear_flight.Riding) {
      game.last_shot_dot = gear_dot;
      game.Shot_Streak(gear_dot);
    }
    gear_tap_pending = true;
  });
}

void GearMechanic::Light_Touch() {
  if (!game.Core_Feel().ClassicDotFeel) game.qvP->qv_vibration_manager->Light_Vibrate();
}

// --- the flight

void GearMechanic::Update() {
  engine::GuardOnce("DotGameManager.Gear_Update", update_reported, [this] {
    gear_hold ? gear_bank.Empty() : gear_bank.Add(QVFrameSmooth::Rotation_Dt(game.qvP));
    while (gear_bank.Take())
      if (!Step()) return Paint();  // on the ground that the end has coloured
    Gear_Track();
    Gear_Camera(false);
  });
}

bool GearMechanic::Step() {
  if (std::exchange(gear_tap_pending, false)) gear_flight.Tap(*gear_board, gear_clock);
  const Event event = gear_flight.Step(*gear_board, gear_clock, gear_bank.step);
  gear_clock += gear_bank.step;
  switch (event) {
    case Event::None:
      break;
    case Event::Joined:
      engine::Guard("DotGameManager.Gear_Joined", [this] { Gear_Joined(); });
      break;
    case Event::Switched:
      engine::Guard("DotGameManager.Gear_Switched", [this] { Gear_Switched(); });
      break;
    case Event::Star:
      engine::Guard("DotGameManager.Gear_Star_Taken", [this] { Gear_Star_Taken(); });
      break;
    case Event::Hit:
    case Event::Fell:
      Gear_Track();
      game.Dots_Collided(*gear_dot, Gear_Struck());
      return false;
  }
  Gear_Progress();
  return true;
}

void GearMechanic::Gear_Joined() {
  if (!game.Core_Feel().ClassicDotFeel) game.Run(game.Land_Feedback_After_Physics_Step());
  if (gear_flight.Gear != gear_board->Last() || gear_dot_info) return;
  game.dot_rotation_manager->Add_Sprite_To_Rotation(gear_dot, false);
  gear_dot_info = game.dot_rotation_manager->Get_Dot_Info(gear_dot);
}

void GearMechanic::Gear_Switched() {
  Light_Touch();
  engine::Cancel(gear_dot);
  gear_dot->set_scale(kSwollen);
  engine::Tween::Scale(gear_dot, {kOwnSize, kOwnSize, kOwnSize}, kSwellSeconds).Ease(engine::Ease::OutBack);
}

void GearMechanic::Gear_Star_Taken() {
  Light_Touch();
  if (game.qvP->qv_audio_manager) game.qvP->qv_audio_manager->Play_Dot_Landed(1);
}

// What the player's dot collides with: a spoke's dot, or the mark of the place where it was stopped.
engine::Object& GearMechanic::Gear_Struck() {
  const int part = gear_flight.HitPart, item = gear_flight.HitItem;
  if (part >= 0 && gear_board->IsGear(part)) return *gear_parts[static_cast<std::size_t>(part)].gear_items[item];
  engine::Guard("DotGameManager.Gear_Struck", [&] {
    GearBoard::Point at = gear_flight.Position(*gear_board, gear_clock);
    if (part < 0) {
      at.y = std::min(at.y, gear_flight.FallLine());
      return Show_Contact(at, Contact_Scale(GearLadder::Kind::Ring), gear_flight.Mark);
    }
    const Part& met = gear_board->Parts()[part];
    Show_Contact(gear_board->Contact(part, item, gear_clock, at.x, at.y), Contact_Scale(met.Kind), met.Marks[item]);
  });
  return *gear_contact;
}

void GearMechanic::Show_Contact(GearBoard::Point at, float scale, int mark) {
  gear_contact->set_world_position(World(at));
  gear_contact->set_scale(scale);
  const auto disc = gear_contact->find<engine::Sprite>();
  gear_contact_mark = mark;
  disc->sorting_order = -1;
  disc->set_enabled(true);
  if (const auto ball = gear_contact->find<engine::Ball>()) ball->casts_shadow = false;  // the piece has its own
}

// --- counting

void GearMechanic::Gear_Progress() {
  for (const int passed = gear_board->Score(gear_flight.Highest); gear_booked < passed; ++gear_booked) {
    game.qvP->dots_shot += 1;
    game.Dot_Landed(gear_dot, false);
  }
}

void GearMechanic::Counted(const Dot&) {
  Gear_Show_Medal();
  game.hud->Take_Instruction_Card_Away();  // what comes next comes down behind it
}

int GearMechanic::Gear_Stars_Taken() const {
  int taken = 0;
  for (int p = 0; p < gear_board->Count(); ++p) taken += gear_board->IsStar(p) && gear_flight.HasTaken(p);
  return taken;
}

void GearMechanic::Passed() {
  engine::Guard("DotGameManager.Gear_Bank_Stars", [this] { Gear_Bank_Stars(); });
}

// The best of each level, and the sum of all bests.
void GearMechanic::Gear_Bank_Stars() {
  if (gear_level->Stars() == 0 || game.qvP->Whose_Attempt() == Whose::Round) return;
  constexpr StoredEach<int> kBest{"vv_stars_level_"};
  constexpr Stored<int> kAll{"vv_stars_total"};
  const std::string level = Policy::Text(game.qvP->Attempt_Level());
  const int taken = Gear_Stars_Taken(), best = kBest.Get(level);
  if (taken <= best) return;
  kBest.Set(level, taken);
  kAll.Raise(taken - best);
  kAll.Save();
}

// --- after a contact

void GearMechanic::Collided(engine::Object& a, engine::Object& b) {
  gear_retry_ready = gear_dot == &a || gear_dot == &b;
  if (!gear_retry_ready) return;
  game.qvP->dots_shot += 1;  // at what comes next, and missed
  game.last_shot_dot = gear_dot;
  game.collided_last_dot = gear_dot == &a ? b : a;
}

// Below the obstacle that stopped it, or the next one after a fall; further down where there is no room to wait.
double GearMechanic::Gear_Resume_Point() const {
  const GearBoard& board = *gear_board;
  const auto scores = [&](int p) { return GearLadder::Scores(board.Parts()[p]); };
  int part = gear_flight.HitPart;
  if (part < 0 || board.IsPickup(part)) {
    part = 1;
    while (part < board.Last() && !(scores(part) && board.Y(part) - board.SlotExtent(part) > gear_flight.Y)) ++part;
  }
  while (part >= 1 && board.Parts()[part].Beside) --part;
  while (part >= 2 && !board.CanWaitBelow(part)) {
    int below = part - 1;
    while (below >= 1 && !scores(below)) --below;
    if (below < 1) break;
    part = below;
  }
  return std::max(kLowestWait, board.HoverBelow(part));
}

void GearMechanic::Retry() {
  gear_flight.WaitAt(Gear_Resume_Point());
  gear_flight.GiveBackSwitches(*gear_board);  // what it fell back onto may have no piece of the new colour
  gear_clock = std::max(0.0, gear_clock - kRewind);
  gear_hold = true;
  gear_tap_pending = gear_retry_ready = false;
  gear_bank.Empty();
  gear_contact->find<engine::Sprite>()->set_enabled(false);
  game.Cut_Shot_Streak();
  engine::Cancel(gear_dot);
  gear_dot->set_scale(kOwnSize);
  gear_booked = gear_board->Score(gear_flight.Highest);
  game.totalDots = gear_level->Hops() - gear_booked;
  Gear_Show_Medal();
  game.outcome->Resume_Play("TAP TO CARRY ON!");
  Gear_Track();
  Gear_Camera(true);
}

}  // namespace QV
