/*
 * Measures the game's clips sample by sample: their peak, the join between end and beginning, and
 * how loud they are once a filter has taken away the low notes. A new clip is checked without
 * further work, since the tests go through all that Sounds returns.
 */
#include "core/sounds.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <utility>

namespace QV {
namespace {

TEST(Sounds, StayClearOfTheLimitAndEndWithoutAClick) {
  for (const auto& [name, clip] : Sounds()) {
    const auto& samples = clip->samples();
    float peak = 0, steepest = 0, before = samples.front();
    for (const float now : samples) {
      peak = std::max(peak, std::fabs(now));
      // exchange hands back the previous sample and stores the present one, so this is the step
      // between neighbours. The first sample is compared with itself and gives 0.
      steepest = std::max(steepest, std::fabs(now - std::exchange(before, now)));
    }
    EXPECT_GT(peak, 0.1f) << name;
    EXPECT_LT(peak, 0.7f) << name;
    // The music's end runs on into its beginning; the others come to rest.
    const float seam = std::fabs(samples.back() - samples.front());
    EXPECT_LE(seam, name == "music" ? steepest : 0.002f) << name;
  }
  EXPECT_EQ(Sound("Dot"), nullptr);
}

// The loudest tenth of a second through a speaker that carries nothing below 300 Hz.
double On_A_Phone(const engine::Clip& clip) {
  // The factor of a simple high-pass filter. At a rate of 48000 it would be 1 / (1 + 0.039), about
  // 0.962.
  const double keeps = 1 / (1 + 2 * std::numbers::pi * 300 / clip.rate());
  const std::size_t tenth = std::min(clip.samples().size(), static_cast<std::size_t>(clip.rate() / 10));
  double in[5] = {}, power = 0, loudest = 0;
  for (std::size_t i = 0; i < clip.samples().size(); ++i) {
    double wave = clip.samples()[i];
    for (int pole = 0; pole < 4; ++pole) {
      // Four such filters in a row. in[pole] is this one's last input, and in[pole + 1], the next
      // one's last input, is also this one's last output. It must be read before the next round
      // overwrites it.
      const double out = keeps * (in[pole + 1] + wave - in[pole]);
      in[pole] = std::exchange(wave, out);
    }
    in[4] = wave;
    // The sum starts anew at every tenth of a second, so the stretches do not overlap. A shorter
    // clip is measured as one stretch of its own length.
    power = (i % tenth ? power : 0) + wave * wave;
    loudest = std::max(loudest, power);
  }
  return std::sqrt(loudest / static_cast<double>(tenth));
}

// Every effect must reach at least half the level of "dot"; the music may be quieter.
TEST(Sounds, AreHeardOnAPhone) {
  const double dot = On_A_Phone(*Sound("dot"));
  for (const auto& [name, clip] : Sounds())
    if (name != "music") EXPECT_GT(On_A_Phone(*clip), dot / 2) << name;
}

}  // namespace
}  // namespace QV
