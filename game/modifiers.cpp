// What makes classic levels harder while they are played: timers named by what they do.
#include "core/preferences.h"
#include "core/reliability.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/overlapping_ring.h"
#include "game/rules/dot_size.h"
#include "game/sticks.h"

namespace QV {
namespace {

constexpr float kFadeSeconds = 0.2f;
constexpr float kBlanksAboveRing = 0.75f;

}  // namespace

// On a retry they begin anew, from the sizes and the clear sight of the level's start.
void DotGameManager::Start_Modifiers() {
  dot_rotation_manager->Reset_Sizes();
  normsExpanded = fadeVariedActive = false;
  Tick(newBlankOnTimer, "Add_Blank_Dot_Timer", newBlankTime, &DotGameManager::Add_New_Blank_On_Top);
  Tick(expandBlanks, "Expand_Blank_Dots", expandVary, &DotGameManager::Expand_Blank_Dots);
  Tick(expandNorms, "Expand_Norm_Dots", expandNormVary, &DotGameManager::Expand_Norm_Dots);
  Tick(fadeVaried, "Fade_In_Out_Cover", fadeVary, &DotGameManager::Fade_In_Out_Cover);
  if (overlappingCircle)
    engine::Guard("DotGameManager.Create_Overlapping_Circle", [this] { overlappingDotManager->Begin(*this); });
}

void DotGameManager::Tick(bool on, const char* name, float period, void (DotGameManager::*act)()) {
  CancelTimer(name);
  if (!on) return;
  Repeat(name, period, [this, act, name = std::string(name)] {
    if (game_over) return;
    qvP->Debug("DotGameManager - " + name);
    engine::Guard(("DotGameManager." + name).c_str(), [&] { (this->*act)(); });
  });
}

// --- blanks that drop onto the ring from above

void DotGameManager::Create_Blank_Top_Queue(int dots) {
  engine::Guard("DotGameManager.Create_Blank_Top_Queue", [&] {
    for (int i = 0; i < dots; ++i) blank_top_dot_queue.emplace_back(Make_Dot("Blank_Top_Queue", {}));
    Place_Blank_Top_Queue();
  });
}

void DotGameManager::Place_Blank_Top_Queue() {
  float y = centre_dot->world_position().y + dot_rotation_manager->radius + kBlanksAboveRing;
  for (const auto& blank : blank_top_dot_queue) {
    if (!blank) continue;
    engine::Cancel(blank);
    blank->set_y(y);
    y += dot_queue_y_pos_change;
  }
}

void DotGameManager::Add_New_Blank_On_Top() {
  engine::Guard("DotGameManager.Add_New_Blank_On_Top", [&] {
    if (blank_top_dot_queue.empty() || !blank_top_dot_queue.front()) return;
    const auto blank = blank_top_dot_queue.front();
    blank_top_dot_queue.erase(blank_top_dot_queue.begin());
    blanks_dropping.push_back(blank);
    const float top = centre_dot->world_position().y + dot_rotation_manager->radius;
    engine::Cancel(blank);
    queue_target_positions.erase(blank);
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
  blank_top_dot_queue.insert(blank_top_dot_queue.begin(), blanks_dropping.begin(), blanks_dropping.end());
  blanks_dropping.clear();
  Place_Blank_Top_Queue();
}

// --- what swells, fades and stops

void DotGameManager::Expand_Norm_Dots() {
  if (dot_queue_raw.empty()) return;
  dot_rotation_manager->Swell(dot_queue_raw, normsExpanded ? 1 : Policy::kSwollenDot);
  normsExpanded = !normsExpanded;
}

void DotGameManager::Expand_Blank_Dots() { dot_rotation_manager->Expand_Blanks(); }

void DotGameManager::Fade_In_Out_Cover() {
  const auto cover = fade_cover.ref();
  const auto group = cover->find<engine::Group>();
  cover->set_active(true);
  const auto fade = [group](float alpha) { group->alpha = alpha; };
  if (fadeVariedActive)
    engine::Tween::Value(cover, group->alpha, 0, kFadeSeconds, fade).Then([cover] { cover->set_active(false); });
  else
    engine::Tween::Value(cover, 0, 1, kFadeSeconds, fade);
  fadeVariedActive = !fadeVariedActive;
}

}  // namespace QV
