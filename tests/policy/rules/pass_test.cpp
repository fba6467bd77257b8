/*
 * Checks what follows a passed level: the dance of the dots, how long the result is held, how taps
 * change that, and how the pass is recorded. A dance runs from a style drawn by seed to its shape,
 * then to ranks and target angles, and last to timings that share out the hold. The seed is the
 * only source of chance, so equal input must give equal output. One test switches on a static norm
 * table and has to switch it off again at its end.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <set>

#include "game/outcome/rules/pass_choreography.h"
#include "game/outcome/rules/pass_hold.h"
#include "policy/rules/core_policy.h"
#include "policy/rules/level_norm.h"
#include "progress/rules/pass_records.h"

namespace QV::Policy {
namespace {

using Dance = PassChoreography;

TEST(PassChoreography, NeverRepeatsAStyleAndKeepsItsSeed) {
  std::set<int> drawn;
  for (int seed = 0; seed < 200; ++seed) {
    // Runs the previous style through 0 to 4, so each style is tested as the one to avoid.
    const int last = seed % 5;
    const int style = Dance::StyleFor(1, seed, last);
    EXPECT_NE(style, last);
    drawn.insert(style);
    // With 0 as the first argument there is no dance, whatever the seed.
    EXPECT_EQ(Dance::StyleFor(0, seed, last), 0);
    EXPECT_EQ(Dance::ShapeFor(style, 2, seed).SpinClimax, Dance::ShapeFor(style, 2, seed).SpinClimax);
  }
  // Avoiding the last style must not make another unreachable: 1 to 4 all turn up, and 0 never
  // does.
  EXPECT_EQ(drawn, (std::set{1, 2, 3, 4}));
  // An unknown style falls back to 0 instead of reading outside the known ones.
  EXPECT_EQ(Dance::ShapeFor(7, 1, 5).Style, 0);

  const Dance::Shape calm = Dance::ShapeFor(4, 1, 9), wild = Dance::ShapeFor(4, 2, 9);
  EXPECT_FLOAT_EQ(wild.SpinClimax, calm.SpinClimax * 1.25f);
  EXPECT_FLOAT_EQ(wild.BurstMax, 5.55f);
  EXPECT_LE(wild.ZoomPoint, 1.9f);
  const Dance::Chaos chaos = Dance::ChaosFor(1, 9, calm, {});
  // With one dot there is nothing to spread, so its burst is exactly the maximum.
  EXPECT_EQ(chaos.Burst, (std::vector{calm.BurstMax}));
  EXPECT_GT(chaos.SpinDegPerSecond[0] * calm.SpinSign, 0);
}

TEST(PassChoreography, SortsTheDotsEvenlyByTheShortestWay) {
  // Ranks go by the angle within one turn: -0.5 becomes 5.78 and 7 becomes 0.72. The order is
  // therefore 0.1, 0.72, 3, 5.78, which gives the ranks 2, 3, 0, 1.
  const std::vector<float> angles{3, -0.5f, 0.1f, 7};
  EXPECT_EQ(Dance::RanksFor(angles), (std::vector{2, 3, 0, 1}));
  const auto targets = Dance::TargetsFor(angles);
  std::vector<float> sorted;
  float drift = 0;
  for (std::size_t i = 0; i < angles.size(); ++i) {
    drift += Dance::Wrap(targets[i] - angles[i]);
    sorted.push_back(targets[i]);
  }
  // The moves should nearly cancel out, so the dots spread evenly without the whole ring turning.
  EXPECT_NEAR(drift, 0, 0.7);
  // Ranks 2 and 0 of four are two quarter turns apart, which is π.
  EXPECT_NEAR(std::abs(Dance::Wrap(targets[0] - targets[2])), std::numbers::pi, 1e-5);
  EXPECT_NEAR(Dance::TargetsFor(std::vector{1.25f})[0], 1.25f, 1e-6);
  EXPECT_TRUE(Dance::TargetsFor({}).empty());
  // From 3 to -3 the short way leads over π, so the end is -3 + 2π = 3.283185 and not a swing back
  // through 0.
  EXPECT_NEAR(Dance::AngleAt(3, -3, 1, 0, 0), 3.283185f, 1e-5);

  // Each row is a permutation, so no two dots share a turn: forward, backward, even ranks before
  // odd ones, and out over the even places and back over the odd.
  const int expected[4][5] = {{0, 1, 2, 3, 4}, {4, 3, 2, 1, 0}, {0, 3, 1, 4, 2}, {0, 2, 4, 3, 1}};
  for (int order = 0; order < 4; ++order)
    for (int rank = 0; rank < 5; ++rank) EXPECT_EQ(Dance::CascadeIndexFor(rank, 5, order), expected[order][rank]);
  // A lone dot has no one to wait for; dividing by count - 1 would fail here.
  EXPECT_EQ(Dance::StaggerFor(1, 1, 0.3f), 0);
  EXPECT_FLOAT_EQ(Dance::StaggerFor(4, 5, 0.3f), 0.3f);
}

TEST(PassChoreography, SplitsTheHoldAndEasesWithoutJumps) {
  const struct {
    int style;
    float hold, burst, stagger, sort;
  } cases[] = {{0, 1.2f, 0, 0.12f, 0.6f}, {1, 3.5f, 0.525f, 0.3f, 1.925f}, {3, 3.5f, 0.175f, 1.2f, 1.225f}};
  for (const auto& c : cases) {
    const auto shape = Dance::ShapeFor(c.style, 1, 3);
    EXPECT_FLOAT_EQ(Dance::BurstSecondsFor(c.hold, shape), c.burst);
    EXPECT_FLOAT_EQ(Dance::StaggerMaxFor(c.hold, shape), c.stagger);
    EXPECT_FLOAT_EQ(Dance::SortSecondsFor(c.hold, shape), c.sort);
    // The climax comes when all three parts have run. For style 1 that is 0.525 + 0.3 + 1.925 =
    // 2.75 of the 3.5 held, so time is left to see the result.
    EXPECT_FLOAT_EQ(Dance::ClimaxSecondsFor(c.hold, shape), c.burst + c.stagger + c.sort);
  }
  for (float overshoot : {0.f, 1.7f}) {
    float before = 0;
    // Runs past both ends on purpose: the ease must stay at 0 before the start and at 1 after the
    // end. At steps of 0.001, a change above 0.02 would show as a jump.
    for (float p = -0.1f; p < 1.1f; p += 0.001f) {
      const float now = Dance::SortEase(p, overshoot);
      EXPECT_NEAR(now, before, 0.02f) << p;
      before = now;
    }
    EXPECT_EQ(before, 1);
  }
  // The zoom first dips below its start, is still at 95 percent of the target at 1.06, and then
  // settles on exactly 1.5.
  EXPECT_NEAR(Dance::ZoomAt(0.05f, 1, 1.5f), 0.94f, 1e-5);
  EXPECT_NEAR(Dance::ZoomAt(1.06f, 1, 1.5f), 1.425f, 1e-5);
  EXPECT_EQ(Dance::ZoomAt(5, 1, 1.5f), 1.5f);
  // Progress is negative before a dot's turn, so callers must expect values below 0. A duration of
  // 0 counts as finished and avoids the division.
  EXPECT_LT(Dance::ProgressFor(0, 0.5f, 0.3f, 1), 0);
  EXPECT_EQ(Dance::ProgressFor(0, 0.5f, 0.3f, 0), 1);
}

TEST(PassHold, GrowsWithTheDaysAndShrinksForTheImpatient) {
  EXPECT_FLOAT_EQ(PassHold::SecondsFor(false, nullptr, {.Level = 10, .FailCount = 50, .ClearedWall = true}), 1.2f);
  EXPECT_FLOAT_EQ(PassHold::SecondsFor(false, nullptr, {.Level = 40, .FailCount = 25}), 5.1f);
  EXPECT_FLOAT_EQ(PassHold::SecondsFor(false, nullptr, {.Level = 40, .FailCount = 25, .Replay = true}), 3.5f);
  // The first flag halves the hold: 3.5 becomes 1.75.
  EXPECT_FLOAT_EQ(PassHold::SecondsFor(true, nullptr, {.Level = 40, .FailCount = 25, .ClearedWall = true}), 1.75f);

  const struct {
    int day;
    float base, seconds;
  } journey[] = {{0, 3.5f, 2.205f}, {7, 3.5f, 3.185f}, {90, 3.5f, 3.99f}, {30, 5.7f, 5}};
  for (const auto& c : journey)
    EXPECT_NEAR(PassJourney::SecondsFor(nullptr, c.base, 40, c.day, false), c.seconds, 1e-4) << c.day;
  CorePolicy core;
  // Days that do not rise, are not finite numbers, or are too few make the whole list invalid. The
  // base of 3 is then returned unscaled.
  for (const char* days : {"1,3,3,14,30", "1,x,7,14,30", "1,3", "", "1,3,7,14,Infinity"}) {
    core.pass_journey_days = days;
    EXPECT_FALSE(PassJourney::Valid(&core)) << days;
    EXPECT_EQ(PassJourney::SecondsFor(&core, 3, 40, 7, false), 3);
  }

  // Six skips halve the hold, but not below 1.75: 3 would give 1.5 and is raised. A hold that is
  // already shorter, like 1, must not grow.
  EXPECT_EQ(PassAdapt::Apply(nullptr, 5, 6), 2.5f);
  EXPECT_EQ(PassAdapt::Apply(nullptr, 3, 6), 1.75f);
  EXPECT_EQ(PassAdapt::Apply(nullptr, 1, 6), 1);
  // The skip count stops at 50, and a negative stored count is treated as 0 before one is added.
  EXPECT_EQ(PassAdapt::AfterSkip(50), 50);
  EXPECT_EQ(PassAdapt::AfterSkip(-3), 1);
  EXPECT_EQ(PassAdapt::AfterWatched(0), 0);
}

TEST(PassTap, SkipsOrExtends) {
  EXPECT_FALSE(PassTap::SkipAllowed(nullptr, true, false, 0, PassTap::kAnyTime));
  EXPECT_FALSE(PassTap::SkipAllowed(nullptr, true, false, 1, 0.5f));
  EXPECT_TRUE(PassTap::SkipAllowed(nullptr, true, false, 1, 1));
  // Without the setting a tap leaves the exit where it was. With it a tap adds 1, up to the limit
  // of 20.
  EXPECT_EQ(PassTap::NextExitSeconds(nullptr, 3, 2.5f), 3);
  CorePolicy core;
  core.pass_tap_enabled = true;
  EXPECT_EQ(PassTap::NextExitSeconds(&core, 3, 2.5f), 4);
  EXPECT_EQ(PassTap::NextExitSeconds(&core, 19.5f, 2), 20);
  EXPECT_EQ(PassTap::RevAfterTap(&core, 1.9f), 2);
  EXPECT_EQ(PassTap::RevAfter(0.5f, 1), 0);
  EXPECT_EQ(PassTap::SpinDegPerSecond(100, 1), 260);
}

TEST(PassRecords, CountAPassOnceAndKeepTheLargerFails) {
  // The stored mark joins date and level, so a pass counts again only when one of them changes.
  // Level 0 is not a level and does not count.
  EXPECT_FALSE(PassCount::ShouldCount("07_03_2025|12", "07_03_2025", 12));
  EXPECT_TRUE(PassCount::ShouldCount("07_03_2025|12", "07_03_2025", 13));
  EXPECT_TRUE(PassCount::ShouldCount("07_03_2025|12", "08_03_2025", 12));
  EXPECT_FALSE(PassCount::ShouldCount("", "07_03_2025", 0));
  // With the flag the larger count wins, otherwise the second one is taken as it is. Negative
  // counts become 0.
  EXPECT_EQ(PassRecord::FinalFailsFor(9, 4, true), 9);
  EXPECT_EQ(PassRecord::FinalFailsFor(9, 4, false), 4);
  EXPECT_EQ(PassRecord::FinalFailsFor(-1, -1, true), 0);
  EXPECT_EQ(PassRecord::AttemptsFromFails(0), 1);
}

TEST(VictoryLap, NeedsAQuickLevelBelow) {
  EXPECT_EQ(VictoryLap::LapLevelFor(50, 49, false), 0);  // no norms, no lap
  // Must come after the first check, which expects no norms.
  LevelNorm::UseJjTableForTests = true;
  // The lap is sought below the current level, even though 80 has been passed.
  EXPECT_EQ(VictoryLap::LapLevelFor(50, 80, true), 49);
  EXPECT_EQ(VictoryLap::LapLevelFor(450, 449, false), 449);
  EXPECT_EQ(VictoryLap::LapLevelFor(300, 299, false), 0);
  EXPECT_EQ(VictoryLap::LapLevelFor(40, 39, false), 30 - 1);  // the quick ones end at 29
  EXPECT_TRUE(VictoryLap::ShouldOffer(true, {.CurrentLevel = 16, .LastPassed = 15, .Fails = 3}));
  EXPECT_FALSE(VictoryLap::ShouldOffer(true, {.CurrentLevel = 16, .LastPassed = 15, .Fails = 2}));
  EXPECT_FALSE(
      VictoryLap::ShouldOffer(true, {.CurrentLevel = 16, .LastPassed = 15, .Fails = 3, .AlreadyOffered = true}));
  EXPECT_TRUE(LevelNorm::For(31, false).IsMeasured());
  EXPECT_TRUE(LevelNorm::For(436, true).IsFallback);
  EXPECT_FALSE(LevelNorm::For(1303, true).HasData);
  // The flag is static and outlives this test; left on, it would change other tests in the same
  // program that expect no norms.
  LevelNorm::UseJjTableForTests = false;
}

}  // namespace
}  // namespace QV::Policy
