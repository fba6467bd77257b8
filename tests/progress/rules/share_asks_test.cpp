#include "progress/rules/share_asks.h"

#include <gtest/gtest.h>

#include "policy/rules/core_policy.h"
#include "progress/rules/share_texts.h"

namespace QV::Policy {
namespace {

TEST(ShareText, OpensWithWhatThePlayerDid) {
  EXPECT_EQ(ShareText::Standing(51, 50), "I'm on Level 51 of jj 2 with an Iron medal. Can you do better than me?");
  EXPECT_EQ(ShareText::Standing(9, 0), "I'm on Level 9 of jj 2! Can you do better than me?");
  EXPECT_EQ(ShareText::LevelPassed(9, 2), "I beat jj 2 Level 9 after 2 tries — can you do it in fewer?");
  EXPECT_EQ(ShareText::MedalMoment(15), "I just earned the Tin medal in jj 2. Think you can get there?");
  EXPECT_EQ(ShareText::MedalMoment(0), "I just earned a medal in jj 2. Think you can get there?");
  EXPECT_EQ(TenureShare::Opener(5, 0), "I've played jj 2 for 1 day in a row! Can you do better than me?");
}

TEST(ShareClaim, BoastsOfTheBestThing) {
  EXPECT_EQ(ShareClaim::BestClaim(15, 3, 1), "medal");
  EXPECT_EQ(ShareClaim::BestClaim(0, 3, 1), "streak");
  EXPECT_EQ(ShareClaim::BestClaim(0, 4, 500), "rank");
  EXPECT_EQ(ShareClaim::BestClaim(0, 4, 501), "");
  EXPECT_EQ(ShareClaim::RankText(0), "");
}

TEST(SharePhrases, AreChosenWithoutRepeating) {
  EXPECT_EQ(SharePhrases::Choose(nullptr, 19, 99, 0, ""), SharePhrases::None());
  const auto rival = SharePhrases::Choose(nullptr, 20, 30, 12, "");
  EXPECT_EQ(rival, (SharePhrases::Pick{"your_rival", "Share jj 2 with your rival", false}));
  EXPECT_EQ(SharePhrases::Choose(nullptr, 20, 30, 0, rival.Id).Id, "your_best_mate");
  EXPECT_EQ(SharePhrases::Choose(nullptr, 20, 29, 10, "").Id, "the_one_who_thinks_they_re_good");
  EXPECT_EQ(SharePhrases::MessageFor(rival, "Hi!"), "Share jj 2 with your rival. Hi!");
  EXPECT_EQ(SharePhrases::MessageFor(SharePhrases::None(), "Hi!"), "Hi!");
  EXPECT_EQ(SharePhrases::All(nullptr).size(), 24u);
}

TEST(SharePhrases, SplitIntoLeadAndMain) {
  EXPECT_EQ(SharePhrases::Lead(" SHARE jj 2 with your ex"), "Share jj 2 with");
  EXPECT_EQ(SharePhrases::Main(" SHARE jj 2 with your ex"), "your ex");
  EXPECT_EQ(SharePhrases::Lead("Dare a friend"), "");
  EXPECT_EQ(SharePhrases::Main("Dare a friend"), "Dare a friend");
  const auto& fallback = SharePhrases::DefaultNormal();
  EXPECT_EQ(SharePhrases::Parse("añb| |" + std::string(49, 'x'), fallback), fallback);
  EXPECT_EQ(SharePhrases::Parse("a|b| a", fallback), (std::vector<std::string>{"a", "b"}));
}

TEST(ShareBadge, LightsOnItsLevels) {
  const std::vector levels{24, 26};
  EXPECT_TRUE(ShareBadge::Lit(levels, false, 24, true, false));
  EXPECT_FALSE(ShareBadge::Lit(levels, true, 24, true, false));
  EXPECT_FALSE(ShareBadge::Lit(levels, false, 24, false, true));
  EXPECT_FALSE(ShareBadge::Lit(levels, false, 25, true, true));
}

TEST(ShareAsk, CountsTaps) {
  EXPECT_EQ(ShareAsk::Key(2), "pass_button");
  EXPECT_EQ(ShareAsk::Key(7), "");
  EXPECT_EQ(ShareAsk::Increment(-5), 1);
  EXPECT_EQ(ShareAsk::Increment(999'999), 1'000'000);
  EXPECT_EQ(ShareAsk::Increment(1'000'000), 1'000'000);
  EXPECT_EQ(ShareAsk::TapsJson(std::vector{0, 3, 0, 0, 2'000'000, 1, 9}),
            R"({"pass_button":3,"streak":1000000,"anniversary":1})");
  EXPECT_EQ(ShareAsk::TapsJson({}), "{}");
}

TEST(PassShare, OffersAfterAHardLevel) {
  const auto offers = [](int attempts, int so_far) {
    return PassShare::ShouldOffer(nullptr, {.SimpleMode = true, .Attempts = attempts, .OffersSoFar = so_far});
  };
  EXPECT_FALSE(offers(19, 0));
  EXPECT_TRUE(offers(20, 11));
  EXPECT_FALSE(offers(20, 12));
  EXPECT_TRUE(
      PassShare::ShouldOffer(nullptr, {.Attempts = 1, .OfferedToday = true, .OffersSoFar = 99, .Forced = true}));
  EXPECT_FALSE(
      PassShare::ShouldOffer(nullptr, {.SimpleMode = true, .Attempts = 20, .ExcludedMode = true, .Forced = true}));
  CorePolicy policy;
  policy.pass_share_extra_seconds = 10;
  EXPECT_EQ(PassShare::ExtraSeconds(&policy), 4);
}

TEST(TenureShare, AsksOnceForEachMilestone) {
  for (int streak = 1; streak < 40; ++streak) {
    const int expected = streak >= 30 && streak < 37 ? 30 : streak >= 7 && streak < 14 ? 7 : 0;
    EXPECT_EQ(TenureShare::DueStreakMilestone(nullptr, streak, {}), expected) << streak;
  }
  EXPECT_EQ(TenureShare::DueStreakMilestone(nullptr, 7, std::vector{7}), 0);
  EXPECT_EQ(TenureShare::DueStreakMilestone(nullptr, 365, std::vector{1, 2, 3, 4}), 0);
}

TEST(TenureShare, KeepsAnniversaries) {
  const DateTime installed = DateTime::Of(2024, 2, 29);
  EXPECT_EQ(TenureShare::YearsCompleted(installed, DateTime::Of(2025, 2, 27)), 0);
  for (int days = 0; days < 9; ++days)
    EXPECT_EQ(TenureShare::DueAnniversary(nullptr, installed, DateTime::Of(2025, 2, 28, 9).AddDays(days), {}),
              days < 7);
  EXPECT_EQ(TenureShare::YearsCompleted(installed, DateTime::Of(2020, 1, 1)), 0);
}

TEST(TenureShare, DecidesInOrder) {
  const DateTime today = DateTime::Of(2025, 10, 4), installed = DateTime::Of(2024, 10, 1);
  const auto decide = [&](bool arm, bool forced, std::optional<DateTime> last, bool asked) {
    return TenureShare::Decide(nullptr,
                               {.InMomentsArm = arm,
                                .Forced = forced,
                                .Streak = 7,
                                .InstallDay = installed,
                                .LastAsk = last,
                                .AskedToday = asked},
                               today);
  };
  EXPECT_EQ(decide(false, false, {}, false).Reason, "control");
  EXPECT_EQ(decide(true, false, {}, true).Reason, "asked_today");
  EXPECT_EQ(decide(true, false, today.AddDays(-6), false).Reason, "spacing");
  EXPECT_EQ(decide(true, false, today.AddDays(-7), false), (TenureShare::Decision{6, 1, ""}));
  EXPECT_TRUE(decide(false, true, {}, true).Ask());
  EXPECT_EQ(TenureShare::Decide(nullptr, {.InMomentsArm = true, .Streak = 7}, today).Surface, 5);
}

TEST(TenureShare, RemembersWhatWasAsked) {
  const char* stored = " 7,x,30,7,-3,0,+5,99999999999";
  EXPECT_EQ(TenureShare::ParseAsked(stored), (std::vector{7, 30}));
  EXPECT_EQ(TenureShare::WithAsked(stored, 100), "7,30,100");
  EXPECT_EQ(TenureShare::WithAsked(stored, 30), "7,30");
  EXPECT_EQ(TenureShare::WithAsked("", 7), "7");
}

}  // namespace
}  // namespace QV::Policy
