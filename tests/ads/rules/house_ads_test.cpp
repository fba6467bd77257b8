#include "ads/rules/house_ads.h"

#include <gtest/gtest.h>

#include "ads/rules/app_open_wait.h"
#include "policy/rules/core_policy.h"

namespace QV::Policy {
namespace {

TEST(HouseAds, TakeASlotOnlyWhenSwitchedOn) {
  CorePolicy core;
  const auto shows = [&](std::string_view format, bool paid, bool midnight = false, bool online = true,
                         std::string_view tester = "", bool allowed = false) {
    return HouseAds::ShouldShow(&core, format, paid, midnight, online, tester, allowed);
  };
  EXPECT_FALSE(shows("banner", false));
  EXPECT_TRUE(shows("banner", true, false, true, "house", true));
  EXPECT_FALSE(shows("banner", true, false, true, "house", false));
  EXPECT_FALSE(shows("banner", true, true, true, "house", true));
  EXPECT_FALSE(shows("rewarded", false, false, true, "house", true));

  core.house_ads_enabled = true;
  EXPECT_TRUE(shows("interstitial", false));
  EXPECT_FALSE(shows("interstitial", true));
  core.house_ads_interstitial_mode = "Always";
  EXPECT_FALSE(shows("interstitial", true));
  core.house_ads_interstitial_mode = "always";
  EXPECT_TRUE(shows("interstitial", true));
  EXPECT_TRUE(shows("app_open", false, false, false));
  core.house_ads_offline = false;
  EXPECT_FALSE(shows("app_open", false, false, false));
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
  EXPECT_TRUE(AppOpenWait::ShouldRetryLoad(true, true, false, false, true, 3500, 5000, 0));
  EXPECT_FALSE(AppOpenWait::ShouldRetryLoad(true, true, false, false, true, 3600, 5000, 0));
  EXPECT_FALSE(AppOpenWait::ShouldRetryLoad(true, true, false, false, true, 100, 5000, 1));
}

}  // namespace
}  // namespace QV::Policy
