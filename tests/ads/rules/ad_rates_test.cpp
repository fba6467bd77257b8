#include "ads/rules/ad_rates.h"

#include <gtest/gtest.h>

namespace QV::Policy {
namespace {

int Lowest(int low, int) { return low; }

AdRates::Input Returning() {
  AdRates::Input in;
  in.DayUser = 10, in.TotalPlayDates = 5, in.CurrentLevel = 120, in.FailCount = 9;
  in.RoundsPlayed = 20, in.SessionSeconds = 100, in.AdFreeSeconds = 90, in.AdPhasingStart = 110;
  return in;
}

TEST(AdRates, FallBackToTheBuiltInCurve) {
  AdRates::Input in = Returning();
  for (const char* config :
       {"", "no JSON", "[1]", R"({"default":{"state":"use_local"}})", R"({"default":{"state":1}})"})
    EXPECT_EQ(AdRates::Limit(config, in, Lowest), 10) << config;
  in.RoundsPlayed = 2;
  EXPECT_EQ(AdRates::Limit("", in, Lowest), 110);

  AdRates::Input first;
  first.FirstSession = first.FirstAttemptToday = true;
  first.CurrentLevel = 10, first.FailCount = 2, first.DotCompletionRatio = 0.9f;
  EXPECT_EQ(AdRates::Limit("", first, Lowest), 174);
}

TEST(AdRates, FollowTheRemoteCurve) {
  AdRates::Input in = Returning();
  const struct {
    const char* curve;
    int limit;
  } cases[] = {
      {R"("curve":"1")", 27},                 // half-way from 40 to 10, and 2 for the fails
      {R"("curve":"2","ramp_rate":"0")", 5},  // a ramp without length leads nowhere
      {R"("curve":"4","ramp_rate":"1")", 5},
      {R"("curve":"5")", 12},  // ten levels past the day's start
      {R"("curve":"6")", 5000},
      {R"("curve":"6","rand_min":"2")", 0},
      {R"("curve":"7","fixed_rate":"1")", 4},
      {R"("curve":"8")", 0},
      {R"("curve":"8","time_before":"91")", 5000},
      {R"("curve":5)", 0},  // a number is no text: curve 8
      {R"("curve":"9","ad_rate_4":"95")", 7},
      {R"("curve":"9")", 0},
      {R"("curve":"77")", 10},
  };
  for (const auto& c : cases) {
    const std::string fields = std::string(R"({"state":"use_this",)") + c.curve + "}";
    EXPECT_EQ(AdRates::Limit(R"({"default":)" + fields + "}", in, Lowest), c.limit) << c.curve;
    EXPECT_EQ(AdRates::Limit(R"({"10":)" + fields + R"(,"default":{"state":"use_local"}})", in, Lowest), c.limit);
  }
  in.FirstAttemptToday = true;
  EXPECT_EQ(AdRates::Limit(R"({"10":{"state":"on"}})", in, Lowest), 5000);
  EXPECT_EQ(AdRates::Field(R"({"cooldown":{"inter_min":"4","inter_max":9}})", "cooldown", "inter_min"), "4");
  EXPECT_FALSE(AdRates::Field(R"({"cooldown":{"inter_min":"4","inter_max":9}})", "cooldown", "inter_max"));
}

}  // namespace
}  // namespace QV::Policy
