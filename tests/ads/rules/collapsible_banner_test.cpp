#include "ads/rules/collapsible_banner.h"

#include <gtest/gtest.h>

#include <functional>

#include "ads/rules/ad_rates.h"
#include "ads/rules/ad_revenue_buffer.h"
#include "policy/rules/ad_policies.h"
#include "policy/rules/wall_policies.h"

namespace QV::Policy {
namespace {

using Input = CollapsibleBanner::Input;

TEST(CollapsibleBanner, ComesToThoseWhoMindItLeast) {
  const BannerPolicy shipped;
  const WallPolicy wall;
  struct Case {
    const char* reason;
    std::function<void(Input&)> change;
  };
  const auto seen = [](int times, int hours, int dates) {
    return [=](Input& in) {
      in.StoredDay = in.Today, in.StoredCount = times, in.HoursSinceLast = hours, in.TotalPlayDates = dates;
    };
  };
  for (const Case& c :
       {Case{"allowed", [](Input&) {}}, Case{"scene_not_allowed", [](Input& in) { in.Scene = "game"; }},
        Case{"first_of_session", [](Input& in) { in.FirstBannerOfSession = true; }},
        Case{"after_fullscreen", [](Input& in) { in.JustShowedFullscreen = true; }},
        Case{"wall_mode", [](Input& in) { in.FailCount = 30; }},
        Case{"after_fail", [](Input& in) { in.ArrivedAfterFail = true; }},
        Case{"too_shallow", [](Input& in) { in.CurrentLevel = 30; }},
        Case{"too_new", [](Input& in) { in.DayOfLife = 2; }}, Case{"daily_cap", seen(1, 20, 6)},
        Case{"too_soon", seen(1, 2, 7)}, Case{"allowed", seen(1, 3, 7)}, Case{"daily_cap", seen(4, 20, 900)}}) {
    Input in{.Scene = "menu", .CurrentLevel = 40, .DayOfLife = 3, .TotalPlayDates = 3, .Today = "06_03_2026"};
    c.change(in);
    const auto verdict = CollapsibleBanner::MayShow(&shipped, &wall, in);
    EXPECT_EQ(verdict.Reason, c.reason);
    EXPECT_EQ(verdict.Allowed, verdict.Reason == "allowed");
  }
  EXPECT_EQ(CollapsibleBanner::MayShow(nullptr, &wall, {}).Reason, "disabled");
  EXPECT_EQ(CollapsibleBanner::HoursSince("no number", 5), -1);
  EXPECT_EQ(CollapsibleBanner::HoursSince("7200", 3600), -1);
  EXPECT_EQ(CollapsibleBanner::HoursSince("-9223372036854775807", 1'770'000'000), INT_MAX);
}

TEST(AdRevenue, KeepsTheNewestInOrderAndDropsWhatEarnedNothing) {
  AdRevenueBuffer buffer;
  EXPECT_FALSE(buffer.Capture("banner", 0, "USD", 1));
  for (int i = 1; i <= 300; ++i) EXPECT_TRUE(buffer.Capture("banner", i, "USD", 1));
  const auto paid = buffer.Drain();
  ASSERT_EQ(paid.size(), AdRevenueBuffer::MaxPending);
  EXPECT_EQ(paid.front().ValueMicros, 45);
  EXPECT_EQ(paid.back().ValueMicros, 300);
  EXPECT_TRUE(buffer.Drain().empty());
}

TEST(AdRetries, WaitLongerAfterEachFailure) {
  struct Case {
    const char* config;
    std::vector<int> seconds;
  };
  for (const Case& c : {Case{"", {2, 4, 8, 16, 30, 30}},
                        Case{R"({"cooldown":{"inter_min":"40","inter_max":"30"}})", {40, 40, 40, 40, 40, 30}},
                        Case{R"({"cooldown":{"inter_min":"-9","inter_max":"-1"}})", {1, 1}}})  // never every frame
    for (std::size_t i = 0; i < c.seconds.size(); ++i)
      EXPECT_EQ(AdRates::RetrySeconds(c.config, "inter", static_cast<int>(i) + 1), c.seconds[i]) << c.config << i;
  EXPECT_EQ(AdRates::RetrySeconds("", "inter", INT_MAX), 30);
}

}  // namespace
}  // namespace QV::Policy
