#pragma once
#include <algorithm>

#include "policy/rules/ad_policies.h"

namespace QV::Policy {

struct InterstitialLoop {
  // The interval in fails on a played day: a little shorter once the journey is long enough.
  static int JourneyInterval(const InterstitialPolicy* policy, int interval, int days_played_index) {
    if (!policy || !policy->enabled || policy->journey_interval_offset <= 0 ||
        days_played_index < policy->journey_offset_from_day)
      return interval;
    return std::max(interval - policy->journey_interval_offset, std::min(interval, policy->journey_min_interval));
  }
};

}  // namespace QV::Policy
