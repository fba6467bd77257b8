// Levels with queues on four sides, as they are played.
#include <gtest/gtest.h>

#include <array>
#include <numeric>

#include "core/preferences.h"
#include "game/mechanics/kk/kk_mechanic.h"
#include "game/mechanics/kk/rules/kk_queues.h"
#include "game/rules/core_feel.h"
#include "tests/game/table.h"

namespace QV {
namespace {

using Policy::KKQueues;

class FourSides : public LevelTable {
 protected:
  KKMechanic& kk() { return Played<KKMechanic>(); }
  std::array<int, 4> Waiting() {
    std::array<int, 4> dots;
    for (int side = 0; side < 4; ++side) dots[side] = static_cast<int>(kk().queues[side].size());
    return dots;
  }

  void Tap_Side(int side) { Tap(game().View_Camera()->WorldToScreen(kk().queues[side].front()->world_position())); }

  // May a dot of that side leave now without meeting one on the ring?
  bool Clear(int side) {
    const engine::Object& dot = *kk().queues[side].front();
    const float seconds = kk().pace_alt ? kk().kk_level.ShotTimeAlt : game().moveInTime;
    const auto entry = static_cast<float>(KKQueues::EntryDegrees(side)) * engine::kDegrees;
    const engine::Vec3 hub = game().centre_dot->world_position();
    for (const auto& info : ring().dots_circulating) {
      const bool swells = kk().kk_level.PulseEvery > 0 && info->sprite->name() == "Dot_Blank";
      const float met = info->sprite->world_scale().x * (swells && !kk().pulse_swollen ? 1.4f : 1);
      const float room = 1.2f * DotGameManager::kDotRadius * (dot.world_scale().x + met);
      for (float t = 0; t <= 1; t += 0.1f) {
        const auto on_ring =
            ring().CalculateNewPosition(hub, In(t * seconds, info->angle) * engine::kDegrees, ring().radius);
        const auto flying = ring().CalculateNewPosition(hub, entry, ring().radius + (1 - t) * kk().kk_gap);
        if (engine::Distance(on_ring, flying) < room) return false;
      }
    }
    return true;
  }
  void Play_On() {
    for (double t = 0; t < 30 && !game().game_over; t += Phone::kFrame) {
      std::vector<int> sides = kk().kk_level.Choose ? std::vector<int>() : kk().Volley_For({});
      for (int side = 0; side < 4 && kk().kk_level.Choose && sides.empty(); ++side)
        if (!kk().queues[side].empty() && !kk().in_flight[side] && Clear(side)) sides = {side};
      if (!sides.empty() && std::all_of(sides.begin(), sides.end(), [&](int side) { return Clear(side); }))
        Tap_Side(sides.front());
      else
        phone.Play(Phone::kFrame);
    }
    phone.Play(0.1);
  }
};

TEST_F(FourSides, EveryLevelOfTheGameCanBeWonWithTaps) {
  for (const int level : Levels_Of(Kind::KK)) {
    Begin(level);
    Play_On();
    EXPECT_TRUE(Passed()) << "level " << level << ", source " << game().jj2_row.Source << ": " << game().totalDots
                          << " left";
  }
}

TEST_F(FourSides, AVolleyIsHeardAndFeltAsOneShot) {
  Begin(Kind::KK, 2);
  game().core_feel->ClassicDotFeel = false;  // landings are felt from the second day on
  engine::TakePlayedSounds();
  engine::Haptics::TakePlayed();
  Tap();
  EXPECT_EQ(engine::TakePlayedSounds().size(), 1u);
  phone.Play(0.2);
  EXPECT_EQ(engine::TakePlayedSounds().size(), 1u);  // the landing of all four
  EXPECT_EQ(engine::Haptics::TakePlayed().size(), 2u);
  EXPECT_EQ(phone.state().dots_shot, 4);
  EXPECT_EQ(phone.state().dots_landed, 4);
}

TEST_F(FourSides, AFailedVolleyIsGivenBackAndTheLevelCanBeWon) {
  Begin(Kind::KK, 2);
  std::array<int, 4> before{};
  for (int taps = 0; taps < 10 && !game().game_over; ++taps) before = Waiting(), Tap(), phone.Play(0.12);
  ASSERT_TRUE(Failed() && kk().Can_Retry());
  kk().Retry();
  EXPECT_FALSE(Failed() || kk().Can_Retry());
  EXPECT_EQ(Waiting(), before);
  const int left = std::accumulate(before.begin(), before.end(), 0);
  EXPECT_EQ(game().totalDots, left);
  EXPECT_EQ(ring().dots_circulating.size(), static_cast<std::size_t>(16 - left));
  Play_On();
  EXPECT_TRUE(Passed());
}

// A side is fired into a blank while the dot of an earlier tap still flies, or has landed and is not counted yet.
TEST_F(FourSides, WhatAnEarlierTapHadSentIsNeitherLostNorDoubled) {
  for (const auto& [pause, left] : {std::pair{0.0, 4}, std::pair{0.085, 3}}) {
    Begin(Kind::KK, 11);
    const auto blank = ring().dots_circulating.front();
    while (Apart(In(static_cast<float>(pause) + 0.07f, blank->angle), 180) > 1) phone.Play(Phone::kFrame);
    Tap_Side(0);
    phone.Play(pause);
    Tap_Side(1);
    phone.Play(0.1);
    ASSERT_TRUE(Failed() && kk().Can_Retry()) << pause;
    const std::size_t landed = ring().dots_circulating.size() - 2;
    const auto apart = [&] { return ring().dots_circulating.back()->angle - blank->angle; };
    const float place = apart();
    kk().Retry();
    EXPECT_EQ(game().totalDots, left);
    EXPECT_EQ(game().dot_queue.size(), static_cast<std::size_t>(left));
    EXPECT_EQ(landed, static_cast<std::size_t>(4 - left));
    EXPECT_NEAR(apart(), place, 1e-5);
    Play_On();
    EXPECT_TRUE(Passed()) << pause;
  }
}

TEST_F(FourSides, ATouchChoosesItsSideAndNoOther) {
  Begin(Kind::KK, 11);
  EXPECT_TRUE(game().kk_choose_symbol->object().active());
  for (const int side : {3, 1, 2}) {
    const auto dot = kk().queues[side].front();
    while (!Clear(side)) phone.Play(Phone::kFrame);
    const auto place = game().View_Camera()->WorldToScreen(dot->world_position());
    Tap(place);
    EXPECT_EQ(game().last_shot_dot, dot) << side;
    EXPECT_TRUE(kk().queues[side].empty());
    Tap(place);  // nothing left there
    EXPECT_EQ(game().last_shot_dot, dot);
    phone.Play(0.3);
  }
  EXPECT_EQ(phone.state().dots_shot, 3);
}

}  // namespace
}  // namespace QV
