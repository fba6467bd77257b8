/*
 * Checks the decisions about ads, continues, skips, streaks, asks and remote content, which a
 * policy can tune. Each rule takes the policy as a pointer along with the facts of the moment and
 * returns a plain answer, so a test can flip one fact and see which limit decides. A null policy
 * stands for no tuning: the caller's own spacing stays, and optional offers such as the rewarded
 * continue are not made. Tests that change a policy do so step by step, so their later lines
 * depend on the earlier ones.
 */
#include "policy/rules/policy_decisions.h"

#include <gtest/gtest.h>

#include "base/date_stamps.h"
#include "policy/rules/ad_policies.h"
#include "policy/rules/player_norms.h"
#include "policy/rules/retention_policies.h"
#include "policy/rules/wall_policies.h"

namespace QV::Policy {
namespace {

using Gates = PolicyDecisions;

TEST(Walls, WidenTheSpacingAndNeverShortenIt) {
  WallPolicy wall;
  // Without a policy the caller's interval of 5 comes back.
  EXPECT_EQ(Gates::IntervalFor(nullptr, 40, 30, 5, true), 5);
  EXPECT_EQ(Gates::IntervalFor(&wall, 40, 19, 5, true), 5);
  // Widening begins at exactly 20 fails and only from the wall levels on; level 29 keeps 5 even
  // with 90 fails.
  EXPECT_EQ(Gates::IntervalFor(&wall, 40, 20, 5, true), 7);
  EXPECT_EQ(Gates::IntervalFor(&wall, 29, 90, 5, true), 5);
  // The caller's 12 is already wider than the policy would make it, and it must not shrink.
  EXPECT_EQ(Gates::IntervalFor(&wall, 40, 60, 12, true), 12);
  EXPECT_EQ(Gates::MinSecondsBetweenFor(&wall, 40, 45, true, 90), 150);
  EXPECT_EQ(Gates::MinSecondsBetweenFor(&wall, 40, 45, false, 90), 90);
  wall.wall_interval_max = 0;
  // A maximum of 0 does not act as a cap: 44 fails still widen 5 to 11.
  EXPECT_EQ(Gates::IntervalFor(&wall, 40, 20 + 6 * 4, 5, false), 11);
}

TEST(Continues, AreOfferedWithinTheirCaps) {
  WallPolicy wall;
  // The defaults describe a continue that is offered, so each line below that is refused names the
  // one fact that refuses it.
  struct Ask {
    int used_level = 0, used_session = 0, since_offer = 9, declines = 0, extra = -1;
    float closeness = 0.6f;
    bool record = false, rebuy = false, arm = false;
  };
  const auto offered = [&](const Ask& a) {
    return Gates::ShouldOfferRewardedContinue(&wall, {.CurrentLevel = 30,
                                                      .FailCount = 8,
                                                      .ContinuesThisLevel = a.used_level,
                                                      .ContinuesThisSession = a.used_session,
                                                      .ExtraContinues = a.extra,
                                                      .FailsSinceOffer = a.since_offer,
                                                      .Declines = a.declines,
                                                      .Closeness = a.closeness,
                                                      .Record = a.record,
                                                      .SameShotRebuy = a.rebuy,
                                                      .CapsArm = a.arm});
  };
  EXPECT_TRUE(offered({}));
  EXPECT_FALSE(offered({.used_level = 2}));
  // One extra continue raises the level's cap from two to three, so a third is offered.
  EXPECT_TRUE(offered({.used_level = 2, .extra = 1}));
  // With this flag the ordinary caps do not hold: four on the level and five in the session are
  // still fine.
  EXPECT_TRUE(offered({.used_level = 4, .used_session = 5, .arm = true}));
  EXPECT_FALSE(offered({.used_session = 3}));
  EXPECT_FALSE(offered({.since_offer = 1}));
  // One fail since the last offer is too soon, but a record or buying the same shot again lifts
  // that wait.
  EXPECT_TRUE(offered({.since_offer = 1, .record = true}));
  EXPECT_TRUE(offered({.since_offer = 1, .rebuy = true}));
  EXPECT_FALSE(offered({.declines = 3}));
  EXPECT_FALSE(offered({.closeness = 0.5f}));
  // Even with the best closeness there is no offer without a policy.
  EXPECT_FALSE(Gates::ShouldOfferRewardedContinue(
      nullptr, {.CurrentLevel = 30, .FailCount = 8, .FailsSinceOffer = 9, .Closeness = 1}));

  EXPECT_EQ(Gates::ContinueDeclinesToday(nullptr, 3, "", "02_01_2024"), 2);  // a new day brings one offer back
  EXPECT_EQ(Gates::ContinueDeclinesToday(nullptr, 3, "02_01_2024", "02_01_2024"), 3);
}

TEST(NearMisses, AreForgivenOnlyBelowTheWalls) {
  WallPolicy wall;
  // The one forgiven case; each line below changes a single value from it: the level, the count
  // already used, the position of the shot, the closeness.
  EXPECT_TRUE(Gates::ShouldForgiveNearMiss(&wall, 29, 0, 3, 4, 0.75f));
  EXPECT_FALSE(Gates::ShouldForgiveNearMiss(&wall, 30, 0, 3, 4, 0.75f));
  EXPECT_FALSE(Gates::ShouldForgiveNearMiss(&wall, 29, 1, 3, 4, 0.75f));
  EXPECT_FALSE(Gates::ShouldForgiveNearMiss(&wall, 29, 0, 4, 4, 0.75f));
  EXPECT_FALSE(Gates::ShouldForgiveNearMiss(&wall, 29, 0, 3, 4, 0.74f));
}

TEST(AppOpenAds, RampUpOverTheFirstDates) {
  AppOpenPolicy ads;
  // The limits are read from the policy, so new defaults do not break this test. The date before
  // `first` must still be refused.
  const int first = ads.min_play_dates + 1, level = ads.min_level;
  EXPECT_FALSE(Gates::AllowsAppOpen(&ads, first - 1, level, 0));
  // One cap for each of the first three dates; the last one then stays. Below the cap an ad is
  // allowed, at the cap it is not.
  const int caps[] = {ads.ramp_first_day_max, ads.ramp_second_day_max, ads.max_per_day};
  for (int day = 0; day < 3; ++day) {
    EXPECT_TRUE(Gates::AllowsAppOpen(&ads, first + day, level, caps[day] - 1)) << day;
    EXPECT_FALSE(Gates::AllowsAppOpen(&ads, first + day, level, caps[day])) << day;
  }
  // A daily maximum of 0 means no limit, not no ads.
  ads.max_per_day = 0;
  EXPECT_TRUE(Gates::AllowsAppOpen(&ads, first + 5, level, 1000));

  ads.load_retry_first_seconds = 10;
  ads.load_retry_max_seconds = 120;
  // The wait doubles from the second failure on: 10, 20, 40, 80, then 160 is held at 120. No
  // failure and one failure both wait 10.
  const float waits[] = {10, 10, 20, 40, 80, 120, 120};
  for (int failures = 0; failures < 7; ++failures)
    EXPECT_EQ(Gates::AppOpenRetrySeconds(&ads, failures), waits[failures]) << failures;
  // Doubling this often would overflow, so the wait has to reach its limit without that.
  EXPECT_EQ(Gates::AppOpenRetrySeconds(&ads, 2'000'000'000), 120);
}

TEST(Skips, ComeAfterTheirFails) {
  SkipPolicy skip;
  EXPECT_TRUE(Gates::OffersRewardedSkip(&skip, 70, 1, 0));
  EXPECT_FALSE(Gates::OffersRewardedSkip(&skip, 69, 1, 0));
  EXPECT_FALSE(Gates::OffersRewardedSkip(&skip, 70, 2, 0));
  EXPECT_TRUE(Gates::OffersRewardedSkip(&skip, 12, 0, 12));
  EXPECT_EQ(Gates::RungFromTargetSeconds(250, 25, 40, 3, 500), 100);
  // The result is kept between 3 and 500, here at the lower end.
  EXPECT_EQ(Gates::RungFromTargetSeconds(1, 900, 40, 3, 500), 3);
  // With nothing to divide by, the given default of 40 is used.
  EXPECT_EQ(Gates::RungFromTargetSeconds(250, 0, 40, 3, 500), 40);
}

TEST(Streaks, SurviveShortAbsences) {
  StreakPolicy streak;
  EXPECT_EQ(Gates::StreakAfterAbsence(&streak, 10, 2), 10);
  // A short absence leaves the streak alone, a medium one costs part of it, here 3 of 10, and a
  // long one ends it.
  EXPECT_EQ(Gates::StreakAfterAbsence(&streak, 10, 5), 7);
  EXPECT_EQ(Gates::StreakAfterAbsence(&streak, 10, 90), 0);
  EXPECT_EQ(Gates::StreakAfterAbsence(nullptr, 10, 1), 0);
  // The streak of 3 is already below the kept minimum. Raising it to 5 would reward staying away.
  streak.min_streak = 5;
  EXPECT_EQ(Gates::StreakAfterAbsence(&streak, 3, 90), 3) << "an absence must not lengthen a streak";
  streak.pause_enabled = false;
  EXPECT_EQ(Gates::StreakAfterAbsence(&streak, 10, 1), 0);
  EXPECT_EQ(Gates::NextStreakMilestone(nullptr, 7), 14);
  // After the last milestone the answer is 0, so callers must not read it as a day.
  EXPECT_EQ(Gates::NextStreakMilestone(nullptr, 150), 0);
}

TEST(Xp, CountsAndRanks) {
  XpPolicy xp;
  EXPECT_EQ(Gates::XpForLevelCleared(&xp, 0, false), 65);
  EXPECT_EQ(Gates::XpForLevelCleared(&xp, 10, true), 575);
  EXPECT_EQ(Gates::XpForDayPlayed(&xp, 30), 1000);
  EXPECT_EQ(Gates::XpForStreakMilestone(&xp, nullptr, 21), 3000);
  EXPECT_EQ(Gates::XpRank(-5), 0);
  EXPECT_EQ(Gates::XpRank(1499), 0);
  // The threshold belongs to the higher rank: 1499 is still rank 0, 1500 is rank 1.
  EXPECT_EQ(Gates::XpRank(1500), 1);
  EXPECT_EQ(Gates::XpRank(250000), 8);
  // At the top rank nothing is left to gain, so the answer is 0 and not a negative number.
  EXPECT_EQ(Gates::XpToNextRank(250000), 0);
}

TEST(Asks, FollowMedalsAndWalls) {
  SharePolicy share;
  const int medals[] = {30, 50, 70, 85, 100, 115, 125};
  // The last tier is an index into the medals, with -1 for none: tier 0 is level 30, so after
  // sharing there 50 is only one tier on and 70 is two.
  const auto offered = [&](int level, bool shared, int asks, int last_tier) {
    return Gates::ShouldOfferMedalShare(&share, medals, level,
                                        {.AlreadyShared = shared, .SoFar = asks, .LastTier = last_tier});
  };
  EXPECT_TRUE(offered(30, false, 0, -1));
  EXPECT_FALSE(offered(31, false, 0, -1));
  EXPECT_FALSE(offered(125, false, 0, -1)) << "only the first six medals";
  EXPECT_FALSE(offered(50, true, 1, 0)) << "two medals apart after sharing";
  EXPECT_TRUE(offered(70, true, 1, 0));
  // Four asks are enough, even if the player never shared.
  EXPECT_FALSE(offered(70, false, 4, 0));

  using Now = Gates::RatingMoment;
  // A moment at which rating is offered; the checks below change one field each.
  const Now now{.LevelJustPassed = 31, .Fails = 20, .ClearedAWall = true, .DaysPlayed = 2};
  // Takes a pointer to the field and works on a copy, so one check cannot affect the next.
  const auto rates = [&](int Now::*field, int value) {
    Now other = now;
    other.*field = value;
    return Gates::ShouldOfferRating(&share, other);
  };
  EXPECT_TRUE(Gates::ShouldOfferRating(&share, now));
  EXPECT_FALSE(rates(&Now::DaysSinceLastAsk, 29));
  EXPECT_FALSE(rates(&Now::Fails, 21));
  EXPECT_FALSE(rates(&Now::LastAskLevel, 31));
  EXPECT_EQ(Gates::PreferredAskVia159Explained(true, true, {}).Key, "rate");
}

TEST(Norms, GradeAPlayersTrouble) {
  const LevelNorm::Norm norm{5, 10, 20, 100, true, true};
  // The norm's 10 and 20 are the borders, and each belongs to the harder grade: 10 is already at
  // the wall, 20 is already stuck.
  const std::pair<int, const char*> grades[] = {{9, "playing"}, {10, "at_wall"}, {19, "at_wall"}, {20, "stuck"}};
  for (const auto& [fails, grade] : grades) EXPECT_EQ(Gates::GradeStuckness(norm, fails).Grade, grade) << fails;
  EXPECT_TRUE(Gates::GradeStuckness(norm, 9).FromBandFallback);
  EXPECT_EQ(Gates::GradeStuckness(35, false, 100), "no_norm");

  // The result is the middle of the sorted counts, 2, so the single 9 does not pull it up as it
  // would the mean of 2.5. Nine counts are too few and give 0.
  const int fails[] = {9, 0, 0, 1, 1, 2, 2, 3, 3, 4};
  EXPECT_EQ(PlayerNorms::PersonalFailNorm(fails), 2);
  EXPECT_EQ(PlayerNorms::PersonalFailNorm(std::span(fails).first(9)), 0);
}

TEST(Content, ProtectsTheWallsFromRemoteLevels) {
  // Spaces around the key are ignored, and 30 is the last level allowed. A key that is not a
  // number is refused too, so bad input cannot reach a wall.
  EXPECT_TRUE(Gates::AllowsRemoteLevelConfig(" 30 "));
  for (const char* key : {" 31 ", "35", "abc", "", " "}) EXPECT_FALSE(Gates::AllowsRemoteLevelConfig(key)) << key;
  EXPECT_EQ(Gates::LevelConfigFields::KindOf("ppMode"), Gates::LevelFieldKind::Bool);
  // Field names are matched with their case.
  EXPECT_EQ(Gates::LevelConfigFields::KindOf("ppmode"), Gates::LevelFieldKind::Unknown);
  EXPECT_FALSE(Gates::ShouldOpenEndOfContentPicker(nullptr, 501, 500));
}

TEST(DateStamps, ReadTheirOlderForms) {
  const DateTime moment = DateTime::Of(2024, 3, 5, 17, 4, 9);
  using Form = DateStamps::StampForm;
  // Three spellings of the same moment. The form tells the caller whether the stored text is
  // already canonical or came from an older way of writing it.
  const std::pair<const char*, Form> texts[] = {{"05_03_2024 17_04_09", Form::Canonical},
                                                {"05_03_2024 05_04_09_PM", Form::LegacyInvariant},
                                                {"05_03_2024 05_04_09_p.m.", Form::LegacyCulture}};
  for (const auto& [text, form] : texts) {
    EXPECT_EQ(DateStamps::TryParse(text).Form, form) << text;
    EXPECT_EQ(DateStamps::TryParse(text).Moment, moment) << text;
  }
  // A trailing space, single digits or a lone marker must not pass as a date. The moment is then
  // the default value, so the form has to be checked before it is used.
  for (const char* wrong : {"", "5_3_2024 17_04_09", "05_03_2024 17_04_09 ", "p.m."}) {
    EXPECT_EQ(DateStamps::TryParse(wrong).Form, Form::None) << wrong;
    EXPECT_EQ(DateStamps::TryParse(wrong).Moment, DateTime{}) << wrong;
  }
  EXPECT_EQ(DateStamps::InstallDateForWire("05_03_2024"), "2024-03-05");
  // Only the stored day-first form is converted; a text already in the other order gives an empty
  // result and is not passed through.
  EXPECT_EQ(DateStamps::InstallDateForWire("2024-03-05"), "");
}

}  // namespace
}  // namespace QV::Policy
