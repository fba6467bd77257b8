// A window paints only what differs from what it shows, by a sum of what would be drawn.
#include <gtest/gtest.h>

#include "engine/screen/context.h"
#include "engine/screen/gl.h"
#include "engine/screen/screen.h"
#include "tests/driver/driver.h"

namespace QV {
namespace {

TEST(StillPicture, NothingMovesUnseen) {
  if (!engine::OpenOffscreen()) GTEST_SKIP() << "no OpenGL ES here";
  const engine::View view{0, 0, 64, 138};
  const engine::gl::Target target(view.width, view.height);
  Driver driver;
  std::vector<std::uint32_t> shown;
  std::uint64_t sum = 0;
  int alike = 0, still = 0;
  const auto watch = [&](const char* what, int frames) {
    for (int i = 0; i < frames; ++i) {
      driver.Step(1);
      const auto foretold = engine::ThePainter().Sum(view, view);
      target.Bind();
      const auto painted = engine::ThePainter().Paint(view);
      ASSERT_EQ(foretold, painted) << what << ", frame " << i;
      auto pixels = target.Read()->pixels();
      alike = std::exchange(sum, painted) == painted ? alike + 1 : 0;
      if (alike > 1) {
        ++still;
        ASSERT_TRUE(pixels == shown) << what << ", frame " << i;
      }
      shown = std::move(pixels);
    }
  };
  driver.Do("launch");
  watch("the launch and the first level", 300);
  driver.Do("tap 640 900");
  watch("a shot", 60);
  for (int i = 0; i < 12; ++i) driver.Do("tap 640 900"), driver.Step(3);
  watch("how it ends", 240);
  for (const char* card : {"look", "stats", "streak"}) {
    driver.Do(std::string("card ") + card);
    watch(card, 40);
  }
  EXPECT_GT(still, 30) << "some of it does stand still";
}

}  // namespace
}  // namespace QV
