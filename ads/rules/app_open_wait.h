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
  static constexpr bool ShouldRetryLoad(bool enabled, bool waiting_on_ad, bool ad_ready, bool loading,
                                        bool failed_during_wait, int elapsed, int max, int retries_done) {
    return enabled && waiting_on_ad && !ad_ready && !loading && failed_during_wait && retries_done < MaxRetries &&
           max - elapsed >= RetryNeedsMs;
  }
  static constexpr float PlannedAnimSeconds(int max) { return static_cast<float>(max) / 1000 * 0.7f; }
};

}  // namespace QV::Policy
