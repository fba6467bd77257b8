// The road from one scene to the next, and the tap feedback that every button shares.
#include <algorithm>

#include "core/alert_view_manager.h"
#include "core/audio_manager.h"
#include "core/preferences.h"
#include "core/scene_exit.h"
#include "core/vibration_manager.h"
#include "engine/deferred.h"
#include "engine/engine.h"
#include "engine/input.h"
#include "engine/time.h"

namespace QV {
namespace {

constexpr float kReady = 0.9f;            // how far a held load gets
constexpr float kShortestTimeout = 0.1f;  // seconds
constexpr double kTapWindow = 0.5;        // seconds after a press in which it has already been answered

float Take_Scene_Down(const std::string& next) {
  const auto exit = engine::FindAny<SceneExit>();
  return exit ? engine::Guard("QVPreferences.Take_Scene_Down", 0.0f, [&] { return exit->Leave(next); }) : 0;
}

}  // namespace

void QVPreferences::LoadNextSceneAsync(std::string_view scene, float timeout) {
  if (isReloading() || Stays_For_Update(scene)) return;
  change_ = engine::Scenes::Load(scene, false);
  Run(Change_Scene(*this, change_, std::max(timeout, kShortestTimeout)));
}

// Runs here, on the root object, since whoever asked for the change may end before it.
engine::Routine QVPreferences::Change_Scene(QVPreferences& self, engine::SceneLoadPtr load, float timeout) {
  const float leaving = Take_Scene_Down(load->scene());
  for (float waited = 0; !load->done() && !load->dropped(); co_await engine::NextFrame{}) {
    waited += engine::Time::delta();
    const bool released = waited >= leaving && (load->progress() >= kReady || waited >= timeout);
    if (released && self.managers_on_) break;  // the first scene needs them
  }
  if (load->dropped()) co_return;  // a preloaded scene took over
  engine::CancelAll();
  co_await engine::NextFrame{};
  load->allowed = true;
}

// Dropped or done, a load no longer stands in the way of the next.
bool QVPreferences::isReloading() const { return change_ && !change_->done() && !change_->dropped(); }

// Nothing starts under the card that asks for an update.
bool QVPreferences::Stays_For_Update(std::string_view scene) const {
  return scene == "Game" && qv_alert_view_manager && qv_alert_view_manager->Update_Due();
}

void QVPreferences::Begin_Scene_Preload(std::string_view scene) {
  if (isReloading() || Preload_Held()) return;
  preloaded_scene_name = scene;
  try {
    preload_ = engine::Scenes::Load(scene, false);
    Debug("Scene preload started: " + preloaded_scene_name);
  } catch (const std::exception& e) {
    preload_.reset();
    Debug(std::string("Begin_Scene_Preload Exception: ") + e.what());
  }
}

bool QVPreferences::Activate_Preloaded_Scene(std::string_view scene) {
  if (!Preload_Held() || preloaded_scene_name != scene || Stays_For_Update(scene)) return false;
  change_ = preload_;
  Cancel_Scene_Preload();
  Run(Change_Scene(*this, change_, kShortestTimeout));
  Debug("Preloaded scene activated: " + std::string(scene));
  return true;
}

void QVPreferences::Cancel_Scene_Preload() {
  preload_.reset();
  preloaded_scene_name.clear();
}

void QVPreferences::Press_Down_Feedback() {
  if (!qv_vibration_manager || !qv_audio_manager) return;
  qv_vibration_manager->Press_Down_Tick();
  qv_audio_manager->Play_Menu_Sound();
  press_feedback_armed = true;
  press_feedback_at = engine::Time::unscaled_now();
}

void QVPreferences::Press_Released() {
  if (press_feedback_armed) press_feedback_at = engine::Time::unscaled_now();
}

void QVPreferences::Press_Cancelled() { press_feedback_armed = false; }

bool QVPreferences::Tap_Is_Of_Menu() const {
  using engine::Input, engine::Key;
  if (isReloading()) return false;  // the first of two touches has decided where to go
  return (last_touch_scene != 2 && touch_up_ended) || Input::KeyPressed(Key::Space) || Input::KeyPressed(Key::Back);
}

void QVPreferences::Menu_Tap() {
  if (!qv_vibration_manager || !qv_audio_manager) return;
  if (std::exchange(press_feedback_armed, false) && engine::Time::unscaled_now() - press_feedback_at < kTapWindow)
    return;
  qv_vibration_manager->Menu_Select();
  qv_audio_manager->Play_Menu_Sound();
}

}  // namespace QV
