#pragma once
#include <string_view>

#include "core/secure_prefs.h"

namespace QV {

// What the whole game knows of testers. Their panel is in admin/; a build for players holds nothing else of it.
struct QVTesters {
  // Every tester override counts only while it is on. The testers' game turns it on at its start, and so do tests.
  static inline bool Compiled_On = false;
  static inline void (*When_First_Scene_Is_Up)() = nullptr;  // set where the panel is part of the build

  static bool Forced(std::string_view key) { return Compiled_On && ZSecurePrefs::GetInt(key) == 1; }
  static void Touch() { ZSecurePrefs::SetInt("qv_tester_touched", 1); }
  static bool Touched() { return ZSecurePrefs::GetInt("qv_tester_touched") == 1; }
};

}  // namespace QV
