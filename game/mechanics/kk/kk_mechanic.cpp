// A level on four sides as it is played: which sides fire, how their dots fly and land, and how a volley is taken back.
#include "game/mechanics/kk/kk_mechanic.h"

#include <algorithm>

#include "core/reliability.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/mechanics/kk/rules/kk_queues.h"
#include "game/sticks.h"
#include "game/vibration_manager.h"

namespace QV {
namespace {

using Policy::KKQueues;

constexpr float kFullTurn = 6.2831855f;  // the ring takes an angle of 0 for none
constexpr float kShortestAdvance = 0.05f;
constexpr engine::Key kArrows[] = {engine::Key::Down, engine::Key::Left, engine::Key::Up, engine::Key::Right};

}  // namespace

void KKMechanic::Update() {
  if (!kk_level.Choose || !engine::Device::Get().development_build || game.qvP->reload_game_after_ad) return;
  const auto pressed = std::find_if(std::begin(kArrows), std::end(kArrows), engine::Input::KeyPressed);
  if (pressed == std::end(kArrows)) return;
  kk_key_queue = static_cast<int>(pressed - kArrows);
  game.Touched(true);
  kk_key_queue = -1;
}

// --- choosing

Press KKMechanic::Touched(const Tap& tap) {
  firing = KK_Volley_For(tap);
  return firing.empty() ? Press::Ignored : Press::Shot;
}

std::vector<int> KKMechanic::KK_Volley_For(const Tap& tap) const {
  const bool flying = std::any_of(kk_in_flight.begin(), kk_in_flight.end(), [](const Dot& dot) { return bool(dot); });
  if (!kk_level.Choose) return flying ? std::vector<int>() : KKQueues::NextVolley(kk_level, KK_Fired());
  std::array<bool, 4> waiting;
  for (int side = 0; side < 4; ++side) waiting[side] = !kk_queues[side].empty();
  const int side = KKQueues::Pick(Side_Meant(tap), waiting);
  if (side < 0 || kk_in_flight[side]) return {};
  return {side};
}

int KKMechanic::Side_Meant(const Tap& tap) const {
  if (kk_key_queue >= 0) return kk_key_queue;
  if (tap.keyboard || !tap.pointer) return 0;
  const engine::Vec3 hub = game.camera_obj->WorldToScreen(game.centre_dot->world_position());
  return KKQueues::Area(tap.pointer->x, tap.pointer->y, hub.x, hub.y, engine::Screen::width(),
                        engine::Screen::height());
}

// --- firing and landing

void KKMechanic::Fire(const Tap&) {
  engine::Guard("DotGameManager.KK_Fire", [&] {
    game.Shot_Audio();
    game.qvP->qv_vibration_manager->Dot_Shot();
    game.Apply_Tap_Modifiers();
    game.Hide_First_Hint();
    game.Capture_Pre_Shot_State();
    for (int side = 0; side < 4; ++side) kk_volley_counts[side] = static_cast<int>(kk_queues[side].size());
    kk_volley.clear();
    kk_volley_pending = 0;
    kk_volley_id += 1;
    const float seconds = Next_Flight_Seconds();
    for (const int side : firing) Send(side, seconds);

    const Sides fired = KK_Fired();
    for (int side = 0; side < 4; ++side)
      if (!kk_level.Choose || side == firing.front())
        KK_Advance_Queue(side, std::max(seconds, kShortestAdvance), fired);
  });
}

float KKMechanic::Next_Flight_Seconds() {
  if (kk_level.ShotTimeAlt <= 0) return game.moveInTime;
  kk_pace_alt = !kk_pace_alt;
  return kk_pace_alt ? game.moveInTime : kk_level.ShotTimeAlt;
}

void KKMechanic::Send(int side, float seconds) {
  auto& queue = kk_queues[side];
  const Dot dot = queue.front();
  queue.erase(queue.begin());
  std::erase(game.dot_queue, dot);
  if (!dot) return;
  engine::Cancel(dot);
  if (kk_volley.empty()) game.Shot_Streak(dot);
  kk_volley.push_back(dot);
  kk_volley_pending += 1;
  kk_in_flight[side] = game.last_shot_dot = dot;
  engine::Tween::Move(dot, Entry(side), seconds).Then([this, dot, side, volley = kk_volley_id] {
    engine::Guard("DotGameManager.KK_Dot_Arrived", [&] { KK_Dot_Arrived(dot, side, volley); });
  });
}

void KKMechanic::KK_Dot_Arrived(const Dot& dot, int side, int volley) {
  kk_in_flight[side] = {};
  if (game.game_over) return;
  game.dot_line_manager->AddDot(dot, true);
  const float angle = static_cast<float>(KKQueues::EntryDegrees(side)) * engine::kDegrees;
  game.dot_rotation_manager->Add_Sprite_To_Rotation(dot, false, angle > 0 ? angle : kFullTurn);
  game.Dot_Landed(dot, std::exchange(kk_volley_felt, volley) != volley);
}

void KKMechanic::Counted(const Dot& dot) {
  if (In_Volley(dot)) kk_volley_pending -= 1;
}

void KKMechanic::KK_Advance_Queue(int side, float seconds, const Sides& fired) {
  for (std::size_t i = 0; i < kk_queues[side].size(); ++i) {
    const Dot& dot = kk_queues[side][i];
    engine::Cancel(dot);
    if (dot) engine::Tween::Move(dot, KK_Queue_Position(side, static_cast<int>(i), fired), seconds);
  }
}

// --- after a contact

bool KKMechanic::In_Volley(const Dot& dot) const {
  return std::find(kk_volley.begin(), kk_volley.end(), dot) != kk_volley.end();
}

void KKMechanic::Collided(engine::Object& a, engine::Object& b) {
  const bool own = In_Volley(a), other = In_Volley(b);
  kk_retry_ready = kk_volley_pending > 0 && (own || other);
  if (own)
    game.last_shot_dot = a, game.collided_last_dot = b;
  else if (other)
    game.last_shot_dot = b, game.collided_last_dot = a;
  Clean_Up();
}

// The last volley goes back to its queues, and so does what an earlier tap had sent and had not landed yet. All that
// has landed before counts.
void KKMechanic::Retry() {
  auto& ring = *game.dot_rotation_manager;
  Sides counts = kk_volley_counts;
  for (int side = 0; side < 4; ++side) {
    if (!kk_in_flight[side] || In_Volley(kk_in_flight[side])) continue;
    counts[side] += 1;
    kk_volley.push_back(kk_in_flight[side]);
  }
  for (const Dot& dot : kk_volley) {
    ring.Take_Back(dot);
    engine::Destroy(dot);
  }
  kk_volley.clear();
  game.Cut_Shot_Streak();
  game.Restore_Pre_Shot_State();
  ring.Reset_KK_Blank_Scales();
  KK_Clear_Queues();
  Create_KK_Queues(counts);
  kk_volley_pending = 0;
  kk_retry_ready = false;
  game.totalDots = static_cast<int>(game.dot_queue.size());
  game.Resume_Play();
  Start_Pulse();
}

}  // namespace QV
