// Levels with creeping lanes, as they are played.
#include <gtest/gtest.h>

#include "core/preferences.h"
#include "game/mechanics/yv/yv_mechanic.h"
#include "game/outcome/outcome.h"
#include "game/ring.h"
#include "tests/game/table.h"
#include "tests/player/player.h"

namespace QV {
namespace {

class Lanes : public LevelTable {
 protected:
  YVMechanic& yv() { return Played<YVMechanic>(); }
  double Crept(int group = 0) { return yv().yv_groups[group].u; }
  void Hold(double seconds, engine::Vec2 pixel = {642, 700}) {
    engine::Input::Press(0, pixel);
    phone.Play(seconds);
    engine::Input::Release(0);
    phone.Play(Phone::kFrame);
  }
};

TEST_F(Lanes, EveryLevelOfTheGameCanBeWon) {
  for (const int level : Levels_Of(Kind::YV)) {
    const int source = Policy::JJ2Ladder::For(level).Source;
    bool passed = false;
    player::Player player;
    for (int attempt = 0; attempt < 8 && !passed; ++attempt) Begin(level), passed = player.Play().passed;
    EXPECT_TRUE(passed) << "level " << level << ", source " << source;
  }
}

TEST_F(Lanes, CreepFromTheFirstTouchOnAndFasterWhileHeld) {
  Begin(Kind::YV, 2);
  phone.Play(1);
  EXPECT_EQ(Crept(), 0);
  Hold(0.5);
  const double held = Crept();
  EXPECT_GT(held, 0.3);
  phone.Play(3);
  EXPECT_NEAR(yv().yv_groups[0].v, 0.3, 0.2);
  const double before = Crept();
  engine::Input::PutKey(engine::Key::Space, true);
  phone.Play(0.5);
  engine::Input::PutKey(engine::Key::Space, false);
  EXPECT_GT(Crept(), before + held / 2) << "Space holds like a finger";
}

TEST_F(Lanes, AHoldFeedsTheCircleThatIsTouched) {
  Begin(Kind::YV, 142);
  const auto hub = game().rings[1]->object().world_position();
  Hold(0.4, game().View_Camera()->WorldToScreen(hub));
  EXPECT_GT(Crept(1), 3 * Crept(0));
}

TEST_F(Lanes, AFailIsTakenBackAndTheLanesWaitForATouch) {
  Begin(Kind::YV, 2);
  const int all = game().totalDots;
  for (int i = 0; i < 400 && !game().game_over; ++i) {  // no dot of the first turn is given room
    if (i == 60) yv().Touched({});
    phone.Play(Phone::kFrame);
    if (yv().Left_Lane(0) == 1) break;
  }
  const auto landed = game().rings[0]->dots_circulating.size();
  ASSERT_FALSE(yv().yv_lanes[0].empty());
  game().Dots_Collided(*yv().yv_lanes[0].front(), *game().rings[0]->dots_circulating.front()->sprite);
  ASSERT_TRUE(Failed() && yv().Can_Retry());
  yv().Retry();
  EXPECT_FALSE(Failed() || yv().Can_Retry());
  EXPECT_EQ(game().rings[0]->dots_circulating.size(), landed);
  EXPECT_EQ(game().totalDots, all - static_cast<int>(landed));
  const double rest = Crept();
  phone.Play(1);
  EXPECT_EQ(Crept(), rest);
  EXPECT_TRUE(player::Player().Play().passed);
}

}  // namespace
}  // namespace QV
