#pragma once

namespace QV::Policy {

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

  // No level has been measured yet: every answer is the empty norm, and readers ask HasData first.
  static Norm For(int /*level*/, bool /*is_android*/) { return {}; }
  static int SecsPerAttemptDeci(int level, bool is_android) {
    const Norm norm = For(level, is_android);
    return norm.HasData ? norm.SecsPerAttemptDeci : 0;
  }
};

}  // namespace QV::Policy
