#pragma once
#include <string_view>

#include "core/stored.h"

namespace QV {

// What the whole game knows of testers. Their panel is in admin/; a build for players holds nothing else of it.
struct QVTesters {
  // Every tester override counts only while it is on. The testers' game turns it on at its start, and so do tests.
  static inline bool Compiled_On = false;
  static inline void (*When_First_Scene_Is_Up)() = nullptr;  // set where the panel is part of the build

  static bool Forced(std::string_view key) { return Compiled_On && Stored<bool>(key).Get(); }
  static void Touch() { kTouched.Set(true); }
  static bool Touched() { return kTouched.Get(); }

 private:
  static constexpr Stored<bool> kTouched{"qv_tester_touched"};
};

}  // namespace QV
