#include "core/theme.h"
#include "engine/contacts.h"
#include "game/dot_game_manager.h"
#include "game/outcome/highlight_overlap.h"
#include "game/outcome/zoom_to_dot.h"
#include "game/pulse.h"
#include "telemetry/journey_funnel.h"

namespace QV {
namespace {

constexpr float kCardSeconds = 3;

}  // namespace

void DotGameManager::Retry_Last_Dot() {}

void DotGameManager::Resume_Play(std::string_view card) {
  engine::Cancel(std::exchange(fail_cut_id, -1));
  Stop_Overlap_Flash();
  if (highlight_overlap) highlight_overlap->visible = false;
  for (auto& dot : collided_pair) {
    if (const auto collider = dot ? dot->find<engine::CircleCollider>() : nullptr) collider->set_enabled(true);
    dot = {};
  }
  camera_obj->background = Theme::Ground(qvP->dark_mode);
  if (!qvP->jj_plus_mode) Show_Level_On_Hub();
  if (!qvP->jump_mode) centre_label_2->style.size = centre_label_2_home_size;
  Setup_Logo_Colors();

  game_over = able_to_speed_up = close_shot_fail = user_touching = false;
  qvP->last_level_failed = qvP->level_failed = qvP->level_passed = false;
  last_overlap_severity = 1;
  pp_landings_pending = 0;
  centreRythmicPulse1->game_over = false;
  centreRythmicPulse1->dots_landed = totalDotsInitial - totalDots;

  if (zoom_to_dot) zoom_to_dot->set_enabled(false);
  camera_obj->object().set_position({0, camera_home_y, -10});
  camera_obj->size = camera_home_size;
  progress_lean_snap = true;

  Start_Ring();
  Start_Ring_Timers();
  touch_available = true;
  Set_Instruction_Card(card, kCardSeconds, false);
  retry_last_dot = false;
  retry_dots_remaining = 0;
  QVJourneyFunnel::Level_Attempt_Started(qvP);
  QVJourneyFunnel::Active_Attempt_Started(qvP);
}

bool DotGameManager::Rewarded_Continue_Possible() { return false; }
bool DotGameManager::Continue_Test_Mode() { return false; }
void DotGameManager::Watch_Ad_To_Continue() {}
void DotGameManager::Decline_Rewarded_Continue() {}

}  // namespace QV
