#include "game/classic_ring.h"

#include <algorithm>
#include <cmath>

#include "core/preferences.h"
#include "core/vibration_manager.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/outcome/game_hud.h"
#include "game/outcome/outcome.h"
#include "game/overlapping_ring.h"
#include "game/pulse.h"
#include "game/rules/dot_size.h"
#include "game/sticks.h"
#include "policy/rules/frame_pacing.h"

namespace QV {
namespace {

constexpr float kFirstFlightSeconds = 0.1f, kRetryCardSeconds = 4;
constexpr float kFastestRing = 250, kSlowestRing = 10;  // while holding for speed

}  // namespace

bool ClassicRing::Blanks_Come_From_Above() const { return game.addNewBlankOnTop || game.newBlankOnTimer; }

Manner ClassicRing::manner() const { return {.elevation = Blanks_Come_From_Above() ? Manner::kHigh : Manner::kLow}; }

void ClassicRing::Build(bool retrying) {
  for (const auto& act : Policy::ClassicTable::ActsOf(game.jj2_row.Source))
    if (game.totalDots <= act.left) act.patch.ApplyTo(game);
  game.Start_Rings();
  auto& ring = *game.dot_rotation_manager;
  ring.diviThru = game.diviThru;
  ring.dynamic_radius = game.dynamic_radius;
  if (game.dynamic_radius) {
    ring.radius_start = game.radius_start;
    ring.radius_end = game.radius_end;
  }
  if (!retrying) game.Create_Dot_Queue(game.totalDots);
  game.Start_Pulses(retrying);
  if (!retrying && Blanks_Come_From_Above()) game.Create_Blank_Top_Queue(game.totalDots);
  if (!retrying) ring.Add_Blank_Dots(game.blankDots);
  game.Start_Modifiers();
}

void ClassicRing::Update() {
  if (game.tapAndHoldForSpeed) Feed_By_Itself();
}

// The queue creeps up and lands by itself once the first tap has come; holding speeds the ring up.
void ClassicRing::Feed_By_Itself() {
  auto& ring = *game.dot_rotation_manager;
  const float scale = Policy::QVFramePacing::PerFrameScale(engine::Time::delta());
  const float bottom = game.centre_dot->world_position().y - ring.radius;
  if (game.first_touch)
    for (const auto& dot : game.dot_queue)
      if (dot) dot->set_y(dot->position().y + game.tapAndHoldForSpeed_move_time * scale);
  while (!game.dot_queue.empty() && game.dot_queue.front()->position().y >= bottom) {
    Arrived_By_Itself(game.Take_Queue_Head());
    if (game.totalDots <= 0) return game.outcome->Level_Passed();
  }
  ring.rot_speed = game.fingers.empty() ? std::max(ring.rot_speed - 0.5f * scale, kSlowestRing)
                                        : std::min(ring.rot_speed + 2 * scale, kFastestRing);
}

void ClassicRing::Arrived_By_Itself(Ref<engine::Object> dot) {
  auto& ring = *game.dot_rotation_manager;
  game.Shot_Audio();
  game.qvP->qv_vibration_manager->Medium_Vibrate();
  game.dot_line_manager->AddDot(dot, true);
  ring.Add_Sprite_To_Rotation(dot, true);
  game.last_shot_dot = dot;
  game.qvP->dots_shot += 1;
  game.qvP->dots_landed += 1;
  game.totalDots -= 1;
  if (game.totalDots > 0 && game.changeDirectionOnHoldEnter) ring.normalDirection = !ring.normalDirection;
}

// A dot that meets another as it lands counts at once there: it is still to land. One that has not landed is queued.
void ClassicRing::Collided(engine::Object& a, engine::Object& b) {
  for (const auto& shot : game.shots) {  // the later shot of the two is the one that struck
    if (shot.dot == &a) game.last_shot_dot = a, game.collided_last_dot = b;
    if (shot.dot == &b) game.last_shot_dot = b, game.collided_last_dot = a;
  }
  if (!game.tapAndHoldForSpeed) return;
  if (game.last_shot_dot == &a || game.last_shot_dot == &b)
    game.totalDots += 1, game.qvP->dots_landed -= 1;
  else
    game.last_shot_dot = {};
}

void ClassicRing::Fire(const Tap&) {
  game.touch_available = false;
  game.Shot_Audio();
  game.qvP->qv_vibration_manager->Dot_Shot();
  game.Apply_Tap_Modifiers();
  if (!game.tapAndHoldForSpeed) {
    const auto dot = game.Take_Queue_Head();
    if (!dot) return;
    Shoot(dot);
  }
  if (game.addNewBlankOnTop) game.Add_New_Blank_On_Top();
}

void ClassicRing::Shoot(Ref<engine::Object> dot) {
  if (game.moveInSpeedChanges) {
    game.moveInTime = game.moveInSpeedChanged ? game.moveInTime2 : kFirstFlightSeconds;
    game.moveInSpeedChanged = !game.moveInSpeedChanged;
  }
  game.Hide_First_Hint();
  game.last_shot_dot = dot;
  game.Capture_Pre_Shot_State();
  game.Capture_Pre_Shot_Queue(dot);
  engine::Cancel(dot);
  game.Shot_Streak(dot);
  const float bottom = game.centre_dot->world_position().y - game.dot_rotation_manager->radius;
  engine::Tween::MoveLocalY(dot, bottom, game.moveInTime).Then([this, dot] { Landed(dot); });
  game.Move_Queue_Up();
}

void ClassicRing::Landed(Ref<engine::Object> dot) {
  game.dot_line_manager->AddDot(dot, true);
  game.dot_rotation_manager->Add_Sprite_To_Rotation(dot, true);
  game.Dot_Landed(dot);
}

void ClassicRing::Counted(const Ref<engine::Object>&) {
  const int left = game.totalDots - 1;
  for (const auto& act : Policy::ClassicTable::ActsOf(game.jj2_row.Source)) {
    if (act.left != left) continue;
    act.patch.ApplyTo(game);
    game.Start_Modifiers();
    game.hud->Set_Instruction_Card(act.card.text, act.card.remove_after, act.card.once_per_level);
  }
}

bool ClassicRing::Can_Retry() const { return game.last_shot_dot && game.collided_last_dot; }

// What has landed may still meet a neighbour as the ring's dots swell or its radius shrinks: it goes back as well.
void ClassicRing::Give_Back_What_Would_Meet() {
  auto& ring = *game.dot_rotation_manager;
  const float radius = game.dynamic_radius ? std::min(game.radius_start, game.radius_end) : ring.radius;
  std::vector<DotRotationManager::DotInfoPtr> stay;
  const auto reach = [&](const DotRotationManager::DotInfo& info) {
    const bool blank = std::ranges::find(ring.blank_dots, info.sprite) != ring.blank_dots.end();
    const float swell = blank              ? (game.expandBlanks ? Policy::kSwollenBlank : 1)
                        : game.expandNorms ? Policy::kSwollenDot
                                           : 1;
    return ring.Own_Radius(info.sprite) * swell;
  };
  for (const auto& info : ring.dots_circulating) {
    if (!info->sprite || info->ignore) continue;
    const auto shot = std::ranges::find(game.shots, info->sprite, &DotGameManager::ShotOut::dot);
    const auto meets = [&](const auto& other) {
      return 2 * radius * std::fabs(std::sin((info->angle - other->angle) / 2)) < reach(*info) + reach(*other);
    };
    if (shot != game.shots.end() && std::ranges::any_of(stay, meets))
      shot->landed = false;
    else
      stay.push_back(info);
  }
}

void ClassicRing::Retry() {
  Give_Back_What_Would_Meet();
  if (!game.Restore_Pre_Shot_Queue()) Build_Queue_Anew();
  if (!game.Restore_Pre_Shot_State())
    game.qvP->Debug(
        "DotGameManager - Retry_Last_Dot: no pre-shot snapshot, resuming from the collision position instead.");
  game.Return_Dropping_Blanks();
  game.retry_last_dot = true;
  game.outcome->Resume_Play("RETRY LAST SHOT!", kRetryCardSeconds);
}

// Without a memory of the shot it is replaced: a fresh queue of what is left.
void ClassicRing::Build_Queue_Anew() {
  if (game.last_shot_dot) game.dot_rotation_manager->Take_Back(game.last_shot_dot);
  engine::Destroy(game.last_shot_dot);
  game.Clear_Queue();
  game.totalDots = game.retry_dots_remaining = std::max(game.retry_dots_remaining, 1);
  game.Create_Dot_Queue(game.totalDots);
}

// The ring and its modifiers begin anew, its dots stay. The level's preparation puts another in this one's place.
void ClassicRing::Restart() { game.Create_Level(); }

}  // namespace QV
