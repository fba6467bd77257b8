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
};

}  // namespace QV::Policy
