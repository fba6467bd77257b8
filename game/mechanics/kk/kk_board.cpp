// The board of a level on four sides: its ring and blanks, the queues around it, the camera that must show them all.
#include <algorithm>
#include <cmath>

#include "core/reliability.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/mechanics/kk/kk_mechanic.h"
#include "game/mechanics/kk/rules/kk_queues.h"
#include "game/mechanics/row.h"
#include "game/sticks.h"

namespace QV {
namespace {

using Policy::KKDifficulty, Policy::KKQueues;

constexpr float kFullTurn = 6.2831855f;
constexpr float kUsualScale = 0.1f;
constexpr float kSwell = 1.4f, kSwellSeconds = 0.25f;

}  // namespace

void KKMechanic::Prepare(int source) {
  kk_level = Policy::KKLadder::For(source);
  if (!game.KK_Queue_Gaps()) kk_level.Slots = {};
  Take_Ring_Row(game, kk_level);
  game.totalDots = kk_level.Dots();
  for (int side = 0; side < 4; ++side) kk_queue_total[side] = kk_level.QueueCount(side);
  kk_dot_scale = static_cast<float>(KKDifficulty::BaseScale(kk_level));
  kk_gap = KKQueues::GapFor(kk_level);
}

void KKMechanic::Build(bool /*retrying*/) {
  game.Start_Rings();
  KK_Fit_Camera();
  Create_KK_Queues(kk_queue_total);
  std::vector<float> scales;
  for (std::size_t i = 0; i < kk_level.BlankAngles.size(); ++i)
    scales.push_back(kk_dot_scale * static_cast<float>(KKDifficulty::BlankSize(kk_level, static_cast<int>(i))));
  game.dot_rotation_manager->Add_KK_Blanks(kk_level.BlankAngles, scales);
  game.Start_Pulses();
  Start_Pulse();
  game.KK_Show_Choose_Symbol(kk_level.Choose);
}

void KKMechanic::KK_Fit_Camera() {
  engine::Guard("DotGameManager.KK_Fit_Camera", [&] {
    auto& camera = *game.camera_obj;
    const engine::Vec3 hub = game.centre_dot->world_position();
    const float size = KKQueues::FitSize(
        game.camera_home_size, camera.aspect(), hub.x - camera.object().position().x, hub.y - game.camera_home_y,
        game.radius, kk_gap, static_cast<float>(KKDifficulty::LargestQueuedRadius(kk_level)),
        kk_queue_total[1] > 0 || kk_queue_total[3] > 0, kk_queue_total[2] > 0, kk_queue_total[0] > 0);
    game.Widen_View(size);
  });
}

// --- the queues

KKMechanic::Sides KKMechanic::KK_Fired() const {
  Sides fired;
  for (int side = 0; side < 4; ++side)
    fired[side] = std::max(0, kk_queue_total[side] - static_cast<int>(kk_queues[side].size()));
  return fired;
}

engine::Vec3 KKMechanic::Entry(int side) const {
  const float radius = game.dot_rotation_manager->radius;
  return game.centre_dot->world_position() +
         engine::Vec3(static_cast<float>(KKQueues::DirX(side)), static_cast<float>(KKQueues::DirY(side))) * radius;
}

engine::Vec3 KKMechanic::KK_Queue_Position(int side, int place, const Sides& fired) const {
  const int back = KKQueues::SlotsBack(kk_level, side, place + fired[side], fired);
  return Entry(side) +
         engine::Vec3(static_cast<float>(KKQueues::DirX(side)), static_cast<float>(KKQueues::DirY(side))) *
             KKQueues::Offset(kk_gap, back);
}

// The side whose last dot stands furthest back.
int KKMechanic::Last_Side(const Sides& counts, const Sides& fired) const {
  int furthest = -1, found = -1;
  for (int side = 0; side < 4; ++side) {
    if (counts[side] <= 0) continue;
    const int back = KKQueues::SlotsBack(kk_level, side, kk_queue_total[side] - 1, fired);
    if (back > furthest) furthest = back, found = side;
  }
  return found;
}

void KKMechanic::Create_KK_Queues(const Sides& counts) {
  engine::Guard("DotGameManager.Create_KK_Queues", [&] {
    Sides fired;
    for (int side = 0; side < 4; ++side) fired[side] = kk_queue_total[side] - counts[side];
    const int last_side = Last_Side(counts, fired);
    for (int side = 0; side < 4; ++side) {
      for (int i = 0; i < counts[side]; ++i) {
        const int number = counts[side] - i;
        engine::Object& dot =
            game.Queue_Dot(KK_Queue_Position(side, i, fired), number, side == last_side && number == 1);
        dot.set_scale(kk_dot_scale * static_cast<float>(KKDifficulty::QueuedSize(kk_level, side, i + fired[side])));
        kk_queues[side].emplace_back(dot);
      }
      kk_in_flight[side] = {};
    }
  });
}

void KKMechanic::KK_Clear_Queues() {
  game.Clear_Queue();
  for (auto& queue : kk_queues) queue.clear();
  kk_in_flight = {};
}

// --- blanks that swell and shrink

void KKMechanic::Start_Pulse() {
  Clean_Up();
  kk_pulse_swollen = false;
  if (kk_level.PulseEvery > 0) game.Repeat("Pulse_KK_Blanks", kk_level.PulseEvery, [this] { Pulse_KK_Blanks(); });
}

void KKMechanic::Clean_Up() { game.CancelTimer("Pulse_KK_Blanks"); }

void KKMechanic::Pulse_KK_Blanks() {
  if (game.game_over) return;
  engine::Guard("DotGameManager.Pulse_KK_Blanks", [&] {
    kk_pulse_swollen = !kk_pulse_swollen;
    game.dot_rotation_manager->Pulse_KK_Blanks(kk_pulse_swollen);
  });
}

void DotRotationManager::Add_KK_Blanks(const std::vector<float>& degrees, const std::vector<float>& scales) {
  for (std::size_t i = 0; i < degrees.size(); ++i) {
    const float wrapped = (degrees[i] - 360 * std::floor(degrees[i] / 360)) * engine::kDegrees;
    const float angle = wrapped > 0 ? wrapped : kFullTurn;
    const float scale = i < scales.size() && scales[i] > 0 ? scales[i] : kUsualScale;
    auto& blank =
        dot_game_manager->Make_Dot("Dot_Blank", CalculateNewPosition(object().world_position(), angle, radius));
    blank.set_scale(scale);
    Add_Sprite_To_Rotation(blank, false, angle);
    dot_line_manager->AddDot(blank, false);
    blank_dots.emplace_back(blank);
    kk_blanks.emplace_back(blank);
    kk_blank_base.push_back(scale);
  }
}

void DotRotationManager::Pulse_KK_Blanks(bool swell) {
  for (std::size_t i = 0; i < kk_blanks.size(); ++i) {
    engine::Cancel(kk_blanks[i]);
    if (kk_blanks[i]) engine::Tween::Scale(kk_blanks[i], kk_blank_base[i] * (swell ? kSwell : 1), kSwellSeconds);
  }
}

void DotRotationManager::Reset_KK_Blank_Scales() {
  for (std::size_t i = 0; i < kk_blanks.size(); ++i) {
    engine::Cancel(kk_blanks[i]);
    if (kk_blanks[i]) kk_blanks[i]->set_scale(kk_blank_base[i]);
  }
}

}  // namespace QV
