#include "admin/journey_keys.h"

#include <algorithm>

#include "core/stored_keys.h"

namespace QV {
namespace {

struct KeySet {
  std::span<const std::string_view> names, families;

  bool Have(std::string_view key) const {
    return std::ranges::count(names, key) > 0 ||
           std::ranges::any_of(families, [&](auto family) { return key.starts_with(family); });
  }
};

// What the phone and its services know, whoever plays: no test ends it.
constexpr std::string_view kKnown[] = {"stats_available", "achievements_reverified_716", "push", "push_fcm",
                                       "push_auth_status", "push_ask_point", "push_os_ask_level", "push_schedule_ok",
                                       "ad_rates_config_2", "fps_hist",
                                       // the test itself
                                       "qv_tester_backup", "qv_tester_touched", "admin_suppress_restore"};
// The profile sync, records and levels that a service sent, achievements, what ads have earned.
constexpr std::string_view kKnownFamilies[] = {"sb_", "pol_v2_", "level_config_", "jj2_achievement_", "ad_rev"};
constexpr KeySet kLasting{kKnown, kKnownFamilies};

// A made-up player finds these as they are, and what it changes is undone with it.
constexpr std::string_view kFound[] = {
    // settings
    "sound_on", "vibrate_on", "dark_mode", "custom_dot_color", "custom_background_color", "colour_swap_repaired",
    "zoom_level", "view_3d", "jj_3d_mode", "left_hand_mode",
    // the install
    "initial_app_version", "install_hour_repaired_v1", "install_referrer_read", "install_referrer_source",
    "legacy_user_id_cleared", "ads_collapsible_id"};
// Arms of experiments.
constexpr std::string_view kFoundFamilies[] = {"exp_", "ab_test_"};
constexpr KeySet kLent{kFound, kFoundFamilies};
constexpr std::string_view kInstallDay = "exp_new_install_day";  // no arm

constexpr std::string_view kModes[] = {"admin_experience_override",    "admin_midnight_override",
                                       "admin_phoenix_override",       "admin_house_ads_override",
                                       "admin_house_ads_creative",     "admin_house_ads_promo_interstitial",
                                       "admin_house_ads_promo_banner", "admin_house_ads_promo_app_open",
                                       "admin_sticky_monkey_override", "admin_jump_ahead_override"};

}  // namespace

std::span<const std::string_view> ModeKeys() { return kModes; }

std::vector<std::string> ParkedKeys() {
  std::vector<std::string> keys = Stored_Keys();
  std::erase_if(keys, [](const auto& key) { return kLasting.Have(key); });
  return keys;
}

bool IsLent(std::string_view key) { return kLent.Have(key) && key != kInstallDay; }

std::vector<std::string> JourneyKeys() {
  std::vector<std::string> keys = ParkedKeys();
  std::erase_if(keys, IsLent);
  return keys;
}

}  // namespace QV
