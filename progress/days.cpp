// The player's day of life, the days on which they played, and what is counted by day.
#include <algorithm>

#include "base/date_stamps.h"
#include "base/numbers.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/secure_prefs.h"
#include "core/today.h"
#include "engine/time.h"
#include "platform/analytics.h"
#include "platform/services.h"
#include "progress/journey_day_state.h"
#include "remote/firebase_manager.h"

namespace QV {
namespace {

constexpr int kLastLoggedDay = 50;

std::string PlayDate() { return Policy::FormatDate(engine::Clock::Local(), "MM_dd_yyyy"); }

std::string Stored_Play_Dates() { return ZSecurePrefs::GetString("played_dates"); }

void Store_Play_Dates(const std::vector<std::string>& dates) {
  ZSecurePrefs::SetString("played_dates", Policy::Join(dates, ","));
  ZSecurePrefs::Save();
}

std::vector<std::string> Distinct(const std::vector<std::string>& dates) {
  std::vector<std::string> kept;
  for (const std::string& date : dates)
    if (!date.empty() && std::ranges::find(kept, date) == kept.end()) kept.push_back(date);
  return kept;
}

}  // namespace

int QVPreferences::Stored_Days_Since_Install() {
  if (!ZSecurePrefs::HasKey("install_date")) {
    Debug("Days_Since_Install | No install date found, returning 0");
    return 0;
  }
  const std::string stored = ZSecurePrefs::GetString("install_date");
  const auto install = Policy::ParseDate(stored, "dd_MM_yyyy");
  if (!install) {
    Debug("Days_Since_Install | Failed to parse install date: " + stored);
    return 0;
  }
  return static_cast<int>(std::max<std::int64_t>(0, engine::Clock::Local().DayNumber() - install->DayNumber()));
}

int QVPreferences::Days_Since_Install() { return QVJourneyDayState::Day_Of_Life(Stored_Days_Since_Install()); }

void QVPreferences::Check_Day_User() { day_user = Days_Since_Install(); }

void QVPreferences::Set_What_Day_Flag_User_Is() {
  Check_Day_User();
  const std::string phasing = "d" + Policy::Text(day_user) + "_ad_phasing";
  ad_phasing_start = ZSecurePrefs::GetInt(phasing, current_level);
  if (!ZSecurePrefs::HasKey(phasing) && !QVJourneyDayState::Active()) {
    ZSecurePrefs::SetInt(phasing, ad_phasing_start);
    ZSecurePrefs::Save();
  }
  first_session = day_user == 0;
  day_session = {};
  if (day_user >= 1 && day_user < static_cast<int>(day_session.size())) day_session[day_user] = true;
}

int QVPreferences::Get_Stored_Play_Dates() {
  const std::string stored = Stored_Play_Dates();
  if (stored.empty()) return 0;
  const auto dates = Policy::Split(stored, ',');
  const auto kept = Distinct(dates);
  if (kept.size() != dates.size()) {
    Store_Play_Dates(kept);
    Debug("Get_Total_Play_Dates | repaired " + Policy::Text(static_cast<int>(dates.size() - kept.size())) +
          " duplicate play dates");
  }
  return total_play_dates = stored_play_dates_count = static_cast<int>(kept.size());
}

int QVPreferences::Get_Total_Play_Dates() {
  const int stored = Get_Stored_Play_Dates();
  return QVJourneyDayState::Active() ? total_play_dates = QVJourneyDayState::Play_Dates(stored) : stored;
}

bool QVPreferences::Save_Today_Play_Date() {
  const std::string stored = Stored_Play_Dates();
  auto dates = stored.empty() ? std::vector<std::string>{} : Policy::Split(stored, ',');
  if (std::ranges::find(dates, PlayDate()) != dates.end()) return false;
  dates.push_back(PlayDate());
  Store_Play_Dates(dates);
  Get_Total_Play_Dates();
  return true;
}

// Analytics must see the real days, even while a tester has staged one.
int QVPreferences::Reported_Play_Dates() {
  return QVJourneyDayState::Active() ? stored_play_dates_count : total_play_dates;
}
bool QVPreferences::Reported_First_Session() {
  return QVJourneyDayState::Active() ? Stored_Days_Since_Install() == 0 : first_session;
}
int QVPreferences::Reported_Day_User() { return QVJourneyDayState::Active() ? Stored_Days_Since_Install() : day_user; }

int QVPreferences::Daily_Offer_Count(std::string_view offer) {
  const auto parts = Policy::Split(ZSecurePrefs::GetString("daily_" + std::string(offer)), '|');
  return parts.size() == 2 && parts[0] == PlayDate() ? Policy::ParseInt(parts[1]).value_or(0) : 0;
}

void QVPreferences::Record_Daily_Offer(std::string_view offer) {
  const std::string count = Policy::Text(Daily_Offer_Count(offer) + 1);
  ZSecurePrefs::SetString("daily_" + std::string(offer), PlayDate() + "|" + count);
  ZSecurePrefs::Save();
}

void QVPreferences::Log_DN_Usage() {
  Set_What_Day_Flag_User_Is();
  if (QVJourneyDayState::Active() || !firebase_ready || !qv_firebase_manager) return;
  const std::string day = "d" + Policy::Text(day_user), logged = day + "_usage_log_data";
  if (first_session) {
    if (ZSecurePrefs::HasKey("first_session_logged")) return;
    qv_firebase_manager->LogFirebaseAnalyticsEvent("d0_starts", "d0_starts");
    ZSecurePrefs::SetString("first_session_logged", "set");
    ZSecurePrefs::SetString("first_session_logged_date", Today());
  } else if (day_user <= kLastLoggedDay && !ZSecurePrefs::HasKey(logged)) {
    rounds_played_this_session = 0;
    qv_firebase_manager->LogFirebaseAnalyticsEvent(day + "_lev_resume", day + "_lev_resume");
    qv_firebase_manager->LogFirebaseAnalyticsEventValue("day_lev_resume", "level", current_level);
    ZSecurePrefs::SetString(logged, "set");
  }
  ZSecurePrefs::Save();
}

void QVPreferences::Log_Returning_Test_Data() {
  if (ZSecurePrefs::HasKey("d1_return_last_state")) return;
  ZSecurePrefs::SetString("d1_return_last_state", "done");
  ZSecurePrefs::Save();
  if (ZSecurePrefs::GetInt("d0_hit_level_milestone") > 0 && qv_firebase_manager)
    qv_firebase_manager->LogFirebaseAnalyticsEvent("d1_hit_level_milestone", "d1_hit_level_milestone");
}

void QVPreferences::Detailed_User_Returning_Log(std::string_view event) {
  if (!firebase_ready) return;
  engine::Guard("QVPreferences.Detailed_User_Returning_Log", [&] {
    const auto number = [](int value) { return static_cast<std::int64_t>(value); };
    const auto word = [](bool yes, const char* if_yes, const char* if_no) { return std::string(yes ? if_yes : if_no); };
    platform::Services::Get().analytics->Log(
        std::string(event), {{"current_level", number(current_level)},
                             {"session_count", number(user_session_count)},
                             {"total_play_time_mins", Policy::Text(Policy::RoundHalfEven(totalPlayTime / 60))},
                             {"total_dots_shot", number(dots_shot)},
                             {"total_dots_landed", number(dots_landed)},
                             {"total_levels_failed", number(levels_failed)},
                             {"total_first_try_passes", number(first_try_passes)},
                             {"most_failed_level", number(most_failed_level)},
                             {"most_failed_level_count", number(most_failed_level_count)},
                             {"device_push_state", word(device_push_state, "on", "off")},
                             {"user_rated", word(user_rated, "true", "false")},
                             {"user_shared", word(user_has_shared, "true", "false")},
                             {"user_classified", number(user_classified)}});
  });
}

}  // namespace QV
