#include "ads/rules/house_ads.h"

#include <gtest/gtest.h>

#include "ads/rules/app_open_wait.h"
#include "policy/rules/core_policy.h"

namespace QV::Policy {
namespace {

TEST(HouseAds, TakeASlotOnlyWhenSwitchedOn) {
  CorePolicy core;
  const auto shows = [&](const HouseAds::Slot& slot) { return HouseAds::ShouldShow(&core, slot); };
  EXPECT_FALSE(shows({.Format = "banner"}));
  HouseAds::Slot tested{.Format = "banner", .PaidAdReady = true, .Override = "house", .OverridesAllowed = true};
  EXPECT_TRUE(shows(tested));
  tested.Midnight = true;
  EXPECT_FALSE(shows(tested));
  EXPECT_FALSE(shows({.Format = "banner", .PaidAdReady = true, .Override = "house"}));
  EXPECT_FALSE(shows({.Format = "rewarded", .Override = "house", .OverridesAllowed = true}));

  core.house_ads_enabled = true;
  EXPECT_TRUE(shows({.Format = "interstitial"}));
  EXPECT_FALSE(shows({.Format = "interstitial", .PaidAdReady = true}));
  core.house_ads_interstitial_mode = "Always";
  EXPECT_FALSE(shows({.Format = "interstitial", .PaidAdReady = true}));
  core.house_ads_interstitial_mode = "always";
  EXPECT_TRUE(shows({.Format = "interstitial", .PaidAdReady = true}));
  EXPECT_TRUE(shows({.Format = "app_open", .Online = false}));
  core.house_ads_offline = false;
  EXPECT_FALSE(shows({.Format = "app_open", .Online = false}));
}

TEST(HouseAds, CountDownAndTakeTurns) {
  CorePolicy core;
  EXPECT_EQ(HouseAds::CloseAfterSeconds(&core, "interstitial"), 5);
  EXPECT_EQ(HouseAds::CloseAfterSeconds(nullptr, "app_open"), 3);
  EXPECT_EQ(HouseAds::CloseAfterSeconds(&core, "banner"), 0);
  core.house_ads_close_seconds = -1;
  EXPECT_EQ(HouseAds::CloseAfterSeconds(&core, "interstitial"), 0);
  for (const auto& [left, label] : {std::pair{4.2f, 5}, {0.01f, 1}, {0.f, 0}})
    EXPECT_EQ(HouseAds::CountdownLabel(left), label);
  for (const auto& [count, turn, index] : {std::array{0, 7, -1}, {1, 9, 0}, {3, 4, 1}, {3, -1, 2}})
    EXPECT_EQ(HouseAds::CreativeIndex(count, turn), index);
  EXPECT_TRUE(HouseAds::BannerHeldForLaunch(false, 44.9f));
  EXPECT_FALSE(HouseAds::BannerHeldForLaunch(false, 45));
}

TEST(AppOpenWait, EndsInTimeAndRetriesOnce) {
  EXPECT_FALSE(AppOpenWait::ShouldRelease(true, true, 400, 500, 5000));
  EXPECT_TRUE(AppOpenWait::ShouldRelease(true, true, 500, 500, 5000));
  EXPECT_FALSE(AppOpenWait::ShouldRelease(true, false, 4999, 500, 5000));
  EXPECT_TRUE(AppOpenWait::ShouldRelease(false, false, 0, -1, -1));
  AppOpenWait::Load ad{.MayRetry = true, .WaitedFor = true, .Failed = true, .Elapsed = 3500, .Max = 5000};
  EXPECT_TRUE(AppOpenWait::ShouldRetryLoad(ad));
  ad.Elapsed = 3600;
  EXPECT_FALSE(AppOpenWait::ShouldRetryLoad(ad));
  ad.Elapsed = 100, ad.Retries = 1;
  EXPECT_FALSE(AppOpenWait::ShouldRetryLoad(ad));
}

}  // namespace
}  // namespace QV::Policy
