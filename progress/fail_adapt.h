#pragma once
#include "engine/ref.h"

namespace QV {

namespace Policy {
struct FailCore;
}
class QVPreferences;

// Learns how the player takes the beat after a fail: long ones grow shorter for those who skip them or leave. What
// happened is counted for the journal and written when the next attempt starts.
struct QVFailAdapt {
  using State = const engine::Ref<QVPreferences>&;

  static float Damp(const Policy::FailCore* core);  // 0 … 1: the strength of the next beat
  static void Fail_Planned(const Policy::FailCore* core, bool zoomed, float final_cut, bool adapted);
  static void Fail_Skipped();
  static void Fail_Cut();
  static void Attempt_Started(State state);
  static void App_Paused(State state, bool ad_or_overlay);
  static void Flush(State state);
  static void Session_Reset();
};

}  // namespace QV
