#include <gtest/gtest.h>

#include <cmath>

#include "ads/rules/allocator.h"
#include "ads/rules/offer_algorithms.h"
#include "ads/rules/promo_scheduler.h"
#include "ads/rules/skip_cluster.h"
#include "policy/rules/kill_switch.h"
#include "policy/rules/retention_policies.h"

namespace QV::Policy {
namespace {

TEST(SkipCluster, OffersOneWayAndCountsAds) {
  using Option = SkipCluster::Option;
  EXPECT_EQ(SkipCluster::Choose(true, true).First, Option::UseHeld);
  EXPECT_EQ(SkipCluster::Choose(false, true).First, Option::Rewarded);
  EXPECT_FALSE(SkipCluster::Choose(false, false).Has(Option::None));
  EXPECT_EQ(SkipCluster::CentreBetween(300, 100, 40), 200);
  for (const auto& [hero, row] : {std::pair{NAN, 100.f}, {100.f, 100.f}, {300.f, NAN}})
    EXPECT_EQ(SkipCluster::CentreBetween(hero, row, 40), 40);

  EXPECT_EQ(SkipCluster::RewardedProgressToast(4, 5), "Ad 1 of 5 Watched!\n4 More to Unlock a Skip");
  EXPECT_EQ(SkipCluster::RewardedProgressToast(5, 5), "Ad Watched!\n5 More to Unlock a Skip");
  EXPECT_EQ(SkipCluster::RewardedProgressToast(0, 0), "Ad Watched!\n1 More to Unlock a Skip");
  const int remaining[][3] = {{4, 5, 1}, {0, 5, 5}, {3, 0, 1}, {7, 5, 1}};
  for (const auto& [watched, required, left] : remaining) EXPECT_EQ(SkipCluster::RemainingFor(watched, required), left);
  const int legacy[][3] = {{5, 2, 3}, {5, 0, 5}, {5, 6, 0}, {0, 0, 0}};
  for (const auto& [basis, left, watched] : legacy) EXPECT_EQ(SkipCluster::WatchedFromLegacy(basis, left), watched);
}

TEST(SkipOffers, FollowThePlayerAndKeepTheirOrder) {
  PlayerContext player;
  player.HasPersonalHistory = true;
  player.SecondsSinceLastSession = 86400;
  player.DaysOnThisLevel = 2;
  for (const auto& [norm, trigger] : {std::pair{7, 14}, {19, 38}, {20, 40}, {0, 40}}) {
    player.PersonalFailNorm = norm;
    EXPECT_EQ(OfferAlgorithms::ComebackGrantTrigger(nullptr, player).TriggerFails, trigger) << norm;
  }
  player.LevelDifficulty = {5, 20, 60, 100, false, true};
  EXPECT_EQ(OfferAlgorithms::RewardedSkipTrigger(nullptr, player).Basis, "level_norm");
  EXPECT_EQ(OfferAlgorithms::OrderedEligibility(nullptr, player).Rewarded.TriggerFails, 60);
  player.LevelDifficulty.FailsP90 = 30;
  const auto both = OfferAlgorithms::OrderedEligibility(nullptr, player);
  EXPECT_EQ(both.Rewarded.TriggerFails, 41);
  EXPECT_EQ(both.Rewarded.Basis, "ordered");
  player.SecondsSinceLastSession = 86399;
  EXPECT_EQ(OfferAlgorithms::ComebackGrantTrigger(nullptr, player).Basis, "cold_start");
  player.AdsAbandoned = 3;
  EXPECT_EQ(OfferAlgorithms::RewardedSkipTrigger(nullptr, player).TriggerFails, 90);
}

TEST(Promotions, KeepToTheirBudget) {
  const PromoPolicy policy;
  const auto allows = [&](int attempts, int session, int today) {
    const PromoBudgetState state{attempts, session, today};
    return PromoScheduler::BudgetAllows(&policy, &state);
  };
  EXPECT_TRUE(allows(3, 1, 3));
  EXPECT_FALSE(allows(2, 0, 0));
  EXPECT_FALSE(allows(3, 2, 2));
  EXPECT_FALSE(allows(3, 0, 4));
}

TEST(Promotions, GoToTheMostUsefulOne) {
  const PromoPolicy policy;
  PlayerContext player;
  player.DaysPlayed = 2;
  const auto score = [&](const PromoCandidate& candidate, int days, const PlayerContext* context) {
    return PromoScheduler::ScoreFor(
        &policy, candidate, {.level_passed = true, .current_level = 60, .days_played = days, .context = context});
  };
  EXPECT_EQ(score({"rate", 240, true}, 2, nullptr), 0);
  EXPECT_FLOAT_EQ(score({"rate", 480, true}, 3, nullptr), 1.2f);
  EXPECT_FLOAT_EQ(score({"rate", 240, true, 3}, 3, nullptr), 1.2f / 27);
  EXPECT_FLOAT_EQ(score({"reminders", 90, true}, 2, nullptr), 0.8f);
  EXPECT_FLOAT_EQ(score({"reminders", 90, true}, 2, &player), 0.55f);
  KillSwitch off;
  off.policies.algo_promo_select = false;
  EXPECT_FLOAT_EQ(PromoScheduler::WeightFor(policy.Find("reminders"), &off, &player), 0.8f);

  const PromoBudgetState state{3, 0, 0};
  const PromoCandidate candidates[] = {{"share", 100, true}, {"colors", 200, true}, {"zoom", 400, true}};
  const auto chosen = [&](bool passed) {
    return PromoScheduler::SelectPromo(
        &policy, &state, candidates,
        {.level_passed = passed, .level_failed = !passed, .current_level = 60, .days_played = 9});
  };
  EXPECT_EQ(chosen(true), "colors") << "the first of equals";
  EXPECT_EQ(chosen(false), "");

  EXPECT_EQ(DecisionAlgorithms::ReminderHour(nullptr, player, 3, 10).Value, 20);
  EXPECT_EQ(DecisionAlgorithms::ReminderHour(nullptr, player, -1, 10).Value, 10);
}

TEST(Allocator, GivesAMomentToOneAsk) {
  using Category = Allocator::Category;
  const Allocator::Candidate asks[] = {{"share", Category::Social, 40, true, true},
                                       {"rate", Category::Social, 90, true, true}};
  EXPECT_EQ(Allocator::Select("medal", asks, {false, 100, 60, false}).Key, "rate");
  EXPECT_EQ(Allocator::Select("medal", asks, {true, 100, 60, false}).Reason, "session_cap");
  EXPECT_EQ(Allocator::Select("medal", asks, {false, 59, 60, false}).Reason, "cooldown");
  EXPECT_EQ(Allocator::Select("medal", asks, {false, 100, 60, true}).Reason, "negative_event");
  EXPECT_EQ(Allocator::Select("session_end", asks, {}).Reason, "wrong_category");
  EXPECT_EQ(Allocator::Select("first_try_pass", {}, {}).Reason, "moment_none");
}

}  // namespace
}  // namespace QV::Policy
