#pragma once
#include <array>
#include <string_view>

#include "policy/rules/core/play.h"

namespace QV::Policy {

// The effects of one level, settled when it starts: new players get a quiet game that gains them over their first days.
struct CoreFeel {
  static constexpr std::string_view PassAnimationStage = "pass_animation", FeelStage = "feel",
                                    FailAnimationStage = "fail_animation";
  static constexpr std::array Stages{PassAnimationStage, FeelStage, FailAnimationStage};

  bool Simple = false;
  PlayCore Policy;  // its own copy: a fetch may replace the record while the level runs
  int DaysPlayedIndex = 0;
  bool FastFailHold = false;
  bool TapToSkip = false;  // a tap ends the fail beat
  bool TapToSkipInstallDay = false;
  bool ContinueDeclineCuts = false;
  bool FailZoom = true;
  float FailIntensity = 1;  // 0 to 1
  bool ClassicShake = false, ClassicLabels = false, ClassicDotFeel = false;
  bool PassChoreography = true;
  bool FlatPassHold = false;
  bool WallEntryPulse = true;

  static CoreFeel For(bool simple_mode, const PlayCore* policy, int days_played_index);
  static int RevealDay(std::string_view stage, const PlayCore* policy);  // -1: never
  static bool Revealed(std::string_view stage, const PlayCore* policy, int days_played_index);
};

struct MedalHeader {
  static bool Visible(bool simple_mode, const PlayCore* policy, int level, bool replay, bool plus_mode,
                      bool install_day);
};

struct EnlargeOnLand {
  static float Scale(float designed, const PlayCore* policy);  // what a landing dot pulses to
};

// The camera leans in as the queue empties.
struct ProgressLean {
  static float MinSizeFor(float aspect);
  static float SizeFor(float home, int total_dots, int remaining_dots, float lean, float min_size);
};

// Taps on the top buttons or the reserved top are no shots. Pixels, y upward from the bottom.
struct TapZone {
  static bool InButtonBand(float y, float screen_height);
  static bool InReservedTop(float y, float screen_height, float safe_area_top);
};

}  // namespace QV::Policy
