#include "ads/rules/house_apps.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "base/numbers.h"
#include "policy/rules/core_policy.h"

namespace QV::Policy {
namespace {

TEST(HouseApps, ACatalogueIsTakenWholeOrNotAtAll) {
  const auto count = [](const std::string& text) {
    const auto apps = HouseApps::TryParse(text);
    return apps ? static_cast<int>(apps->size()) : -1;
  };
  const auto many = [](int apps) {
    std::string text;
    for (int i = 0; i < apps; ++i) text += "a" + Text(i) + "||;";
    return text;
  };
  EXPECT_EQ(count(" a | A | one | HTTPS://x ; ;b||;"), 2);
  EXPECT_EQ(count("a|A|one;b|B"), -1);
  EXPECT_EQ(count("a||;a||"), -1);
  EXPECT_EQ(count("a||;A||"), 2);
  EXPECT_EQ(count("twelveletter||"), 1);
  EXPECT_EQ(count("thirteen-more||"), -1);
  EXPECT_EQ(count("a|||file:///etc"), -1);
  EXPECT_EQ(count(many(40)), 40);
  EXPECT_EQ(count(many(41)), -1);
  EXPECT_EQ(count(" ; "), -1);

  CorePolicy core;
  core.house_apps_list = "broken";
  const auto apps = HouseApps::Parse(&core);
  EXPECT_EQ(apps, HouseApps::Parse(nullptr));
  EXPECT_EQ(apps.size(), 22U);
  EXPECT_EQ(std::ranges::count_if(apps, [](const auto& app) { return !app.AndroidUrl.empty(); }), 13);
  EXPECT_GE(HouseApps::IndexOf(apps, "jj"), 0);
  EXPECT_GE(HouseApps::IndexOf(apps, "jj2"), 0);
  EXPECT_EQ(HouseApps::IndexOf(apps, "JJ"), -1);
}

TEST(HouseApps, LinksLeadToTheStoreOrNowhere) {
  const HouseApps::Entry app{"a", "a", "", "https://ios", ""};
  EXPECT_EQ(HouseApps::UrlFor(app, true, "https://all", ""), "https://ios");
  EXPECT_EQ(HouseApps::UrlFor(app, false, "https://all", ""), "");
  EXPECT_EQ(HouseApps::UrlFor(app, false, "", "https://all"), "https://all");
  EXPECT_EQ(HouseApps::UrlFor(app, false, "", "file:///etc"), "");
  EXPECT_EQ(HouseApps::TagIos("https://ios", " jj ", "7"), "https://ios?ct=jj&pt=7");
  EXPECT_EQ(HouseApps::TagIos("https://ios", "jj", " "), "https://ios");
  EXPECT_EQ(HouseApps::TagIos("https://ios?a", "jj", "7"), "https://ios?a");
  EXPECT_EQ(HouseApps::SpritePath("jj"), "HouseApps/jj");
  for (const char* id : {"../jj", "a/b", "a\\b", ".."}) EXPECT_EQ(HouseApps::SpritePath(id), "") << id;
}

TEST(HouseApps, TilesFanOutFromTheMiddle) {
  using Indices = std::vector<int>;
  EXPECT_EQ(HouseApps::RowIndices(22, 3, 3), (Indices{0, 1, 2, 3, 4, 5, 6}));
  EXPECT_EQ(HouseApps::RowIndices(5, 9, 3), (Indices{0, 1, 2, 3}));
  EXPECT_EQ(HouseApps::RowIndices(10, 5, 8).size(), 10U);
  EXPECT_EQ(HouseApps::RowIndices(0, 0, 3), Indices());
  EXPECT_NEAR(HouseApps::TileOffset(3), 290.42, 0.01);
  EXPECT_NEAR(HouseApps::TileOffset(-1), -140.34, 0.01);
  EXPECT_NEAR(HouseApps::RowWidth(9), 795.96, 0.01);
  EXPECT_EQ(HouseApps::RowWidth(0), 190);
  EXPECT_NEAR(HouseApps::IdleFloat(1.6f), -6, 1e-4);
  EXPECT_NEAR(HouseApps::FloatShadow(1.6f), 0.7, 1e-4);
  EXPECT_FLOAT_EQ(HouseApps::DealtAt(0, 0.32f), 0.875f);
  EXPECT_EQ(HouseApps::DealtAt(2, 0.15f), 0);
  EXPECT_NEAR(HouseApps::DealtAt(-7, 0.94f), 1, 1e-6);
}

}  // namespace
}  // namespace QV::Policy
