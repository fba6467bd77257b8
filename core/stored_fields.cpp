#include "core/stored_fields.h"

#include <algorithm>
#include <optional>
#include <stdexcept>

#include "base/numbers.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/secure_prefs.h"

namespace QV {
namespace {

using P = QVPreferences;
using enum StoredField::Form;
using enum StoredField::Pattern;

constexpr StoredField kFields[] = {
    {"stats_available", &P::stats_available, "", One, IfPresent},
    {"level_first_attempt_date", &P::level_first_attempt_date},
    {"plus_top_score", &P::plus_top_score, "0"},
    {"ads_collapsible_id", &P::ads_collapsible_id, "", Plain, IfPresent},
    {"dots_shot", &P::dots_shot, "0"},
    {"dots_landed", &P::dots_landed, "0"},
    {"user_session_count", &P::user_session_count, "", Plain, IfPresent},
    {"levels_failed", &P::levels_failed, "0"},
    {"user_classified", &P::user_classified, "0"},
    {"zoom_level", &P::zoom_level, "0"},
    {"first_try_passes", &P::first_try_passes, "0"},
    {"promo_reminders_counter", &P::promo_reminders_counter, "0"},
    {"first_session_notif_sent", &P::first_session_notif_sent, "0", One},
    {"promo_discord_counter", &P::promo_discord_counter, "0"},
    {"ab_test_daily_ad_limits", &P::ab_test_daily_ad_limits, "", Plain, IfPresent},
    {"ab_test_free_skip", &P::ab_test_free_skip, "", Plain, IfPresent},
    {"ab_test_free_skip_count", &P::ab_test_free_skip_count, "", Plain, IfPresent},
    {"skill_rating", &P::skill_rating, "", Plain, IfPresent},
    {"ab_test_stage", &P::ab_test_stage, "1"},
    {"ab_test_promo_cycle", &P::ab_test_promo_cycle, "", Plain, IfPresent},
    {"ab_test_zoom_level", &P::ab_test_zoom_level, "", Plain, IfPresent},
    {"heart_system_count", &P::heart_system_count, "", Plain, IfPresent},
    {"ab_test_dot_delay", &P::ab_test_dot_delay, "", Plain, IfPresent},
    {"ab_test_indicators", &P::ab_test_indicators, "", Plain, IfPresent},
    {"promo_custom_zoom_counter", &P::promo_custom_zoom_counter, "0"},
    {"promo_custom_colors_counter", &P::promo_custom_colors_counter, "0"},
    {"promo_jj_plus_counter", &P::promo_jj_plus_counter, "0"},
    {"promo_rate_counter", &P::promo_rate_counter, "0"},
    {"promo_share_counter", &P::promo_share_counter, "0"},
    {"current_ad_counter", &P::current_interstitial_ad_counter, "0"},
    {"longest_streak", &P::longest_streak, "0"},
    {"most_failed_level", &P::most_failed_level, "0"},
    {"most_failed_level_count", &P::most_failed_level_count, "0"},
    {"free_skip_ads", &P::free_skip_ads, "3"},
    {"custom_dot_color", &P::custom_dot_color},
    {"custom_background_color", &P::custom_background_color},
    {"skip_level_count", &P::skip_level_count, "0"},
    {"TotalPlayTime", &P::totalPlayTime, "0", Plain, Read},
    {"TotalPlayedTime2", &P::totalPlayedTime2, "0", Plain, Read},
    {"AdFreeTime", &P::adFreeTime, "0", Plain, Read},
    {"heartSystemTimeOut", &P::heartSystemTimeOut, "120", Plain, Read},
    {"fail_count", &P::fail_count, "0"},
    {"fail_count_final", &P::fail_count_final, "1"},
    {"level_first_attempt_date_final", &P::level_first_attempt_date_final, "", Plain, Read},
    {"play_streak", &P::play_streak, "0"},
    {"last_rate_level", &P::last_rate_level, "0", Plain, Read},
    {"jj_3d_mode", &P::jj_3d_mode, "no", YesNo},
    {"user_rated", &P::user_rated, "no", YesNo},
    {"user_shared", &P::user_has_shared, "no", YesNo},
    {"prompt_menu", &P::prompt_menu, "no", YesNo},
    {"daily_reminder_state", &P::daily_reminders_state, "off", OnOff},
    {"push_state", &P::device_push_state, "off", OnOff},
    {"dark_mode", &P::dark_mode, "0", NotZero},
    {"sound_on", &P::sound_on, "1", NotZero},
    {"vibrate_on", &P::vibrate_on, "1", NotZero},
};

// What is stored, or the default; none when the field is to stay as it is.
std::optional<std::string> Stored_Text(const StoredField& row) {
  if (ZSecurePrefs::HasKey(row.key)) return ZSecurePrefs::GetString(row.key);
  if (row.pattern == IfPresent) return std::nullopt;
  if (row.pattern == Kept) ZSecurePrefs::SetString(row.key, row.initial);
  return std::string(row.initial);
}

bool Flag(StoredField::Form form, const std::string& text) {
  if (form == YesNo) return text == "yes";
  if (form == OnOff) return text == "on";
  const int number = Policy::ParseInt(text).value_or(0);
  return form == One ? number == 1 : number != 0;
}

std::string_view Word(StoredField::Form form, bool flag) {
  if (form == YesNo) return flag ? "yes" : "no";
  if (form == OnOff) return flag ? "on" : "off";
  return flag ? "1" : "0";
}

template <class T>
void Read_Field(const StoredField& row, T& field) {
  const auto text = Stored_Text(row);
  if (!text) return;
  if constexpr (std::is_same_v<T, bool>)
    field = Flag(row.form, *text);
  else if constexpr (std::is_same_v<T, int>)
    field = std::clamp(Policy::ParseInt(*text).value_or(0), -kMostCounted, kMostCounted);
  else if constexpr (std::is_same_v<T, std::string>)
    field = *text;
  else
    field = ZSecurePrefs::GetFloat(row.key, Policy::ParseFloat(row.initial).value_or(0));
}

}  // namespace

std::span<const StoredField> Stored_Fields() { return kFields; }

void Load_Step(std::string_view key, const std::function<void()>& read) {
  try {
    read();
  } catch (const std::exception& e) {
    QVReliability::Report("QVPreferences.Set_Prefs", std::string(key) + ": " + e.what());
    ZSecurePrefs::Protect(key);
  }
}

void QVPreferences::Read_Fields() {
  for (const StoredField& row : kFields)
    Load_Step(row.key, [&] { std::visit([&](auto field) { Read_Field(row, this->*field); }, row.field); });
}

template <class T>
void QVPreferences::Keep(T QVPreferences::*field) const {
  const auto row = std::ranges::find(kFields, decltype(StoredField::field)(field), &StoredField::field);
  if (row == std::end(kFields)) throw std::logic_error("a field without a stored key");
  const T& value = this->*field;
  if constexpr (std::is_same_v<T, bool>)
    ZSecurePrefs::SetString(row->key, Word(row->form, value));
  else if constexpr (std::is_same_v<T, int>)
    ZSecurePrefs::SetInt(row->key, value);
  else if constexpr (std::is_same_v<T, std::string>)
    ZSecurePrefs::SetString(row->key, value);
  else
    ZSecurePrefs::SetFloat(row->key, static_cast<float>(value));
  ZSecurePrefs::Save();
}
template void QVPreferences::Keep(int QVPreferences::*) const;
template void QVPreferences::Keep(bool QVPreferences::*) const;
template void QVPreferences::Keep(double QVPreferences::*) const;
template void QVPreferences::Keep(std::string QVPreferences::*) const;

// Stored when a level is over and when the player leaves, not at every dot.
void QVPreferences::Store_Play_Counts() const {
  for (int P::*const count : {&P::dots_shot, &P::dots_landed, &P::levels_failed, &P::first_try_passes}) Keep(count);
}

}  // namespace QV
