// Levels of sticks, as they are played.
#include <gtest/gtest.h>

#include "game/mechanics/pp/pp_mechanic.h"
#include "game/outcome/fail_staging.h"
#include "tests/game/table.h"

namespace QV {
namespace {

using Policy::PPMiss;

class Sticks : public LevelTable {
 protected:
  PPMechanic& pp() { return Played<PPMechanic>(); }
  using Info = DotRotationManager::DotInfoPtr;

  std::vector<Info> Free() {
    std::vector<Info> free;
    for (const auto& info : ring().dots_circulating)
      if (info->sprite->name() == "Empty_Stick") free.push_back(info);
    return free;
  }
  // Seconds from the tap until the next dot comes by the sticks.
  float Until_It_Comes_By() {
    const float r = DotGameManager::kDotRadius * game().dot_queue.front()->world_scale().x;
    return 1.1f * game().moveInTime * (0.475f - 0.75f * r) / 1.475f;
  }
  bool Stands_Ready(float windows = 0.5f) {
    const float scale = game().dot_queue.front()->world_scale().x, soon = Until_It_Comes_By();
    const auto free = Free();
    return std::any_of(free.begin(), free.end(), [&](const Info& info) {
      return Apart(In(soon, info->angle), 270) <
             windows * PPMiss::WindowHalfDegrees(scale, ring().radius, info->precision);
    });
  }
  void Play_On() {
    for (double t = 0; t < 60 && !game().game_over; t += Phone::kFrame)
      if (!game().dot_queue.empty() && Stands_Ready())
        Tap(), phone.Play(0.2);
      else
        phone.Play(Phone::kFrame);
  }
};

TEST_F(Sticks, EveryLevelOfTheGameCanBeWonWithTaps) {
  for (const int level : Levels_Of(Kind::PP)) {
    Begin(level);
    Play_On();
    EXPECT_TRUE(Passed()) << "level " << level << ", source " << game().jj2_row.Source << ": " << game().totalDots
                          << " left";
  }
}

TEST_F(Sticks, AShotThatFindsNoStickIsGivenBackAndTheLevelCanBeWon) {
  Begin(Kind::PP, 3);
  const auto shot = game().dot_queue.front();
  const float scale = shot->world_scale().x;
  const auto severity = [&] {  // of the ring as it stands
    float least = 1;
    for (const Info& info : Free())
      least = std::min(least, PPMiss::Severity(Apart(info->angle / engine::kDegrees, 270),
                                               PPMiss::WindowHalfDegrees(scale, ring().radius, info->precision)));
    return least;
  };
  while (Stands_Ready(2) || !Stands_Ready(2.5f)) phone.Play(Phone::kFrame);
  Tap();
  phone.Play(0.3);
  ASSERT_TRUE(Failed() && pp().Can_Retry());
  EXPECT_TRUE(game().outcome->fail->what.severity > 0 && game().outcome->fail->what.severity < 1);
  EXPECT_NEAR(severity(), game().outcome->fail->what.severity, 0.01f) << "one sees by how much it missed";
  EXPECT_NEAR(shot->world_position().y,
              game().centre_dot->world_position().y - ring().radius - 0.75f * DotGameManager::kDotRadius * scale,
              0.001f);
  for (const auto& end : pp().free_ends)
    EXPECT_LT(engine::Length(end.mark->world_position() - end.stick->world_position()), 0.15f) << "open ends go along";
  pp().Retry();
  EXPECT_FALSE(Failed() || pp().Can_Retry());
  EXPECT_EQ(game().totalDots, 3);
  Play_On();
  EXPECT_TRUE(Passed());
}

// A block is met from below; so is the dot before, when the second tap comes too soon for it to have been counted.
TEST_F(Sticks, WhatIsSolidStopsAShotAndWhatHasLandedStays) {
  for (const bool block : {true, false}) {
    Begin(Kind::PP, 13);
    const auto ready = [&] {
      if (!block) return Stands_Ready();
      const auto& all = ring().dots_circulating;
      return std::any_of(all.begin(), all.end(), [&](const Info& info) {
        return info->block && Apart(In(Until_It_Comes_By(), info->angle), 270) < 1;
      });
    };
    while (!ready()) phone.Play(Phone::kFrame);
    const auto shot = game().dot_queue[block ? 0 : 1];
    Tap();
    if (!block) phone.Play(0.03), Tap();
    phone.Play(0.05);
    ASSERT_TRUE(Failed()) << block;
    EXPECT_EQ(pp().pp_missed_dot, shot);
    EXPECT_LT(shot->world_position().y, game().centre_dot->world_position().y - ring().radius);
    EXPECT_EQ(game().totalDots, 3);
    pp().Retry();
    EXPECT_EQ(game().totalDots, block ? 3 : 2);
    EXPECT_EQ(Free().size(), block ? 3u : 2u);
    Play_On();
    EXPECT_TRUE(Passed()) << block;
  }
}

// A wide stick a little off may be the better aim than a thin one that is nearer.
TEST_F(Sticks, TheStickThatIsBestHitTakesTheDot) {
  Begin(Kind::PP, 2);
  ring().rot_speed = 0;
  const auto free = Free();
  const auto stand = [&](std::size_t i, float degrees, float precision) {
    free[i]->angle = degrees * engine::kDegrees;
    free[i]->precision = precision;
  };
  stand(0, 271, 0.42f);
  stand(1, 268.8f, 1);
  stand(2, 90, 1);
  phone.Play(Phone::kFrame);
  const auto dot = game().dot_queue.front();
  Tap();
  phone.Play(0.2);
  EXPECT_EQ(free[1]->entangled_obj, dot);
  EXPECT_FALSE(free[0]->entangled_obj || Failed());
  EXPECT_NEAR(dot->world_position().x, 0, 0.001f);  // it stays where it came by
  EXPECT_EQ(game().totalDots, 2);
}

}  // namespace
}  // namespace QV
