/*
 * Sets the engine's target frame rate, first by platform alone in Pin_Frame_Clock, when no player
 * state is at hand, and later in Apply_Target_Fps by simple mode and the feel policy too. What was
 * seen at boot and the rate last applied are kept in pinned for the launch.
 */
#include "remote/boot_pacing.h"

#include "core/launch.h"
#include "core/preferences.h"
#include "engine/device.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "policy/rules/frame_pacing.h"
#include "remote/experiment_arms.h"
#include "remote/policy_bridge.h"

namespace QV {

namespace {
PerLaunch<QVBootPacing::Pinned> pinned;

void Aim_At(int fps) { engine::Time::target_fps = fps; }
}  // namespace

const QVBootPacing::Pinned& QVBootPacing::At_Boot() { return *pinned; }

int QVBootPacing::Target_Fps() { return Policy::QVFramePacing::TargetFpsFor(engine::Device::Get().ios()); }

int QVBootPacing::Target_Fps(QVPreferences& state) {
  return Policy::QVFramePacing::TargetFpsFor(engine::Device::Get().ios(), QVExperiments::Simple_Mode(state),
                                             QVPolicyBridge::CoreFor<Policy::FeelCore>(state));
}

void QVBootPacing::Pin_Frame_Clock() {
  const std::string& region = engine::Device::Get().region;
  Aim_At(Target_Fps());
  // Only a two-character region is kept: "GB" stays, "" and "GBR" become "?".
  pinned->Device_Region_At_Boot = region.size() == 2 ? region : "?";
  pinned->Pinned_At_Boot = true;
}

void QVBootPacing::Apply_Target_Fps(QVPreferences& state, bool force) {
  engine::Guard("QVBootPacing.Apply_Target_Fps", [&] {
    const int fps = Target_Fps(state);
    // Pin_Frame_Clock leaves applied_target_fps at -1, so the first call here sets the rate even
    // if it equals the boot one.
    if (!force && fps == pinned->applied_target_fps) return;
    Aim_At(pinned->applied_target_fps = fps);
  });
}

}  // namespace QV
