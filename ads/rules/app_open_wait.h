#pragma once
#include <algorithm>

namespace QV::Policy {

// How long the menu of a cold launch waits behind the launch logo for an app-open ad. Times are milliseconds.
struct AppOpenWait {
  static constexpr int RetryNeedsMs = 1500, MaxRetries = 1;

  static constexpr bool ShouldRelease(bool ad_ready, bool early_release, int elapsed, int min, int max) {
    min = std::max(min, 0), max = std::max(max, 0);
    return elapsed >= max || (ad_ready && early_release && elapsed >= std::min(min, max));
  }
  struct Load {
    bool MayRetry = false, WaitedFor = false, Ready = false, Loading = false, Failed = false;
    int Elapsed = 0, Max = 0;  // of the wait
    int Retries = 0;
  };
  static constexpr bool ShouldRetryLoad(const Load& ad) {
    return ad.MayRetry && ad.WaitedFor && !ad.Ready && !ad.Loading && ad.Failed && ad.Retries < MaxRetries &&
           ad.Max - ad.Elapsed >= RetryNeedsMs;
  }
  static constexpr float PlannedAnimSeconds(int max) { return static_cast<float>(max) / 1000 * 0.7f; }
};

}  // namespace QV::Policy
