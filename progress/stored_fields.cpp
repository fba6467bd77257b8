/*
 * Holds the ordered table of steps that bring the preferences state up from stored keys at launch,
 * and the functions behind its less simple rows. A plain row pairs a key with a member pointer, a
 * default, a form and a pattern; a function row gets the state and the launch, and migrates,
 * counts or derives values. The steps share the state and the secure store, so a row may rely on
 * what an earlier one left in either. Load_Steps hands out the table.
 */
#include "progress/stored_fields.h"

#include "base/date_stamps.h"
#include "base/numbers.h"
#include "core/install.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/rules/versions.h"
#include "core/secure_prefs.h"
#include "core/today.h"
#include "engine/device.h"
#include "engine/time.h"
#include "journal/first_session_state.h"
#include "policy/rules/game_look.h"
#include "progress/new_levels.h"
#include "progress/own_level.h"
#include "remote/experiment_arms.h"
#include "remote/install_referrer_reader.h"
#include "social/rules/reminders.h"

namespace QV {
namespace {

using P = QVPreferences;
using Launch = LoadStep::Launch;
using enum LoadStep::Form;
using enum LoadStep::Pattern;

// --- steps that do more than fill one field

void Stamp_Install(P& state, Launch launch) {
  // Later launches leave at once, so the install date and hour keep what the first launch gave
  // them.
  if (!launch.first) return;
  const auto now = engine::Clock::Local();
  ZSecurePrefs::SetString("install_date", Today());
  QVInstall::Correct_Hour(Policy::InstallHour::Resolve(now.Hour(), now.Minute()));
  ZSecurePrefs::SetInt("stats_available", 1);
  // Set along with the key so that the field is right in this launch too. On later launches the
  // table's own stats_available row fills it from the stored 1.
  state.stats_available = true;
}
void Note_First_Launch(P& state, Launch launch) {
  if (launch.first) QVFirstSessionState::Note_First_Launch(&state);
}
void Read_Referrer(P& state, Launch launch) {
  if (launch.first) QVInstallReferrerReader::Read_Once(&state);
}
// Called on each launch, not just the first; launch.first goes along so that new and existing
// installs can be told apart.
void Draw_Arms(P& state, Launch launch) { QVExperiments::Assign_Once(&state, launch.first); }

// Tells whether the install began on the running version or a newer one. With 2.3.0 stored and
// 2.4.0 running the answer is false; with 2.4.0 in both it is true. An install that has no stored
// version yet takes the running one, and so counts as new until the app is updated.
void Compare_Versions(P& state, Launch) {
  const std::string& running = engine::Device::Get().app_version;
  if (!ZSecurePrefs::HasKey("install_version")) ZSecurePrefs::SetString("install_version", running);
  const std::string installed = ZSecurePrefs::GetString("install_version");
  const auto then = Policy::ParseVersion(installed), now = Policy::ParseVersion(running);
  // The two null tests come first so that neither optional is dereferenced empty. A version that
  // can't be parsed on either side gives true.
  state.installed_on_new_build = !then || !now || *then >= *now;
  if (then && now) return;
  QVReliability::Report("QVPreferences.Set_Prefs",
                        "unparseable version: install_version=\"" + installed + "\" app=\"" + running + "\"");
  // The stored text is replaced so that the next launch has a readable version to compare with. If
  // it is the running version that can't be parsed, the report comes again at the next launch.
  ZSecurePrefs::SetString("install_version", running);
}

void Read_Level(P& state, Launch) { QVOwnLevel::Load(&state); }
void Detect_New_Levels(P& state, Launch) { Detect_New_Levels_Once(&state); }
// The returned number is dropped; the call is made only for its effect on the state.
void Read_Passed_Today(P& state, Launch) { state.Get_Levels_Passed_Today(); }

// The stored counter goes back to 0 on each launch that finds it, with no look at the date. A
// missing key stays missing.
void Forget_Todays_Interstitials(P&, Launch) {
  if (ZSecurePrefs::HasKey("total_inters_shown_today")) ZSecurePrefs::SetInt("total_inters_shown_today", 0);
}

void Count_Session(P& state, Launch launch) {
  // Must be read before the count is written below, since that write creates the key.
  const bool counted = ZSecurePrefs::HasKey("user_session_count");
  // Once a session has been counted, any launch on the install day still belongs to the first
  // session. Without a count, only the install's first launch does.
  state.first_session = counted ? QVInstall::Date() == Today() : launch.first;
  // The sum stops at the largest int instead of overflowing.
  state.user_session_count = Policy::SaturatingAdd(ZSecurePrefs::GetInt("user_session_count"), 1);
  ZSecurePrefs::SetInt("user_session_count", state.user_session_count);
}

// Old experiments, decided long ago.
void Settle_Experiments(P& state, Launch launch) {
  // The settled arms are set in memory on every launch, whatever is stored under their names.
  state.ab_test_simple = 2;
  for (int P::*arm :
       {&P::ab_test_fail_style, &P::ab_test_level_curves, &P::ab_test_ad_rates_2, &P::ab_test_skill,
        &P::ab_test_notif_time, &P::ab_test_color_levels_2, &P::ab_test_heart_system_2, &P::ab_test_level_ratings})
    state.*arm = 1;
  state.ab_test_group = 0;
  // Written only when missing: 1 for a new install, 0 for one that already existed. The field
  // above stays 0 in both cases.
  if (!ZSecurePrefs::HasKey("ab_test_group")) ZSecurePrefs::SetInt("ab_test_group", launch.first ? 1 : 0);
}

void Read_Session_Levels(P& state, Launch) {
  for (std::size_t day = 0; day < state.session_level.size(); ++day) {
    // Slot 0 has a name of its own and the others follow their index, so slot 3 reads
    // "d3_session_level". A slot without a key keeps the value it had.
    const std::string key = day == 0 ? "first_session_level" : "d" + std::to_string(day) + "_session_level";
    if (ZSecurePrefs::HasKey(key)) state.session_level[day] = ZSecurePrefs::GetInt(key);
  }
}

// An earlier version could store the two colours of a preset in reverse order.
void Repair_Colours(P& state) {
  // References, so the swap below changes the state's own fields, which the two colour rows before
  // this step have already filled.
  std::string &dot = state.custom_dot_color, &background = state.custom_background_color;
  if (Policy::ColourRepair::NeedsSwap(dot, background)) {
    std::swap(dot, background);
    ZSecurePrefs::SetString("custom_dot_color", dot);
    ZSecurePrefs::SetString("custom_background_color", background);
    QVTestLog::Line("COLOUR_REPAIR", "swapped preset repaired -> dot=" + dot + " bg=" + background);
  }
  // Marked even when nothing was swapped, so the test runs once per install. The mark comes after
  // the swap: if that throws, the key stays missing and the next launch tries again.
  ZSecurePrefs::SetString("colour_swap_repaired", "yes");
  ZSecurePrefs::Save();
}
void Repair_Colours_Once(P& state, Launch) {
  if (!ZSecurePrefs::HasKey("colour_swap_repaired"))
    engine::Guard("QVPreferences.ColourRepair", [&] { Repair_Colours(state); });
}

// The id is drawn once and then kept. Reading it back from the store gives the field the same
// source on the first launch as on later ones.
void Keep_Collapsible_Id(P& state, Launch) {
  if (!ZSecurePrefs::HasKey("ads_collapsible_id"))
    ZSecurePrefs::SetString("ads_collapsible_id", engine::Random::Guid());
  state.ads_collapsible_id = ZSecurePrefs::GetString("ads_collapsible_id");
}

// Fills only the stored key; there is no field of the state to set here.
void Keep_Challenge_Reminder(P&, Launch) {
  if (!ZSecurePrefs::HasKey("daily_challenge_reminder_state"))
    ZSecurePrefs::SetString("daily_challenge_reminder_state", "off");  // until the player turns it on
}
// The total is asked for only when Save_Today_Play_Date returns false, and its result is dropped.
void Count_Play_Dates(P& state, Launch) {
  if (!state.Save_Today_Play_Date()) state.Get_Total_Play_Dates();
}

// The order matters: the arms are drawn before the level is read, and first_session is right once the session counts.
const LoadStep kSteps[] = {
    {"install_date", Stamp_Install},
    {"install_referrer_read", Read_Referrer},
    {"d0_launch_ms", Note_First_Launch},
    {"experiments", Draw_Arms},
    {"stats_available", &P::stats_available, "", One, IfPresent},
    {"install_version", Compare_Versions},
    {"currentLevel", Read_Level},
    {"new levels", Detect_New_Levels},
    {"level_first_attempt_date", &P::level_first_attempt_date},
    {"levels_passed_today", Read_Passed_Today},
    {"plus_top_score", &P::plus_top_score, "0"},
    {"ads_collapsible_id", Keep_Collapsible_Id},
    {"dots_shot", &P::dots_shot, "0"},
    {"total_inters_shown_today", Forget_Todays_Interstitials},
    {"dots_landed", &P::dots_landed, "0"},
    {"user_session_count", Count_Session},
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
    {"ab_test_group", Settle_Experiments},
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
    {"session levels", Read_Session_Levels},
    {"longest_streak", &P::longest_streak, "0"},
    {"most_failed_level", &P::most_failed_level, "0"},
    {"most_failed_level_count", &P::most_failed_level_count, "0"},
    {"free_skip_ads", &P::free_skip_ads, "3"},
    {"custom_dot_color", &P::custom_dot_color},
    {"custom_background_color", &P::custom_background_color},
    {"colour_swap_repaired", Repair_Colours_Once},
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
    {"daily_challenge_reminder_state", Keep_Challenge_Reminder},
    {"push_state", &P::device_push_state, "off", OnOff},
    {"dark_mode", &P::dark_mode, "0", NotZero},
    {"sound_on", &P::sound_on, "1", NotZero},
    {"vibrate_on", &P::vibrate_on, "1", NotZero},
    {"played_dates", Count_Play_Dates},
};

}  // namespace

// The span points into a static array, so it stays valid for the whole run. When adding a row,
// place it after those whose results it needs, as the colour repair follows both colours.
std::span<const LoadStep> Load_Steps() { return kSteps; }

}  // namespace QV
