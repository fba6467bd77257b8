// The player's day of life, the days on which they played, and what is counted by day.
#include <algorithm>

#include "base/date_stamps.h"
#include "base/numbers.h"
#include "core/install.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/stored.h"
#include "core/today.h"
#include "engine/time.h"
#include "platform/analytics.h"
#include "platform/services.h"
#include "progress/journey_day_state.h"
#include "remote/firebase_manager.h"

namespace QV {
namespace {

constexpr int kLastLoggedDay = 50;

constexpr StoredEach<int> kAdPhasing{"", "_ad_phasing"};                // "d12": the level that day of life began with
constexpr StoredEach<std::string> kUsageLogged{"", "_usage_log_data"};  // "d12"
constexpr Stored<std::string> kFirstLogged{"first_session_logged"}, kFirstLoggedOn{"first_session_logged_date"};
constexpr Stored<std::string> kReturnLogged{"d1_return_last_state"};
constexpr Stored<int> kFirstDayMilestone{"d0_hit_level_milestone"};
constexpr StoredEach<std::string> kOffers{"daily_"};  // by offer: "03_06_2026|2", a day and how many it has seen

std::string PlayDate() { return Policy::FormatDate(engine::Clock::Local(), "MM_dd_yyyy"); }

std::vector<std::string> Played() {
  const std::string dates = QVInstall::Play_Dates();
  return dates.empty() ? std::vector<std::string>{} : Policy::Split(dates, ',');
}

void Store_Played(const std::vector<std::string>& dates) {
  QVInstall::Keep_Play_Dates(Policy::Join(dates, ","));
  ZSecurePrefs::Save();
}

std::string Day_Of_Life(int day) { return "d" + Policy::Text(day); }

}  // namespace

int QVPreferences::Stored_Days_Since_Install() { return QVInstall::Day_Of_Life(); }
int QVPreferences::Days_Since_Install() { return QVJourneyDayState::Day_Of_Life(Stored_Days_Since_Install()); }

void QVPreferences::Check_Day_User() { day_user = Days_Since_Install(); }

void QVPreferences::Set_What_Day_Flag_User_Is() {
  Check_Day_User();
  const std::string day = Day_Of_Life(day_user);
  ad_phasing_start = kAdPhasing.Get(day, current_level);
  if (!kAdPhasing.Has(day) && !QVJourneyDayState::Active()) {
    kAdPhasing.Set(day, ad_phasing_start);
    ZSecurePrefs::Save();
  }
  first_session = day_user == 0;
  day_session = {};
  if (day_user >= 1 && day_user < static_cast<int>(day_session.size())) day_session[day_user] = true;
}

// Some lists name a day twice: they are repaired.
int QVPreferences::Get_Stored_Play_Dates() {
  const auto dates = Played();
  std::vector<std::string> distinct;
  for (const std::string& date : dates)
    if (!date.empty() && std::ranges::find(distinct, date) == distinct.end()) distinct.push_back(date);
  if (distinct.size() != dates.size()) Store_Played(distinct);
  return total_play_dates = stored_play_dates_count = static_cast<int>(distinct.size());
}

int QVPreferences::Get_Total_Play_Dates() {
  const int stored = Get_Stored_Play_Dates();
  return QVJourneyDayState::Active() ? total_play_dates = QVJourneyDayState::Play_Dates(stored) : stored;
}

bool QVPreferences::Save_Today_Play_Date() {
  auto dates = Played();
  if (std::ranges::find(dates, PlayDate()) != dates.end()) return false;
  dates.push_back(PlayDate());
  Store_Played(dates);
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
  const auto parts = Policy::Split(kOffers.Get(offer), '|');
  return parts.size() == 2 && parts[0] == PlayDate() ? Policy::ParseInt(parts[1]).value_or(0) : 0;
}

void QVPreferences::Record_Daily_Offer(std::string_view offer) {
  const std::string count = Policy::Text(Daily_Offer_Count(offer) + 1);
  kOffers.Set(offer, PlayDate() + "|" + count);
  ZSecurePrefs::Save();
}

void QVPreferences::Log_DN_Usage() {
  Set_What_Day_Flag_User_Is();
  if (QVJourneyDayState::Active() || !firebase_ready || !qv_firebase_manager) return;
  const std::string day = Day_Of_Life(day_user);
  if (first_session) {
    if (kFirstLogged.Has()) return;
    qv_firebase_manager->LogFirebaseAnalyticsEvent("d0_starts", "d0_starts");
    kFirstLogged.Set("set");
    kFirstLoggedOn.Set(Today());
  } else if (day_user <= kLastLoggedDay && !kUsageLogged.Has(day)) {
    rounds_played_this_session = 0;
    qv_firebase_manager->LogFirebaseAnalyticsEvent(day + "_lev_resume", day + "_lev_resume");
    qv_firebase_manager->LogFirebaseAnalyticsEventValue("day_lev_resume", "level", current_level);
    kUsageLogged.Set(day, "set");
  }
  ZSecurePrefs::Save();
}

void QVPreferences::Log_Returning_Test_Data() {
  if (kReturnLogged.Has()) return;
  kReturnLogged.Set("done");
  ZSecurePrefs::Save();
  if (kFirstDayMilestone.Get() > 0 && qv_firebase_manager)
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
