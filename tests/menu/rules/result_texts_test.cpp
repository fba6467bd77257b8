#include "menu/rules/result_texts.h"

#include <gtest/gtest.h>

namespace QV::Policy {
namespace {

TEST(ResultTexts, TellTimesInTheirLargestUnit) {
  const DateTime start = DateTime::Of(2026, 3, 6, 9);
  const struct {
    double seconds;
    const char *passed, *started;
  } cases[] = {
      {-60, "0 seconds", "0 seconds"},  // the clock was set back
      {1, "1 second", "1 second"},     {90, "1 minute", "1 minute"},   {2 * 3600 + 59 * 60, "2 hours", "2 hours"},
      {47 * 3600, "a day", "1 day"},   {48 * 3600, "2 days", "2 days"}};
  for (const auto& c : cases) {
    const DateTime now = start.AddSeconds(c.seconds);
    EXPECT_EQ(ResultTexts::PassedIn(42, start, now), std::string("Level 42 passed in ") + c.passed);
    EXPECT_EQ(ResultTexts::StartedAgo(start, now), std::string("You started ") + c.started + " ago");
  }
}

TEST(ResultTexts, CountInEnglish) {
  for (const auto& [number, text] : {std::pair{1, "1st"},
                                     {2, "2nd"},
                                     {3, "3rd"},
                                     {4, "4th"},
                                     {11, "11th"},
                                     {12, "12th"},
                                     {13, "13th"},
                                     {21, "21st"},
                                     {101, "101st"},
                                     {111, "111th"},
                                     {0, "0"}})
    EXPECT_EQ(ResultTexts::ToOrdinal(number), text);
  EXPECT_EQ(ResultTexts::FailedTimes(1, true), "and have failed just once...");
  EXPECT_EQ(ResultTexts::PassedOnAttempt(2, false), "Passed on your 2nd attempt!");
  EXPECT_EQ(ResultTexts::GetShareText(50), "I PASSED L50!");
  EXPECT_EQ(ResultTexts::GetFailShareText(43), "LEVEL 43. I QUIT. (I CAN'T QUIT.)");
}

}  // namespace
}  // namespace QV::Policy
