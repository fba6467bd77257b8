/*
 * Checks the share-card rules by their exact results: which moment of play is worth a card, how
 * moments and boards become text and are read back, and what a card says and where its preview
 * sits. Moments built by the For functions feed the wording, the stored text and the choice of
 * what to send. The tests share no state.
 */
#include "progress/rules/share_cards.h"

#include <gtest/gtest.h>

#include "base/numbers.h"

namespace QV::Policy {
namespace {

using Moment = ShareCards::Moment;
using Pin = ShareCards::Pin;

TEST(ShareMoments, AreWorthACardWhenWonOrHard) {
  // Passing 14 means arriving at 15, where a medal waits, so the moment carries 15. Passing 15 is
  // a plain level, with -1 where the medal has 0, and its -5 minutes become 0.
  EXPECT_EQ(ShareCards::ForPass(14, 2, 1, 5), (Moment{"medal", 15, 2, 1, 0, 0, 0, 5}));
  EXPECT_EQ(ShareCards::ForPass(15, 2, 1, -5), (Moment{"level", 15, 2, 1, -1, 0, 0, 0}));
  EXPECT_EQ(ShareCards::ForMedal(14), ShareCards::ForProgress(14));
  EXPECT_TRUE(ShareCards::Notable(nullptr, 14, 1));
  EXPECT_FALSE(ShareCards::Notable(nullptr, 40, 19));
  EXPECT_TRUE(ShareCards::Notable(nullptr, 40, 20));
  for (int left = 0; left < 5; ++left) EXPECT_EQ(ShareCards::NearMiss(nullptr, left), left == 1 || left == 2);
}

TEST(ShareMoments, SendTheFreshestThing) {
  const Moment passed = ShareCards::ForPass(40, 23, 3, 95), missed = ShareCards::ForNearMiss(41, 5, 1);
  EXPECT_EQ(ShareCards::WhatShareSends(true, passed, missed, 41, 5), passed);
  EXPECT_EQ(ShareCards::WhatShareSends(false, passed, missed, 41, 5), missed);
  EXPECT_EQ(ShareCards::WhatShareSends(true, {}, missed, 41, 5), missed);
  // The miss was on try 5, so at try 6 it is stale and the older pass goes out. With neither at
  // hand, plain progress is sent.
  EXPECT_EQ(ShareCards::WhatShareSends(false, passed, missed, 41, 6), passed);
  EXPECT_EQ(ShareCards::WhatShareSends(false, {}, missed, 42, 5), ShareCards::ForProgress(42));
}

TEST(ShareMoments, AreStoredAsText) {
  const Moment moment = ShareCards::ForPass(40, 23, 3, 95);
  EXPECT_EQ(ShareCards::Encode(moment), "level|40|23|3|-1|0|0|95");
  EXPECT_EQ(ShareCards::TryDecode(ShareCards::Encode(moment)), moment);
  EXPECT_EQ(ShareCards::TryDecode("close|40|23|3|-1|0"), (Moment{"close", 40, 23, 3, -1, 0, 0, 0}));
  for (const char* wrong : {"", "level|1|2|3|4", "level|1|2|3|4|5|6|7|8", "anniversary|1|2|3|4|5", "level|1|x|3|4|5"})
    EXPECT_FALSE(ShareCards::TryDecode(wrong)) << wrong;
}

TEST(ShareMoments, MeasureTheTimeOnALevel) {
  const DateTime start = DateTime::Of(2024, 10, 4, 23, 59);
  // Half minutes go to the even number: 90 seconds are 1.5 and give 2, and 150 are 2.5 and also
  // give 2. Ten seconds count as a whole minute, a clock set back as 0.
  const int cases[][2] = {{-60, 0}, {10, 1}, {90, 2}, {150, 2}, {3600, 60}};
  for (auto [seconds, minutes] : cases)
    EXPECT_EQ(ShareCards::MinutesBetween(start, start.AddSeconds(seconds)), minutes);
  // Calendar days are counted with both ends: 90 seconds after 23:59 it is 00:00:30 on the next
  // day, which makes 2.
  EXPECT_EQ(ShareCards::DaysOn(start, start.AddSeconds(90)), 2);
  EXPECT_EQ(ShareCards::DaysOn(start, start.AddDays(-3)), 1);
}

TEST(ShareBoards, AreStoredAsText) {
  ShareCards::Board board{.Level = 31, .Tries = 4, .Left = 2};
  board.Pins = {{.Angle = -90, .Reach = 1.05f, .Size = 0.075f, .Label = "12", .Spoke = true, .Dot = true},
                {.Angle = 359.96f, .Reach = 1, .Size = 0.05f, .Label = "x", .Dot = true, .Hit = true, .Block = true}};
  // Angles are tenths of a degree within one turn, so -90 becomes 2700, while 359.96 rounds to
  // 3600 and wraps to 0. Reach and size are thousandths. The flags add up from spoke 1, dot 2 and
  // hit 4; the label x and the block flag are left out.
  EXPECT_EQ(ShareCards::EncodeBoard(board), "b1|31|4|2|338|2700,1050,75,3,12;0,1000,50,6,");

  board.Pins.push_back({.Angle = 12.35f, .Size = 0.01f, .SpikeAngle = 45, .SpikeReach = 0.9f, .Width = 0.2f});
  const std::string text = ShareCards::EncodeBoard(board);
  // One spike turns the whole text into b2, where each pin has three more values and block adds 8,
  // so the second pin's flags grow from 6 to 14.
  EXPECT_EQ(text, "b2|31|4|2|338|2700,1050,75,3,12,0,0,0;0,1000,50,14,,0,0,0;124,0,10,0,,450,900,200");
  const auto read = ShareCards::DecodeBoard(text);
  ASSERT_TRUE(read);
  EXPECT_EQ(ShareCards::EncodeBoard(read), text);
  EXPECT_EQ(read->HitCount(), 1);
  EXPECT_TRUE(read->Pins[2].IsSpike());
}

TEST(ShareBoards, RefuseDamagedTexts) {
  const std::string pin = "2700,1050,75,3,12";
  ASSERT_TRUE(ShareCards::DecodeBoard("b1|1|0|0|338|" + pin));
  // Each text spoils the one read above in a single respect, such as a capital B, level 0, 97 pins
  // or size 0. Flag 8 is refused in b1, where the writer leaves block out.
  for (const std::string& wrong :
       {std::string(), "B1|1|0|0|338|" + pin, "b1|0|0|0|338|" + pin, "b1|1|0|0|901|" + pin, "b1|1|0|0|0|" + pin,
        std::string("b1|1|0|0|338|"), "b1|1|0|0|338|" + Join(std::vector<std::string>(97, pin), ";"),
        "b2|1|0|0|338|" + pin, std::string("b1|1|0|0|338|2700,1050,0,3,12"),
        std::string("b1|1|0|0|338|2700,1050,75,8,"), std::string("b1|1|0|0|338|2700,1050,75,3,12345"),
        std::string("b2|1|0|0|338|2700,1050,75,3,,0,0,5")})
    EXPECT_FALSE(ShareCards::DecodeBoard(wrong)) << wrong;
}

TEST(ShareBoards, SpreadTheDotsOfAPass) {
  using Dots = std::vector<ShareCards::PoseDot>;
  EXPECT_NEAR(ShareCards::PassPose(9, 1, Dots{{200, 0, "", true}})->Pins[0].Angle, 200, 1e-3);
  const auto board = ShareCards::PassPose(9, 1, Dots{{20, 0.9f, "abc", true}, {10, 0, "7", true}});
  ASSERT_EQ(board->Pins.size(), 2u);
  // The dots are sorted by angle and spread evenly round their mean: 10 and 20 have the mean 15,
  // and 90 to either side of it gives 285 and 105. A lone dot keeps its angle.
  EXPECT_NEAR(board->Pins[0].Angle, 285, 1e-3);
  EXPECT_NEAR(board->Pins[1].Angle, 105, 1e-3);
  EXPECT_EQ(board->Pins[0].Label, "7");
  EXPECT_FLOAT_EQ(board->Pins[1].Size, 0.4f);
  EXPECT_FALSE(ShareCards::PassPose(9, 1, Dots(97)));
}

TEST(ShareCardTexts, TellTheMoment) {
  const struct {
    Moment moment;
    const char *headline, *subline, *detail, *number;
  } cases[] = {{ShareCards::ForPass(40, 23, 3, 95), "LEVEL 40 BEATEN", "23 tries in 2 hrs", "23 tries in 2 hrs", "40"},
               {ShareCards::ForMedal(30), "BRONZE MEDAL", "Level 30 reached", "Level 30", "30"},
               {ShareCards::ForStreak(7), "DAY STREAK", "Played 7 days in a row", "", "7"},
               {ShareCards::ForAnniversary(2, 1, 44), "YEARS OF jj 2", "Still playing, on level 44",
                "Still playing, on level 44", "2"},
               {ShareCards::ForNearMiss(31, 4, 1), "1 DOT AWAY", "From beating level 31, on try 4", "on try 4", "31"},
               {ShareCards::ForProgress(2), "I'M ON LEVEL 2", "1 level passed", "1 level passed", "2"}};
  for (const auto& c : cases) {
    EXPECT_EQ(ShareCards::Headline(c.moment), c.headline);
    EXPECT_EQ(ShareCards::Subline(c.moment), c.subline);
    EXPECT_EQ(ShareCardV2::Detail(c.moment), c.detail);
    EXPECT_EQ(ShareCards::BigNumber(c.moment), c.number);
  }
  EXPECT_EQ(ShareCards::TriesLine(2, 3, 0), "2 tries over 3 days");
  EXPECT_EQ(ShareCards::DateLine(DateTime::Of(2024, 10, 4)), "4 OCT 2024");
}

TEST(ShareCardTexts, RoundTheTimeTaken) {
  // The unit changes before rounding could fill it: 1409 minutes are 23 hours, but 1410 would
  // round to 24 and so become 1 day. The largest int must come through without overflow.
  const std::pair<int, const char*> cases[] = {
      {0, "1 min"},     {59, "59 min"},  {60, "1 hr"},    {89, "1 hr"},     {90, "2 hrs"},
      {1409, "23 hrs"}, {1410, "1 day"}, {2159, "1 day"}, {2160, "2 days"}, {2147483647, "1491308 days"}};
  for (const auto& [minutes, text] : cases) EXPECT_EQ(ShareCards::TimeTaken(minutes), text);
  const int hats[][2] = {{0, 0}, {1, 0}, {10, 9}, {13, 9}, {14, 10}, {365, 12}};
  for (auto [days, hat] : hats) EXPECT_EQ(ShareCards::HatIndexFor(days), hat) << days;
}

TEST(ShareCardTexts, MarkNumbersAndFoldPreviews) {
  EXPECT_EQ(ShareCards::EmphasiseNumbers("a 12 b3", "<", ">"), "a <12> b<3>");
  EXPECT_EQ(ShareCards::EmphasiseNumbers("day", "<", ">"), "day");
  EXPECT_EQ(ShareCard::PreviewFor("I’m  in — look\nhttps://x.y #tag"), "I'm in - look");
  EXPECT_EQ(ShareCard::PreviewFor("https://x.y #tag"), "Share jj 2 with a friend");
}

TEST(ShareCardPreview, FitsAboveTheSheet) {
  const auto placement = ShareCards::PreviewPlacement(1920, 100, 0.5f, 1080, 1350);
  const float half = ShareCards::PreviewBoxHeight(1080, 1350) * placement.Scale / 2;
  // Heights run up from the middle of the screen: the top limit is 960 less the inset of 100 and a
  // margin of 48, and the sheet over the lower half ends at 0.
  EXPECT_LE(placement.CentreY + half, 960 - 100 - 48 + 0.01f);
  EXPECT_GE(placement.CentreY - half, 48 - 0.01f);
  EXPECT_FLOAT_EQ(ShareCards::PreviewPlacement(1920, 0, 0.5f, 0, 0).Scale, 0.9f);
}

TEST(ShareCardV2, IsDrawnForItsArm) {
  int v2 = 0;
  for (int i = 0; i < 1000; ++i) v2 += ShareCardV2::InV2Arm(nullptr, "install-" + Text(i));
  // For an even split of 1000 the standard deviation is about 16, so 80 leaves room for five of
  // them.
  EXPECT_NEAR(v2, 500, 80);
  EXPECT_FALSE(ShareCardV2::InV2Arm(nullptr, ""));
  EXPECT_TRUE(ShareCardV2::Draws_V2(nullptr, "", 1));
  EXPECT_EQ(ShareCardV2::DiscWord(ShareCards::ForProgress(3)), "LEVEL");
  EXPECT_EQ(ShareCardV2::Statement(ShareCards::ForProgress(3)), "");
}

}  // namespace
}  // namespace QV::Policy
