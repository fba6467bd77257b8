#pragma once
#include <string>

#include "core/component.h"
#include "core/launch.h"
#include "progress/rules/share_texts.h"

namespace QV {

// "Share jj 2 with …": the line on the next card.
struct QVSharePhrases {
  using State = const Ref<QVPreferences>&;

  static Policy::SharePhrases::Pick Next(State state);

  // --- for testers
  static void Admin_Auto() { admin_pick = kAuto; }
  static void Admin_None() { admin_pick = kNone; }
  static std::string Admin_Next(State state);  // forces the one after; "2/24: …"
  static std::string Admin_Readout(State state);

 private:
  static constexpr int kAuto = -2, kNone = -1;  // else a place in the list
  static inline PerLaunch<int> admin_pick = kAuto;
};

}  // namespace QV
