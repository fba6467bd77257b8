/*
 * Declares the long texts and copies them into the record's defaults, so that the texts themselves
 * stay in one source file.
 */
#pragma once
#include <string>

#include "policy/rules/shipped.h"

namespace QV::Policy {

namespace Shipped {  // the long texts
extern const char* const house_apps;
extern const char* const ios_developer_page;
extern const char* const android_developer_page;
}  // namespace Shipped

// The row of our other apps.
struct HouseAppsCore {
  bool house_apps_enabled = true;
  int house_apps_min_play_dates = 0;
  int house_apps_min_level = 0;
  int house_apps_each_side = 3;
  // A std::string copy: changing it leaves the shipped text as it was.
  std::string house_apps_list = Shipped::house_apps;
  std::string house_apps_ios_fallback_url = Shipped::ios_developer_page;
  std::string house_apps_android_fallback_url = Shipped::android_developer_page;
  std::string house_apps_ios_campaign = "jj_house";
};

}  // namespace QV::Policy
