#include <gtest/gtest.h>

#include "ads/rules/interstitial_loop.h"
#include "policy/rules/ad_policies.h"

namespace QV::Policy {
namespace {

using Moment = InterstitialLoop::Input;

TEST(Interstitials, WaitForTheirMoment) {
  const Moment due{.Counter = 7,
                   .SecondsSinceLast = 120,
                   .SessionSeconds = 60,
                   .FailsThisSession = 3,
                   .DayOfLife = 9,
                   .CurrentLevel = 20,
                   .FailCount = 3};
  const auto outcome = [&](auto change) {
    static const InterstitialPolicy policy;
    Moment input = due;
    change(input);
    return InterstitialLoop::Name(InterstitialLoop::Decide(&policy, nullptr, input).Outcome);
  };
  EXPECT_EQ(outcome([](Moment&) {}), "Show");
  EXPECT_EQ(outcome([](Moment& i) { i.SecondsSinceLast = INT_MAX; }), "Show");
  EXPECT_EQ(outcome([](Moment& i) { i.SecondsSinceLast = 89; }), "HeldMinGap");
  EXPECT_EQ(outcome([](Moment& i) { i.SessionSeconds = 39; }), "HeldWarmup");
  EXPECT_EQ(outcome([](Moment& i) { i.FailsThisSession = 2; }), "HeldGrace");
  EXPECT_EQ(outcome([](Moment& i) { i.DayOfLife = 2; }), "HeldGrace");
  EXPECT_EQ(outcome([](Moment& i) { i.DayFirstSession = true, i.FailsThisSession = 6; }), "HeldGrace");
  EXPECT_EQ(outcome([](Moment& i) { i.DayFirstSession = true, i.PlayStreak = 7; }), "Show");
  EXPECT_EQ(outcome([](Moment& i) { i.DeclinedContinue = true; }), "HeldDeclinedContinue");
  EXPECT_EQ(outcome([](Moment& i) { i.Counter = 6; }), "HeldInterval");
  EXPECT_EQ(outcome([](Moment& i) { i.Counter = 6, i.DaysPlayedIndex = 7; }), "Show");
  EXPECT_EQ(outcome([](Moment& i) { i.LevelPassed = true; }), "HeldLevelPassed");
  EXPECT_EQ(outcome([](Moment& i) { i.FirstSession = true, i.CurrentLevel = 14; }), "HeldPeakRestore");
  EXPECT_EQ(outcome([](Moment& i) { i.FirstSession = true, i.AdsThisSession = 6; }), "HeldPeakRestore");
  EXPECT_EQ(outcome([](Moment& i) { i.FailCount = 1; }), "HeldPeakRestore");
  EXPECT_EQ(outcome([](Moment& i) { i.FailCount = 1, i.Counter = 12; }), "Show");
  EXPECT_EQ(outcome([](Moment& i) { i.CollapsibleJustShown = true; }), "HeldAfterCollapsible");
}

}  // namespace
}  // namespace QV::Policy
