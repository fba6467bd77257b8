// What makes classic levels harder while they are played: timers named by what they do.
#include "core/reliability.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/overlapping_ring.h"
#include "game/sticks.h"

namespace QV {
namespace {

constexpr float kSwell = 1.1f, kFadeSeconds = 0.2f;

}  // namespace

void DotGameManager::Start_Modifiers() {
  const auto tick = [this](bool on, const char* name, float period, void (DotGameManager::*act)()) {
    CancelTimer(name);
    if (on) Repeat(name, period, [this, act] { (this->*act)(); });
  };
  tick(newBlankOnTimer, "Add_Blank_Dot_Timer", newBlankTime, &DotGameManager::Add_Blank_Dot_Timer);
  tick(expandBlanks, "Expand_Blank_Dots", expandVary, &DotGameManager::Expand_Blank_Dots);
  tick(expandNorms, "Expand_Norm_Dots", expandNormVary, &DotGameManager::Expand_Norm_Dots);
  tick(fadeVaried, "Fade_In_Out_Cover", fadeVary, &DotGameManager::Fade_In_Out_Cover);
  if (overlappingCircle) Create_Overlapping_Circle();
}

void DotGameManager::Add_Blank_Dot_Timer() {
  if (!game_over) Add_New_Blank_On_Top();
}

void DotGameManager::Add_New_Blank_On_Top() {
  engine::Guard("DotGameManager.Add_New_Blank_On_Top", [&] {
    if (blank_top_dot_queue.empty() || !blank_top_dot_queue.front()) return;
    const auto blank = blank_top_dot_queue.front();
    blank_top_dot_queue.erase(blank_top_dot_queue.begin());
    blanks_dropping.push_back(blank);
    const float top = centre_dot->world_position().y + dot_rotation_manager->radius;
    engine::Cancel(blank);
    engine::Tween::MoveLocalY(blank, top, moveInTime).Then([this, blank] {
      std::erase(blanks_dropping, blank);
      dot_line_manager->AddDot(blank, true);
      dot_rotation_manager->Add_Sprite_To_Rotation(blank, false);
    });
    Move_Blank_Queue_Down();
  });
}

// A drop cut short by a fail goes back to the head of the column.
void DotGameManager::Return_Dropping_Blanks() {
  const float first = centre_dot->world_position().y + dot_rotation_manager->radius + 0.75f;
  blank_top_dot_queue.insert(blank_top_dot_queue.begin(), blanks_dropping.begin(), blanks_dropping.end());
  blanks_dropping.clear();
  float above = 0;
  for (const auto& blank : blank_top_dot_queue) {
    if (!blank) continue;
    engine::Cancel(blank);
    blank->set_y(first + above);
    above += dot_queue_y_pos_change;
  }
}

void DotGameManager::Expand_Norm_Dots() {
  if (game_over || dot_queue_raw.empty()) return;
  engine::Guard("DotGameManager.Expand_Norm_Dots", [&] {
    dot_rotation_manager->Swell(dot_queue_raw, normsExpanded ? 1 / kSwell : kSwell);
    normsExpanded = !normsExpanded;
  });
}

void DotGameManager::Expand_Blank_Dots() {
  if (!game_over) engine::Guard("DotGameManager.Expand_Blank_Dots", [&] { dot_rotation_manager->Expand_Blanks(); });
}

void DotGameManager::Fade_In_Out_Cover() {
  if (game_over) return;
  engine::Guard("DotGameManager.Fade_In_Out_Cover", [&] {
    const auto cover = fade_cover.ref();
    const auto group = cover->find<engine::Group>();
    cover->set_active(true);
    const auto fade = [group](float alpha) { group->alpha = alpha; };
    if (fadeVariedActive)
      engine::Tween::Value(cover, group->alpha, 0, kFadeSeconds, fade).Then([cover] { cover->set_active(false); });
    else
      engine::Tween::Value(cover, 0, 1, kFadeSeconds, fade);
    fadeVariedActive = !fadeVariedActive;
  });
}

void DotGameManager::Can_Stop_Full() {
  if (game_over) return;
  engine::Guard("DotGameManager.Can_Stop_Full", [&] {
    dot_rotation_manager->stopRotating = canStopActive;
    if (mechanic) mechanic->Set_Stopped(canStopActive);
    canStopActive = !canStopActive;
  });
}

void DotGameManager::Create_Overlapping_Circle() {
  if (game_over || !overlappingDotManager) return;
  engine::Guard("DotGameManager.Create_Overlapping_Circle", [&] { overlappingDotManager->Begin(*this); });
}

}  // namespace QV
