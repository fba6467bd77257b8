/*
 * Checks the statistics text with its markup removed, and that rows and headings without data are
 * left out.
 */
#include "progress/rules/stats_card.h"

#include <gtest/gtest.h>

#include <regex>

namespace QV::Policy {
namespace {

TEST(StatsCard, ShowsOnlyWhatThereIs) {
  const auto shown = [](const StatsCard::Facts& facts) {
    // The pos tags must go first: they stand between label and value and become a colon, while the
    // second pattern would strip them like the others.
    const std::string rows = std::regex_replace(StatsCard::Compose(facts), std::regex("<pos=[^>]*>"), ": ");
    return std::regex_replace(rows, std::regex("<[^>]*>"), "");
  };
  EXPECT_EQ(shown({}), "PROGRESS\nLevels passed: 0");
  EXPECT_EQ(shown({.RewardTarget = "skip",
                   .RewardDays = 1,
                   .NextMedalLevel = 30,
                   .LevelsPassed = 20,
                   .DotsShot = 3,
                   .DotsLanded = 2,
                   .DaysPlayed = 12345,
                   .StartedOn = ""}),
            "NEXT UP\nFree skip: in 1 day\nNext medal: level 30\n\n"
            "PROGRESS\nLevels passed: 20\nAccuracy: 66.7%\nDots shot: 3\nDots landed: 2\n\n"
            "STREAK\nDays played: 12,345");
}

}  // namespace
}  // namespace QV::Policy
