#pragma once
#include "policy/rules/level_norm.h"

namespace QV::Policy {

// The player at one moment, as the decision gates see them.
struct PlayerContext {
  int Level = 0;
  bool IsAndroid = false;
  int DaysPlayed = 0;
  int DaysOnThisLevel = 0;
  int SecondsSinceLastSession = 0;  // 0: unknown
  int FailsOnThisLevel = 0;
  int PersonalFailNorm = 0;
  LevelNorm::Norm LevelDifficulty;
  int FailsThisSession = 0;
  int SessionSeconds = 0;
  int SkipsHeld = 0;
  int FullscreenAdsThisSession = 0;
  int AdsAbandoned = 0;
  int RewardedCompleted = 0;
  int RecentDeclines = 0;
  bool HasPersonalHistory = false;  // the personal norm rests on enough levels
};

}  // namespace QV::Policy
