/*
 * Checks the endless rounds mode: parsing level bands and their weights, picking a level per
 * round, and counting lives, revives and entry ads. The caller carries the used levels and the
 * last band from one pick to the next. A null policy stands for the defaults.
 */
#include "game/outcome/rules/rounds.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "policy/rules/core_policy.h"

namespace QV::Policy {
namespace {

using Bands = std::vector<Rounds::Band>;

TEST(Rounds, ReadTheirBandsAndWeights) {
  // Spaces and letter case are ignored, and "last" is one below the count passed in, here 499.
  EXPECT_EQ(Rounds::TryParseBands(" 1 - 20 , 21 - LAST ", 500), (Bands{{1, 20}, {21, 499}}));
  EXPECT_EQ(Rounds::TryParseBands("1-20,40-60", 500), (Bands{{1, 20}, {40, 60}}));
  // Bands must ascend without sharing a level, so 1-20,20-30 fails, while the gap accepted above
  // is fine.
  for (const char* wrong : {"", " ", "1-20,20-30", "0-5", "5-3", "1-last,5-10", "1-20,", "1-2-3", "a-5", "600-700"})
    EXPECT_FALSE(Rounds::TryParseBands(wrong, 500)) << wrong;
  CorePolicy core;
  // No level of this band exists, so the default bands are used instead.
  core.rounds_bands = "600-700";
  const Bands shipped{{1, 20}, {21, 50}, {51, 100}, {101, 200}, {201, 400}, {401, 499}};
  EXPECT_EQ(Rounds::Bands(&core, 500), shipped);
  EXPECT_EQ(Rounds::Bands(nullptr, 0), (Bands{{1, 1}}));
  for (const char* wrong : {"", "0,0,0", "50,1001", "-1,5", "5,,5"})
    EXPECT_FALSE(Rounds::TryParseWeights(wrong)) << wrong;
  EXPECT_EQ(Rounds::TryParseWeights("7"), (std::vector{7}));
}

TEST(Rounds, GrowHarderWithoutStandingStill) {
  const int weights[] = {50, 20, 5};
  // Weights go by distance from the centre band, (round - 1) / 2 here: round 3 centres on band 1.
  // The last band played gets 0, unless it is the sole band.
  EXPECT_EQ(Rounds::BandWeights(1, 6, 2, weights, -1), (std::vector{50, 20, 5, 0, 0, 0}));
  EXPECT_EQ(Rounds::BandWeights(2, 6, 2, weights, 0), (std::vector{0, 20, 5, 0, 0, 0}));
  EXPECT_EQ(Rounds::BandWeights(3, 6, 2, weights, 1), (std::vector{20, 0, 20, 5, 0, 0}));
  EXPECT_EQ(Rounds::BandWeights(99, 1, 2, weights, 0), (std::vector{50}));
  EXPECT_EQ(Rounds::CentreBand(11, 2, 6), 5);

  // A long run: no band twice running, no level twice while its band has unused ones.
  unsigned state = 1;
  // A fixed seed makes the run repeatable. The upper limit is exclusive and must exceed the lower
  // one.
  const auto range = [&](int min, int max) {
    state = state * 1103515245 + 12345;
    return min + static_cast<int>(state / 65536 % static_cast<unsigned>(max - min));
  };
  std::vector<int> used;
  int last_band = -1;
  for (int round = 1; round <= 60; ++round) {
    const auto [level, band] = Rounds::Pick(round, 500, nullptr, used, last_band, range);
    EXPECT_NE(band, last_band);
    EXPECT_TRUE(level >= 1 && level <= 499);
    EXPECT_EQ(std::ranges::find(used, level), used.end()) << level;
    used.push_back(level);
    last_band = band;
  }
  EXPECT_EQ(Rounds::Pick(5, 500, nullptr, used, last_band, nullptr).level, 1);
  const auto wild = [](int, int max) { return max + 7; };
  // An oversized roll is held to the end of the third band, 51 to 100.
  EXPECT_EQ(Rounds::Pick(1, 500, nullptr, {}, -1, wild).level, 100);
  std::vector<int> first_band(20);
  for (int i = 0; i < 20; ++i) first_band[i] = i + 1;
  EXPECT_EQ(Rounds::Pick(1, 21, nullptr, first_band, -1, wild).level, 20);  // all used: any of them again
}

TEST(Rounds, GiveAndTakeLives) {
  // The fifth pass earns a life, the fourth does not, and five lives is already the maximum.
  EXPECT_EQ(Rounds::LivesAfterPass(3, 5, nullptr).lives, 4);
  EXPECT_FALSE(Rounds::LivesAfterPass(3, 4, nullptr).gained);
  EXPECT_FALSE(Rounds::LivesAfterPass(5, 5, nullptr).gained);
  EXPECT_TRUE(Rounds::RunOver(Rounds::LivesAfterFail(1)));
  CorePolicy core;
  core.rounds_life_every = 0;
  EXPECT_FALSE(Rounds::LivesAfterPass(3, 5, &core).gained);
  core.rounds_revive_lives = 3;
  core.rounds_lives_max = 2;
  // The maximum of 2 caps the 3 lives asked for.
  EXPECT_EQ(Rounds::ReviveLives(&core), 2);
  EXPECT_TRUE(Rounds::ReviveOffered(nullptr, 0, true));
  EXPECT_FALSE(Rounds::ReviveOffered(nullptr, 1, true));
  // A first result, with no earlier best, is not announced.
  EXPECT_FALSE(Rounds::AnnounceNewBest(9, 0, false));
  EXPECT_TRUE(Rounds::AnnounceNewBest(9, 8, false));
  // The roll has to be below the percentage, so the default lies at 33.
  EXPECT_TRUE(Rounds::EntryAdDue(nullptr, 32));
  EXPECT_FALSE(Rounds::EntryAdDue(nullptr, 33));
  core.rounds_entry_ad_percent = 100;
  EXPECT_TRUE(Rounds::EntryAdDue(&core, 150));
}

}  // namespace
}  // namespace QV::Policy
