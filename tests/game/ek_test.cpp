// Levels with orbits, as they are played.
#include <gtest/gtest.h>

#include "core/preferences.h"
#include "game/mechanics/ek/ek_mechanic.h"
#include "game/mechanics/would_meet.h"
#include "tests/game/table.h"
#include "tests/player/player.h"

namespace QV {
namespace {

class Orbits : public LevelTable {
 protected:
  EKMechanic& ek() { return Played<EKMechanic>(); }
  const EKMechanic::Rider& Last() { return ek().ek_dots.back(); }
  void Shoot() { Tap(), phone.Play(1); }
  void Retry_And_Win(int left) {
    ek().Retry();
    EXPECT_FALSE(Failed() || ek().Can_Retry());
    EXPECT_EQ(game().totalDots, left);
    EXPECT_EQ(game().dot_queue.size(), static_cast<std::size_t>(left));
    EXPECT_TRUE(player::Player().Play().passed);
  }
};

TEST_F(Orbits, AVolleyThatMeetsAnotherDotIsGivenBackAndTheLevelCanBeWon) {
  Begin(Kind::EK, 16);
  int left = 0;
  for (int taps = 0; taps < 10 && !game().game_over; ++taps) {
    left = static_cast<int>(game().dot_queue.size());
    Tap();
    phone.Play(0.1);
  }
  ASSERT_TRUE(Failed() && ek().Can_Retry());
  const double fired = ek().ek_volley_clock;
  ek().Retry();
  EXPECT_DOUBLE_EQ(ek().ek_clock, std::max(0.0, fired - 1));  // a second to look
  EXPECT_EQ(ek().ek_dots.size(), static_cast<std::size_t>(4 + 10 - left));
  EXPECT_EQ(game().totalDots, left);
  EXPECT_TRUE(player::Player().Play().passed);
}

TEST_F(Orbits, OfTwoOlderDotsOnlyTheLaterIsGivenBack) {
  Begin(Kind::EK, 1);
  for (int i = 0; i < 3; ++i) Shoot();
  const auto first = ek().ek_dots[0].dot, second = ek().ek_dots[1].dot;
  game().Dots_Collided(*first, *second);
  ASSERT_TRUE(ek().Can_Retry());
  EXPECT_EQ(game().last_shot_dot, second);
  Retry_And_Win(2);
  EXPECT_TRUE(first);
}

TEST_F(Orbits, AShotBesideADotThatIsYetToSwellIsGivenBackToo) {
  Begin(303);
  ASSERT_GT(ek().ek_level.PulseEvery, 0);
  player::Player player;
  for (const int left = game().totalDots; game().totalDots > left - 2;) player.Act(), phone.Play(Phone::kFrame);
  const EKMechanic::Rider blank = ek().ek_dots.front();
  EKMechanic::Rider& near = ek().ek_dots.back();
  const float apart = 1.2f * (Radius_Of(blank.dot) + Radius_Of(near.dot));
  near.orbit = blank.orbit;
  near.a = blank.a + apart / blank.info->radius / engine::kDegrees;
  const int left = game().totalDots;
  game().Dots_Collided(*ek().ek_dots.end()[-2].dot, *ek().ek_dots[1].dot);
  ek().Retry();
  EXPECT_EQ(game().totalDots, left + 2);
}

// What stood there at the contact may overlap where the board is set back to: that must not cost the retry.
TEST_F(Orbits, KeptDotsLeaveEachOtherInPeaceUntilTheClockHasCaughtUp) {
  Begin(Kind::EK, 1);
  for (int i = 0; i < 3; ++i) Shoot();
  const auto first = ek().ek_dots[0].dot, third = ek().ek_dots[2].dot;
  EXPECT_FALSE(ek().Contact(*first, *third));
  game().Dots_Collided(*first, *ek().ek_dots[1].dot);
  ek().Retry();
  EXPECT_TRUE(ek().Contact(*first, *third));
  phone.Play(1.1);
  EXPECT_FALSE(ek().Contact(*first, *third));
}

TEST_F(Orbits, ADotLandsInFrontOfItsQueueHoweverLongTheFrames) {
  for (const double frame : {1 / 60.0, 1 / 11.0}) {
    Begin(Kind::EK, 1);
    Tap();
    while (ek().ek_dots.empty()) engine::App::Frame(frame);
    EXPECT_NEAR(Last().a + ek().ek_turn.At(ek().ek_volley_clock + 0.1), 270, 1e-3) << frame;
  }
}

TEST_F(Orbits, AContinueGivesBackTheSecondThatItsBoardGoesBack) {
  for (const int level : Levels_Of(Kind::EK))
    if (Begin(level); game().timeLimit) break;
  ASSERT_TRUE(game().timeLimit);
  phone.Play(3);
  for (int taps = 0; taps < 40 && !game().game_over; ++taps) Tap(), phone.Play(0.1);
  ASSERT_TRUE(Failed() && ek().Can_Retry());
  const float fired = game().clock_at_shot;
  ek().Retry();
  EXPECT_NEAR(game().countdown, fired + 1, 0.2);
}

}  // namespace
}  // namespace QV
