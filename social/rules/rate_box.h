#pragma once
#include <cstdint>

namespace QV::Policy {

// When the rate box may show.
struct RateBoxRules {
  static constexpr bool Due(int count, int every) { return every != 0 && count % every == 0; }  // never with 0
  static constexpr bool Rests(std::int64_t now, std::int64_t postponed, float minutes) {        // in seconds
    return static_cast<double>(now - postponed) < minutes * 60.0;
  }
};

}  // namespace QV::Policy
