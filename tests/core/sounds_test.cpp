#include "core/sounds.h"

#include <gtest/gtest.h>

#include <cmath>
#include <utility>

namespace QV {
namespace {

TEST(Sounds, StayClearOfTheLimitAndEndWithoutAClick) {
  for (const char* name : {"dot", "pass", "fail", "new_level", "click", "swoosh", "music"}) {
    const auto& samples = Sound(name)->samples();
    float peak = 0, steepest = 0, before = samples.front();
    for (const float now : samples) {
      peak = std::max(peak, std::fabs(now));
      steepest = std::max(steepest, std::fabs(now - std::exchange(before, now)));
    }
    EXPECT_GT(peak, 0.1f) << name;
    EXPECT_LT(peak, 0.7f) << name;
    // The music's end runs on into its beginning; the others come to rest.
    const float seam = std::fabs(samples.back() - samples.front());
    EXPECT_LE(seam, std::string(name) == "music" ? steepest : 0.002f) << name;
  }
  EXPECT_EQ(Sound("Dot"), nullptr);
}

}  // namespace
}  // namespace QV
