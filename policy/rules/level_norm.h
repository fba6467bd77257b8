#pragma once

namespace QV::Policy {

// How hard a level is for players in general.
struct LevelNorm {
  // Fails before a pass at three percentiles of all players. Without data every field is 0.
  struct Norm {
    int FailsP50 = 0, FailsP75 = 0, FailsP90 = 0;
    int SecsPerAttemptDeci = 0;  // tenths of a second
    bool IsFallback = false;
    bool HasData = false;

    bool IsMeasured() const { return HasData && !IsFallback; }
    bool operator==(const Norm&) const = default;
  };

  // Asleep until there are figures of this game's players: every level answers the empty norm.
  static inline bool UseJjTableForTests = false;

  static Norm For(int level, bool is_android) { return UseJjTableForTests ? ForJj(level, is_android) : Norm{}; }
  static Norm ForJj(int level, bool is_android);
  static int SecsPerAttemptDeci(int level, bool is_android) { return For(level, is_android).SecsPerAttemptDeci; }
};

}  // namespace QV::Policy
