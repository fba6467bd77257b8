// A failed shot taken back: the level goes on as if it had never been fired.
#include <algorithm>

#include "core/preferences.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/outcome/camera_shake_manager.h"
#include "game/outcome/dot_light_dark_manager.h"
#include "game/outcome/highlight_overlap.h"
#include "game/outcome/zoom_to_dot.h"

namespace QV {
namespace {

constexpr float kClassicCardSeconds = 4, kCardSeconds = 3;

}  // namespace

void DotGameManager::Retry_Last_Dot() {
  const bool restored = Restore_Pre_Shot_Queue();
  if (!restored) Build_Queue_Anew();
  if (!Restore_Pre_Shot_State())
    qvP->Debug("DotGameManager - Retry_Last_Dot: no pre-shot snapshot, resuming from the collision position instead.");
  Return_Dropping_Blanks();
  retry_last_dot = true;
  Resume_Play(std::exchange(sticky_retry_label, false) ? "LAST SHOT" : "RETRY LAST SHOT!");
}

// Without a memory of the shot it is replaced: a fresh queue of what is left.
void DotGameManager::Build_Queue_Anew() {
  if (last_shot_dot) dot_rotation_manager->Take_Back(last_shot_dot);
  engine::Destroy(last_shot_dot);
  Clear_Queue();
  totalDots = retry_dots_remaining = std::max(retry_dots_remaining, 1);
  Create_Dot_Queue(totalDots);
}

void DotGameManager::Resume_Play(std::string_view card) {
  engine::Cancel(std::exchange(fail_cut_id, -1));
  fail_started_at = fail_cut_due_at = fail_cut_remaining = -1;
  fail_offer_shown = continue_offer_pending = false;
  Stop_Overlap_Flash();
  highlight_overlap->Hide();
  for (auto& dot : collided_pair) {
    if (const auto collider = dot ? dot->find<engine::CircleCollider>() : nullptr) collider->set_enabled(true);
    dot = {};
  }
  Take_Verdict_Back();
  Setup_Logo_Colors();
  board_colours->Set_Mode();
  Bring_Camera_Home();

  game_over = able_to_speed_up = close_shot_fail = user_touching = false;
  qvP->last_level_failed = qvP->level_failed = qvP->level_passed = false;
  last_overlap_severity = 1;
  pp_landings_pending = 0;
  mechanic->Restart();
  touch_available = true;
  Set_Instruction_Card(card, classicMode() ? kClassicCardSeconds : kCardSeconds, false);
  retry_last_dot = false;
  retry_dots_remaining = 0;
}

void DotGameManager::Bring_Camera_Home() {
  zoom_to_dot->set_enabled(false);
  camera_shake_manager->set_enabled(false);
  engine::Object& eye = camera_obj->object();
  engine::Cancel(eye);
  eye.set_position({0, camera_home_y, -10});
  camera_obj->size = camera_home_size;
  progress_lean_snap = true;
}

// Not in the game yet: the last shot for a rewarded ad.
void DotGameManager::Evaluate_Rewarded_Continue(bool /*close_shot*/) {
  continue_offer_pending = qvP->declined_continue_this_fail = false;
}
bool DotGameManager::Rewarded_Continue_Possible() { return false; }
bool DotGameManager::Continue_Test_Mode() { return false; }
void DotGameManager::Watch_Ad_To_Continue() {}
void DotGameManager::Decline_Rewarded_Continue() {}

}  // namespace QV
