#include "progress/load.h"

#include <algorithm>
#include <utility>

#include "base/date_stamps.h"
#include "base/numbers.h"
#include "core/install.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/rules/versions.h"
#include "core/stored.h"
#include "core/stored_fields.h"
#include "core/today.h"
#include "engine/device.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "journal/first_session_state.h"
#include "policy/rules/game_look.h"
#include "progress/days.h"
#include "progress/new_levels.h"
#include "progress/own_level.h"
#include "remote/experiment_arms.h"
#include "remote/install_referrer_reader.h"

namespace QV {
namespace {

using P = QVPreferences;

constexpr Stored<std::string> kVersion{"install_version"}, kColoursRepaired{"colour_swap_repaired"};
constexpr Stored<int> kOldGroup{"ab_test_group"};

// Counters of a day have it in their key. The longest look back, over four weeks, is the week goal's.
constexpr int kDaysRead = 28;
bool No_Longer_Read(std::string_view key) {
  constexpr std::size_t kStamp = std::string_view("_05_03_2024").size();
  const auto day =
      key.size() > kStamp ? Policy::ParseDate(key.substr(key.size() - kStamp), "_dd_MM_yyyy") : std::nullopt;
  if (day) return day->DayNumber() <= Local_Day() - kDaysRead;
  constexpr std::string_view kPhasing = "_ad_phasing";  // "d12_ad_phasing", of the day of life
  if (!key.starts_with("d") || !key.ends_with(kPhasing)) return false;
  const int now = QVInstall::Day_Of_Life();
  return Policy::ParseInt(key.substr(1, key.size() - 1 - kPhasing.size())).value_or(now) < now;
}

// After an absence that long the clock may be wrong. What is old will be old at the next launch too.
bool Long_Away() {
  const std::vector<int> played = QVInstall::Days_Played();
  return !played.empty() && Local_Day() - played.back() > kDaysRead;
}

// --- the steps

void Note_Install(P& state, bool first_launch) {
  if (!first_launch) return;
  QVInstall::Begin();
  state.Keep(&P::stats_available, true);
  QVInstallReferrerReader::Read_Once(&state);
  QVFirstSessionState::Note_First_Launch();
}

void Draw_Arms(P&, bool first_launch) { QVExperiments::Assign_Once(first_launch); }

void Compare_Versions(P& state, bool) {
  const std::string& running = engine::Device::Get().app_version;
  if (!kVersion.Has()) kVersion.Set(running);
  const std::string installed = kVersion.Get();
  const auto then = Policy::ParseVersion(installed), now = Policy::ParseVersion(running);
  state.installed_on_new_build = !then || !now || *then >= *now;
  if (then && now) return;
  QVReliability::Report("QVPreferences.Set_Prefs",
                        "unparseable version: install_version=\"" + installed + "\" app=\"" + running + "\"");
  kVersion.Set(running);
}

void Read_Level(P& state, bool) {
  QVOwnLevel::Load(&state);
  QVOwnLevel::Get_Levels_Passed_Today(&state);
  Detect_New_Levels_Once(&state);
}

void Count_Session(P& state, bool first_launch) {
  state.first_session = state.user_session_count > 0 ? QVInstall::Date() == Today() : first_launch;
  state.Keep(&P::user_session_count, state.user_session_count + 1);
}

// Old experiments, decided long ago.
void Settle_Experiments(P& state, bool first_launch) {
  state.ab_test_simple = 2;
  for (int P::*arm :
       {&P::ab_test_fail_style, &P::ab_test_level_curves, &P::ab_test_ad_rates_2, &P::ab_test_skill,
        &P::ab_test_notif_time, &P::ab_test_color_levels_2, &P::ab_test_heart_system_2, &P::ab_test_level_ratings})
    state.*arm = 1;
  state.ab_test_group = 0;
  if (!kOldGroup.Has()) kOldGroup.Set(first_launch ? 1 : 0);
}

// An earlier version could store the two colours of a preset in reverse order.
void Repair_Colours_Once(P& state, bool) {
  if (kColoursRepaired.Has()) return;
  const std::string dot = state.custom_dot_color, background = state.custom_background_color;
  if (Policy::ColourRepair::NeedsSwap(dot, background)) {
    state.Keep(&P::custom_dot_color, background);
    state.Keep(&P::custom_background_color, dot);
    QVTestLog::Line("COLOUR_REPAIR", "swapped preset repaired -> dot=" + background + " bg=" + dot);
  }
  kColoursRepaired.Set("yes");
}

// An earlier version counted taps as shots, though one can send off several dots. Each fail had one that missed.
void Repair_Shots(P& state, bool) {
  if (state.dots_landed > state.dots_shot)
    state.Keep(&P::dots_shot, state.dots_landed + std::max(0, state.levels_failed));
}

void Name_Banner(P& state, bool) {
  if (state.ads_collapsible_id.empty()) state.Keep(&P::ads_collapsible_id, engine::Random::Guid());
}

void Count_Day(P& state, bool) {
  QVDays::Read_Session_Levels(&state);
  if (!QVDays::Save_Today_Play_Date(&state)) QVDays::Get_Total_Play_Dates(&state);
}

// The order matters: the arms are drawn before the level is read, and a day that counts may put the install day right.
constexpr std::pair<std::string_view, void (*)(P& state, bool first_launch)> kSteps[] = {
    {"install_date", Note_Install},        {"experiments", Draw_Arms},
    {"install_version", Compare_Versions}, {"currentLevel", Read_Level},
    {"played_dates", Count_Day},           {"user_session_count", Count_Session},
    {"ab_test_group", Settle_Experiments}, {"colour_swap_repaired", Repair_Colours_Once},
    {"dots_shot", Repair_Shots},           {"ads_collapsible_id", Name_Banner}};

}  // namespace

void Load_Player(QVPreferences& state) {
  state.Debug("QVPreferences - SetPrefs()");
  engine::Guard("QVPreferences.Tidy",
                [] { ZSecurePrefs::Tidy(Long_Away() ? [](std::string_view) { return false; } : No_Longer_Read); });
  const bool first_launch = !QVInstall::Begun();
  state.Read_Fields();
  for (const auto& [key, step] : kSteps) Load_Step(key, [&, step = step] { step(state, first_launch); });
  state.loaded = true;
  ZSecurePrefs::Save();
}

}  // namespace QV
