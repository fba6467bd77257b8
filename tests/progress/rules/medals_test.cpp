#include "progress/rules/medals.h"

#include <gtest/gtest.h>

#include "progress/rules/challenge_links.h"

namespace QV::Policy {
namespace {

TEST(MedalArc, IsClimbedByLevel) {
  const int held[][2] = {{14, -1}, {15, 0}, {29, 0}, {30, 1}, {500, 18}, {1400, 30}, {9999, 30}};
  for (auto [level, index] : held) EXPECT_EQ(MedalArc::ArcIndexFor(level), index) << level;
  const int won[][2] = {{14, 0}, {15, -1}, {499, 18}, {500, -1}, {1399, 30}, {-1, -1}};
  for (auto [level, index] : won) EXPECT_EQ(MedalArc::ArcWonByPassing(level), index) << level;
  EXPECT_EQ(MedalArc::ReachableCount(), 19);
  EXPECT_EQ(MedalArc::NextNameFor(0), "Tin");
  EXPECT_EQ(MedalArc::NextBoundaryFor(499), 500);
  EXPECT_EQ(MedalArc::NextBoundaryFor(500), 0);
  EXPECT_FALSE(MedalArc::EveryRungHasABoundary(std::vector{30, 51}));
  EXPECT_EQ(ArcScreen::RowStateFor(0, 1), "current");
  EXPECT_EQ(ArcScreen::RowStateFor(0, 30), "earned");
  EXPECT_EQ(ArcScreen::RowStateFor(2, 30), "locked");
}

TEST(MedalLabel, StaysWithinItsRoom) {
  EXPECT_EQ(MedalLabel::Held(15), "MEDAL AT L15");
  EXPECT_EQ(MedalLabel::Held(125), "WHITE GOLD AT 125");
  EXPECT_EQ(MedalLabel::Held(10), "MEDAL AT 10");
  EXPECT_EQ(MedalLabel::Earned(1400), "SINGULARITY!");
  EXPECT_EQ(MedalLabel::EarnedOnPass(15), "FIRST MEDAL!");
  EXPECT_EQ(MedalLabel::Countdown(5, 50), "5 TO IRON");
  EXPECT_EQ(MedalLabel::Countdown(5, 15), "5 TO MEDAL");
  EXPECT_EQ(MedalLabel::Countdown(100, 1400), "100 TO MEDAL");
}

TEST(MedalDates, KeepTheGoodEntries) {
  const auto dates = MedalDates::Parse("30:11_10_2024|x:04_10_2024|15:2024-10-04|15:03_10_2024|50|15:04_10_2024|");
  EXPECT_EQ(MedalDates::Serialize(dates), "15:04_10_2024|30:11_10_2024");
  EXPECT_TRUE(MedalDates::Parse("").empty());
  EXPECT_EQ(MedalDates::DisplayFor("04_10_2024"), "4 Oct 2024");
  EXPECT_EQ(MedalDates::DisplayFor("4 Oct"), "");
}

TEST(MedalDates, TellTheDayOnlyWhenTheClimbWasSeen) {
  EXPECT_EQ(MedalDates::ReachedDay(15, std::vector{0, 0, 12, 20}), 3);
  EXPECT_EQ(MedalDates::ReachedDay(15, std::vector{20, 25}), 0);
  EXPECT_EQ(MedalDates::ReachedDay(15, std::vector{0, 20}), -1);
}

TEST(ChallengeLink, NamesOneLevel) {
  const std::string link = ChallengeLink::Build(42, 500), host(ChallengeLink::WebHost);
  EXPECT_EQ(link, "https://" + host + "/jj2/l/42");
  EXPECT_EQ(ChallengeLink::Build(501, 500), "");
  for (const char* tail : {"", "/", "/?a", "/#a", "?a=b/c", "#x"}) EXPECT_EQ(ChallengeLink::LevelFrom(link + tail), 42);
  for (const char* tail : {"x", "/x", "//", "000000", "%20"})
    EXPECT_EQ(ChallengeLink::LevelFrom(link + tail), 0) << tail;

  const std::string rest = "/jj2/l/7";
  EXPECT_EQ(ChallengeLink::LevelFrom("HTTPS://" + std::string(1, host[0] - 32) + host.substr(1) + rest), 7);
  for (const std::string& wrong :
       {"http://" + host + rest, "https://" + host + ":443" + rest, "https://me@" + host + rest,
        "https://" + host + "x" + rest, "https://" + host.substr(1) + rest, "https://" + host + "/JJ2/l/7",
        "https://" + host + "/jj2/l/", "https://" + host, std::string("https:"), std::string()})
    EXPECT_EQ(ChallengeLink::LevelFrom(wrong), 0) << wrong;
}

TEST(ChallengeLink, LeadsToReachedLevelsOnly) {
  EXPECT_EQ(ChallengeLink::RouteFor(20, 20, 500), "replay");
  EXPECT_EQ(ChallengeLink::RouteFor(21, 20, 500), "not_yet_reached");
  EXPECT_EQ(ChallengeLink::RouteFor(501, 501, 500), "invalid");
  EXPECT_EQ(ChallengeLink::RouteForUrl("hello", 20, 500), "invalid");
  EXPECT_EQ(ChallengeLink::ShareUrl(true, 20, 500, "store"), "store");
  EXPECT_EQ(LinkPreview::Title(9, 1), "Level 9 on jj 2");
  EXPECT_EQ(LinkPreview::Title(9, 3), "Beat Level 9 in fewer than 3 tries");
  EXPECT_TRUE(LinkPreview::AgreesWithLink(9, 500));
}

}  // namespace
}  // namespace QV::Policy
