/*
 * Works out the player's day of life and number of play days, puts them into the shared
 * preferences object, and logs the first use of a day. While a journey day is staged, the game's
 * fields may follow that day, but the reported values come from the install's own data and the
 * staged day stores no ad phasing. Reported_Play_Dates reads a field that Get_Stored_Play_Dates
 * fills, so a count has to run before it.
 */
#include "progress/days.h"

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

// The last day included: day 50 is still logged, day 51 is not.
constexpr int kLastLoggedDay = 50;

constexpr StoredEach<int> kAdPhasing{"", "_ad_phasing"};                // "d12": the level that day of life began with
constexpr StoredEach<std::string> kUsageLogged{"", "_usage_log_data"};  // "d12"
constexpr Stored<std::string> kFirstLogged{"first_session_logged"}, kFirstLoggedOn{"first_session_logged_date"};
constexpr Stored<std::string> kReturnLogged{"d1_return_last_state"};
constexpr Stored<int> kFirstDayMilestone{"d0_hit_level_milestone"};
constexpr StoredEach<int> kSessionLevel{"", "_session_level"};  // "first", "d1"
constexpr Stored<std::string> kToGreet{"day_to_greet"};         // added to the days of play, and not greeted yet

std::string Day_Of_Life(int day) { return "d" + Policy::Text(day); }
// Index 0 becomes "first" and index 1 becomes "d1". The names are storage keys, so changing them
// would lose the levels already kept.
std::string Session(std::size_t day) { return day == 0 ? "first" : Day_Of_Life(static_cast<int>(day)); }

}  // namespace

int QVDays::Since_Install() { return QVJourneyDayState::Day_Of_Life(QVInstall::Day_Of_Life()); }

void QVDays::Set_What_Day_Flag_User_Is(State state) {
  const int now = state->day_user = Since_Install();
  const std::string day = Day_Of_Life(now);
  // The current level is only the fallback. If day 12 was first seen at level 40, a later call
  // that day at level 43 still gives 40.
  state->ad_phasing_start = kAdPhasing.Get(day, state->current_level);
  // Written once for each day, and not while a day is staged, so that a staged visit cannot fix
  // the starting level of a real day.
  if (!kAdPhasing.Has(day) && !QVJourneyDayState::Active()) {
    kAdPhasing.Set(day, state->ad_phasing_start);
    ZSecurePrefs::Save();
  }
  state->first_session = now == 0;
  // Cleared first, so that at most one flag is set. Day 0 is told by first_session and leaves
  // index 0 false; a day beyond the array sets none.
  state->day_session = {};
  if (now >= 1 && now < static_cast<int>(state->day_session.size())) state->day_session[now] = true;
}

int QVDays::Get_Stored_Play_Dates(State state) {
  // Sets both counts to the real number; Get_Total_Play_Dates may then replace the total.
  return state->total_play_dates = state->stored_play_dates_count = static_cast<int>(QVInstall::Days_Played().size());
}

int QVDays::Get_Total_Play_Dates(State state) {
  const int stored = Get_Stored_Play_Dates(state);
  // Only the total takes the staged number. stored_play_dates_count keeps the real one, which
  // Reported_Play_Dates depends on.
  return QVJourneyDayState::Active() ? state->total_play_dates = QVJourneyDayState::Play_Dates(stored) : stored;
}

bool QVDays::Save_Today_Play_Date(State state) {
  // When no date is added, nothing else changes: the greeting stays as it was and nothing is
  // saved.
  if (!QVInstall::Add_Play_Date()) return false;
  // Set before the save, so that a day added but not yet greeted is still known after a restart.
  kToGreet.Set(Today());
  ZSecurePrefs::Save();
  Get_Total_Play_Dates(state);
  return true;
}

bool QVDays::To_Greet() {
  if (Clock_Is_Wrong()) return false;
  // Two cases call for a greeting: today is not yet among the days played, or it was added and its
  // greeting is still due. A mark left from an earlier day does not match today and so has no
  // effect.
  return !QVInstall::Played_On(Calendar_Day()) || kToGreet.Get() == Today();
}
void QVDays::Note_Greeted() { kToGreet.Set(""); }

void QVDays::Read_Session_Levels(State state) {
  // The value already in memory is the fallback, so a level that was not stored stays as it is.
  for (std::size_t day = 0; day < state->session_level.size(); ++day)
    state->session_level[day] = kSessionLevel.Get(Session(day), state->session_level[day]);
}

void QVDays::Keep_Session_Level(State state, std::size_t day) {
  // Updates memory and storage with the same level. The index is not checked here, so it must be
  // below the size of session_level.
  kSessionLevel.Set(Session(day), state->session_level[day] = state->current_level);
  ZSecurePrefs::Save();
}

// Analytics must see the real days, even while a tester has staged one.
int QVDays::Reported_Play_Dates(State state) {
  return QVJourneyDayState::Active() ? state->stored_play_dates_count : state->total_play_dates;
}
bool QVDays::Reported_First_Session(State state) {
  // The real day is asked for afresh, because first_session was set from a day that may be staged.
  return QVJourneyDayState::Active() ? QVInstall::Day_Of_Life() == 0 : state->first_session;
}
int QVDays::Reported_Day_User(State state) {
  return QVJourneyDayState::Active() ? QVInstall::Day_Of_Life() : state->day_user;
}

void QVDays::Log_DN_Usage(State state) {
  // Comes before the early return, so the day fields are refreshed even when nothing can be
  // logged.
  Set_What_Day_Flag_User_Is(state);
  if (QVJourneyDayState::Active() || !state->firebase_ready || !state->qv_firebase_manager) return;
  const std::string day = Day_Of_Life(state->day_user);
  if (state->first_session) {
    // The first session is logged once; the stored mark stops any repeat.
    if (kFirstLogged.Has()) return;
    state->qv_firebase_manager->LogFirebaseAnalyticsEvent("d0_starts", "d0_starts");
    kFirstLogged.Set("set");
    kFirstLoggedOn.Set(Today());
  } else if (state->day_user <= kLastLoggedDay && !kUsageLogged.Has(day)) {
    state->rounds_played_this_session = 0;
    state->qv_firebase_manager->LogFirebaseAnalyticsEvent(day + "_lev_resume", day + "_lev_resume");
    state->qv_firebase_manager->LogFirebaseAnalyticsEventValue("day_lev_resume", "level", state->current_level);
    kUsageLogged.Set(day, "set");
  }
  ZSecurePrefs::Save();
}

void QVDays::Log_Returning_Test_Data(State state) {
  if (kReturnLogged.Has()) return;
  // Marked before the milestone is looked at, so the question is settled once, whether or not the
  // event goes out.
  kReturnLogged.Set("done");
  ZSecurePrefs::Save();
  if (kFirstDayMilestone.Get() > 0 && state->qv_firebase_manager)
    state->qv_firebase_manager->LogFirebaseAnalyticsEvent("d1_hit_level_milestone", "d1_hit_level_milestone");
}

void QVDays::Detailed_User_Returning_Log(State state, std::string_view event) {
  if (!state->firebase_ready) return;
  engine::Guard("QVPreferences.Detailed_User_Returning_Log", [&] {
    // The log takes values of different types in one list, so numbers are widened to 64 bits and
    // yes-or-no values become words. The play time is divided by 60 and sent as text: 600 goes out
    // as "10".
    const auto number = [](int value) { return static_cast<std::int64_t>(value); };
    const auto word = [](bool yes, const char* if_yes, const char* if_no) { return std::string(yes ? if_yes : if_no); };
    platform::Services::Get().analytics->Log(
        std::string(event), {{"current_level", number(state->current_level)},
                             {"session_count", number(state->user_session_count)},
                             {"total_play_time_mins", Policy::Text(Policy::RoundHalfEven(state->totalPlayTime / 60))},
                             {"total_dots_shot", number(state->dots_shot)},
                             {"total_dots_landed", number(state->dots_landed)},
                             {"total_levels_failed", number(state->levels_failed)},
                             {"total_first_try_passes", number(state->first_try_passes)},
                             {"most_failed_level", number(state->most_failed_level)},
                             {"most_failed_level_count", number(state->most_failed_level_count)},
                             {"device_push_state", word(state->device_push_state, "on", "off")},
                             {"user_rated", word(state->user_rated, "true", "false")},
                             {"user_shared", word(state->user_has_shared, "true", "false")},
                             {"user_classified", number(state->user_classified)}});
  });
}

}  // namespace QV
