#pragma once
#include "core/component.h"
#include "policy/rules/experiments.h"

namespace QV {

// The panel of development and tester builds.
class QVAdminTestingView final : public QVComponent {
 public:
#ifdef JJ2_DEVELOPMENT_BUILD
  static constexpr bool Is_Development_Build = true;
#else
  static constexpr bool Is_Development_Build = false;
#endif
  static constexpr bool Is_Editor_Build = false;

  // The tester build switch: every tester override in the game counts only while it is on. Only tests set it.
  static inline bool Compiled_On = Policy::AdminPanel::EnabledFor(Is_Editor_Build, Is_Development_Build);
  static bool Enabled() { return Compiled_On; }
};

// Opens the panel after five quick presses in the top left corner.
class QVAdminTestingGesture final : public engine::Component {
 public:
  static constexpr int RequiredTaps = 5;
  static void Install();  // once the first scene has loaded; does nothing in a build for players

  int tap_count = 0;
  double tap_last = 0;  // real seconds since the start

 protected:
  void OnFrame() override;
};

}  // namespace QV
