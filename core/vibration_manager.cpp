/*
 * Plays single haptics and timed loops of pulses. Single ones go through Ask, which checks the
 * player's setting, to Fire, which plays and notes the time. The two loops check the setting once
 * before they start and then ask Goes_On before each pulse, so switching vibration off does not by
 * itself end a running loop. Both share vibrate_runner and interrupt_vibrate.
 */
#include "core/vibration_manager.h"

#include <algorithm>

#include "base/numbers.h"
#include "core/preferences.h"
#include "engine/haptics.h"
#include "engine/time.h"

namespace QV {
namespace {

enum Pattern {
  kSelection = 0,
  kFailure = 3,
  kLightImpact = 4,
  kMediumImpact = 5,
  kHeavyImpact = 6,
  kRigidImpact = 7,
  kSoftImpact = 8
};

constexpr int kGameScene = 2;

// Level 12 after 9 fails: 6 * 1.3 = 7.8, so 8 pulses. Level 40 after 20 fails: 16 * 1.6 = 25.6, so
// 26, which is also the upper limit.
int Pass_Pulses(int level, int fails) {
  const int base = level < 10 ? 3 : level < 15 ? 6 : level < 25 ? 9 : level < 30 ? 12 : level < 40 ? 14 : 16;
  const float harder = fails >= 20 ? 1.6f : fails >= 8 ? 1.3f : 1;
  return std::min(Policy::RoundHalfEven(static_cast<float>(base) * harder), 26);
}

}  // namespace

void QVVibrationManager::Debug(std::string_view message) const {
  if (qvP && qvP->DEBUG_MODE) qvP->Debug("QVVibrationManager - " + std::string(message));
}

void QVVibrationManager::OnEnable() { Debug("Setup"); }

bool QVVibrationManager::IsVibrateAvailable() const {
  Debug("IsVibrateAvailable");
  return qvP && qvP->vibrate_on;
}

void QVVibrationManager::Fire(int pattern) {
  engine::Haptics::Play(pattern);
  // Unscaled, to match the clock that RunFailVibrateLoop compares it with. When Play throws, the
  // earlier time stands.
  last_haptic_at = engine::Time::unscaled_now();
}

void QVVibrationManager::Ask(int pattern) {
  if (IsVibrateAvailable()) Fire(pattern);
}

void QVVibrationManager::Press_Down_Tick() { Ask(kSelection); }
void QVVibrationManager::Menu_Select() { Debug("Menu_Select"), Ask(kSelection); }
void QVVibrationManager::Light_Vibrate() { Debug("Light_Vibrate"), Ask(kSelection); }
void QVVibrationManager::Light_Impact() { Debug("Light_Impact"), Ask(kLightImpact); }
void QVVibrationManager::Dot_Shot() { Debug("Dot_Shot"), Ask(kSoftImpact); }
void QVVibrationManager::Medium_Vibrate() { Debug("Medium_Vibrate"), Ask(kMediumImpact); }
void QVVibrationManager::Heavy_Vibrate() { Debug("Heavy_Vibrate"), Ask(kHeavyImpact); }

// --- loops of pulses

void QVVibrationManager::Level_Failed(int pulses) {
  Debug("Level_Failed pulses=" + Policy::Text(pulses));
  if (!IsVibrateAvailable()) return;
  // Clears a stop request left from before, which would otherwise end the new loop at its first
  // pulse.
  vibrate_runner = true, interrupt_vibrate = false;
  Run(RunFailVibrateLoop(pulses));
}

void QVVibrationManager::Level_Passed() {
  Debug("Level_Passed");
  if (!IsVibrateAvailable()) return;
  vibrate_runner = true, interrupt_vibrate = false;
  Run(RunPersonalBestVibrateLoop());
}

bool QVVibrationManager::Goes_On() {
  if (qvP->last_scene == kGameScene && !interrupt_vibrate) return true;
  // The request is used up together with the loop it stopped.
  vibrate_runner = interrupt_vibrate = false;
  return false;
}

void QVVibrationManager::Pulse(int pattern, const char* loop) {
  // A haptic that throws costs one pulse; the loop keeps its rhythm and still reaches the end,
  // where vibrate_runner is cleared.
  try {
    Fire(pattern);
  } catch (const std::exception& e) {
    Debug(std::string(loop) + " Exception: " + e.what());
  }
}

engine::Routine QVVibrationManager::RunFailVibrateLoop(int pulses) {
  constexpr float kApart = 0.275f;
  // Keeps the distance from the haptic before: if that was at 10.00 and it is now 10.01, the wait
  // is 0.02 seconds. A negative last_haptic_at means none was played yet, so there is no wait.
  const double wait = last_haptic_at >= 0 ? last_haptic_at + NativeRateLimitSeconds - engine::Time::unscaled_now() : 0;
  if (wait > 0) co_await engine::RealSeconds{static_cast<float>(wait)};
  for (int i = std::clamp(pulses, 1, 4); i > 0; --i) {
    if (!Goes_On()) co_return;
    Pulse(kFailure, "RunFailVibrateLoop");
    co_await engine::Seconds{kApart};
  }
  vibrate_runner = false;
}

engine::Routine QVVibrationManager::RunPersonalBestVibrateLoop() {
  constexpr float kApart = 0.15f;
  Check_QVP();
  // Worked out once, so a level or fail count that changes during the celebration does not alter
  // its length.
  const int pulses = Pass_Pulses(qvP->current_level, qvP->fail_count);
  Debug("pass celebration pulses=" + Policy::Text(pulses) + " level=" + Policy::Text(qvP->current_level) +
        " fails=" + Policy::Text(qvP->fail_count));
  for (int i = pulses; i > 0; --i) {
    if (!Goes_On()) co_return;
    Pulse(kRigidImpact, "RunPersonalBestVibrateLoop");
    co_await engine::Seconds{kApart};
  }
  vibrate_runner = false;
}

}  // namespace QV
