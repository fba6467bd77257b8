#include <gtest/gtest.h>

#include "ads/rules/interstitial_loop.h"
#include "policy/rules/ad_policies.h"

namespace QV::Policy {
namespace {

using Input = InterstitialLoop::Input;

TEST(Interstitials, WaitForTheirMoment) {
  const Input due{.Counter = 7,
                  .SecondsSinceLast = 120,
                  .SessionSeconds = 60,
                  .FailsThisSession = 3,
                  .DayOfLife = 9,
                  .CurrentLevel = 20,
                  .FailCount = 3};
  const auto outcome = [&](auto change) {
    static const InterstitialPolicy policy;
    Input input = due;
    change(input);
    return InterstitialLoop::Name(InterstitialLoop::Decide(&policy, nullptr, input).Outcome);
  };
  EXPECT_EQ(outcome([](Input&) {}), "Show");
  EXPECT_EQ(outcome([](Input& i) { i.SecondsSinceLast = INT_MAX; }), "Show");
  EXPECT_EQ(outcome([](Input& i) { i.SecondsSinceLast = 89; }), "HeldMinGap");
  EXPECT_EQ(outcome([](Input& i) { i.SessionSeconds = 39; }), "HeldWarmup");
  EXPECT_EQ(outcome([](Input& i) { i.FailsThisSession = 2; }), "HeldGrace");
  EXPECT_EQ(outcome([](Input& i) { i.DayOfLife = 2; }), "HeldGrace");
  EXPECT_EQ(outcome([](Input& i) { i.DayFirstSession = true, i.FailsThisSession = 6; }), "HeldGrace");
  EXPECT_EQ(outcome([](Input& i) { i.DayFirstSession = true, i.PlayStreak = 7; }), "Show");
  EXPECT_EQ(outcome([](Input& i) { i.DeclinedContinue = true; }), "HeldDeclinedContinue");
  EXPECT_EQ(outcome([](Input& i) { i.Counter = 6; }), "HeldInterval");
  EXPECT_EQ(outcome([](Input& i) { i.Counter = 6, i.DaysPlayedIndex = 7; }), "Show");
  EXPECT_EQ(outcome([](Input& i) { i.LevelPassed = true; }), "HeldLevelPassed");
  EXPECT_EQ(outcome([](Input& i) { i.FirstSession = true, i.CurrentLevel = 14; }), "HeldPeakRestore");
  EXPECT_EQ(outcome([](Input& i) { i.FirstSession = true, i.AdsThisSession = 6; }), "HeldPeakRestore");
  EXPECT_EQ(outcome([](Input& i) { i.FailCount = 1; }), "HeldPeakRestore");
  EXPECT_EQ(outcome([](Input& i) { i.FailCount = 1, i.Counter = 12; }), "Show");
  EXPECT_EQ(outcome([](Input& i) { i.CollapsibleJustShown = true; }), "HeldAfterCollapsible");
}

}  // namespace
}  // namespace QV::Policy
