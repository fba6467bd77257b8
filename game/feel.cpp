// The feel record of an attempt, and the flat camera's rest that follows from it.
#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "engine/time.h"
#include "game/dot_game_manager.h"
#include "game/outcome/zoom_to_dot.h"
#include "game/rules/core_feel.h"
#include "policy/rules/core/play.h"
#include "progress/journey_day_state.h"
#include "progress/midnight.h"
#include "remote/experiment_arms.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

constexpr float kLeanSeconds = 0.12f, kSmallestStep = 0.0005f;
constexpr float kUsualEnlarge = 1.05f;
constexpr float kZoomStep = 1.5f;  // of the usual camera size, for each step of the player's zoom

}  // namespace

void DotGameManager::Resolve_Core_Feel() {
  const bool resolved = engine::Guard("DotGameManager.Resolve_Core_Feel", [&] {
    midnight_feel = QVMidnight::On(qvP);
    if (midnight_feel) QVMidnight::Note_Active_Today(qvP);
    const bool simple = QVExperiments::Simple_Mode(qvP);
    const int day = midnight_feel ? 0 : QVJourneyDayState::Days_Played_Index(qvP);
    core_feel = std::make_shared<Policy::CoreFeel>(
        Policy::CoreFeel::For(simple, QVPolicyBridge::CoreFor<Policy::PlayCore>(qvP), day));
    if (!QVTestLog::On()) return;
    const auto& f = *core_feel;
    using Policy::Text;
    QVTestLog::Line("CORE_FEEL",
                    "level=" + Text(qvP ? qvP->current_level : -1) + " simple=" + Text(f.Simple) +
                        " day_index=" + Text(f.DaysPlayedIndex) + " fast_fail_hold=" + Text(f.FastFailHold) +
                        " fail_zoom=" + Text(f.FailZoom) + " fail_intensity=" + Policy::Fixed(f.FailIntensity, 2) +
                        " pass_choreo=" + Text(f.PassChoreography) + " flat_pass=" + Text(f.FlatPassHold) +
                        " classic_feel=" + Text(f.ClassicDotFeel) + " classic_shake=" + Text(f.ClassicShake) +
                        " classic_labels=" + Text(f.ClassicLabels) + " tap_skip=" + Text(f.TapToSkip));
  });
  if (!resolved) core_feel = std::make_shared<Policy::CoreFeel>(Policy::CoreFeel::For(true, nullptr, 0));
}

const Policy::CoreFeel& DotGameManager::Core_Feel() {
  if (!core_feel) Resolve_Core_Feel();
  return *core_feel;
}

float DotGameManager::Camera_Home_Y() { return Core_Feel().Simple ? Core_Feel().Policy.game_camera_y : 0.1f; }
float DotGameManager::Camera_Base_Size() { return Core_Feel().Simple ? Core_Feel().Policy.game_camera_size : 5.1f; }
float DotGameManager::Players_Zoom() {
  return 1 + static_cast<float>(qvP->zoom_level) * kZoomStep / Camera_Base_Size();
}

void DotGameManager::Widen_View(float half_height) {
  if (half_height > camera_home_size + kSmallestStep) camera_home_size = camera_obj->size = half_height;
}

void DotGameManager::Drive_Progress_Lean() {
  engine::GuardOnce("DotGameManager.Drive_Progress_Lean", progress_lean_reported, [this] {
    if (!camera_obj || !qvP || camera_home_size <= 0 || game_over || !classicMode()) return;
    const auto& feel = Core_Feel();
    if (!feel.Simple || feel.Policy.progress_lean <= 0 || qvP->level_failed || qvP->level_passed || dynamic_radius ||
        intro_welcome_mode || qvP->jj_3d_mode || qvP->face_mode || (zoom_to_dot && zoom_to_dot->enabled()))
      return;
    const float target = Policy::ProgressLean::SizeFor(
        camera_home_size, totalDotsInitial, totalDots, feel.Policy.progress_lean,
        std::max(camera_least_size, Policy::ProgressLean::MinSizeFor(camera_obj->aspect())));
    const float share = std::clamp(1 - std::exp(-engine::Time::delta() / kLeanSeconds), 0.0f, 1.0f);
    const float size = progress_lean_snap ? target : engine::Mix(camera_obj->size, target, share);
    progress_lean_snap = false;
    if (std::fabs(size - camera_obj->size) > kSmallestStep) camera_obj->size = size;
  });
}

namespace {
float Share(int landed, int total) {
  return total < 1 ? 0 : std::clamp(static_cast<float>(landed) / static_cast<float>(total), 0.0f, 1.0f);
}
}  // namespace

float DotGameManager::Level_Progress() const { return Share(totalDotsInitial - totalDots, totalDotsInitial); }
float DotGameManager::Level_Progress_After_Landing() const {
  return Share(totalDotsInitial - totalDots + 1, totalDotsInitial);
}

float DotGameManager::Enlarge_Scale() {
  return engine::Guard("DotGameManager.Enlarge_Scale", kUsualEnlarge, [&] {
    return Policy::EnlargeOnLand::Scale(enlarge_scale_designed, QVPolicyBridge::CoreFor<Policy::PlayCore>(qvP));
  });
}

}  // namespace QV
