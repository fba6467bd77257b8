#include "progress/own_level.h"

#include <algorithm>

#include "base/date_stamps.h"
#include "base/numbers.h"
#include "core/last_exit.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/stored.h"
#include "core/stored_fields.h"
#include "core/today.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "journal/journey_funnel.h"
#include "progress/midnight.h"
#include "progress/phoenix.h"
#include "progress/rules/medals.h"
#include "progress/rules/pass_records.h"

namespace QV {
namespace {

using Policy::DateStamps, Policy::MedalArc, Policy::Text;
using State = QVOwnLevel::State;

constexpr Stored<int> kLevel{"currentLevel"};
constexpr Stored<int> kFailedAt{"fail_not_counted"};  // a level
constexpr Stored<std::string> kPassedAt{"level_passed_shown_date"};
constexpr StoredEach<int> kPassedOn{"levels_passed_"};  // by day
constexpr Stored<bool> kMedalWaits{"medal_waits"};
constexpr Stored<std::string> kLastCounted{"last_pass_counted"};  // day and level

// Brings older forms up to date.
std::optional<Policy::DateTime> Moment(State state, std::string QVPreferences::*stamp) {
  const auto read = Read_Stamp((*state).*stamp);
  if (read.Form == DateStamps::StampForm::None) return std::nullopt;
  if (DateStamps::NeedsRewrite(read.Form)) state->Keep(stamp, DateStamps::Format(read.Moment));
  return read.Moment;
}

// Shown after a pass: the larger of what the journal and the live count know.
int Attempts(int level, int fails) {
  const auto passes = QVJourneyFunnel::Level_Fails_Map();
  const auto* record = passes.find(level);
  const bool known = record && !record->empty();
  return Policy::PassRecord::AttemptsFromFails(
      Policy::PassRecord::FinalFailsFor(known ? record->front() : -1, fails, known));
}

void Keep_Result(State state) {
  QVJourneyFunnel::Level_Completed(state, state->current_level, state->fail_count);
  state->Keep(&QVPreferences::fail_count_final, Attempts(state->current_level, state->fail_count));
  state->Keep(&QVPreferences::level_first_attempt_date_final, state->level_first_attempt_date);
  kPassedAt.Set(Now_Stamp());
}

void Count_Today(State state) {
  const std::string today = Today();
  const int level = state->current_level;
  if (!Policy::PassCount::ShouldCount(kLastCounted.Get(), today, level)) return;
  QVOwnLevel::Get_Levels_Passed_Today(state);
  kPassedOn.Set(today, ++state->levels_passed_today);
  kLastCounted.Set(Policy::PassCount::Stamp(today, level));
}

void Count_Fail(State state) {
  kFailedAt.Forget();
  state->Keep(&QVPreferences::fail_count, state->fail_count + 1);
  if (state->fail_count <= state->most_failed_level_count) return;
  state->Keep(&QVPreferences::most_failed_level_count, state->fail_count);
  state->Keep(&QVPreferences::most_failed_level, state->current_level);
}

}  // namespace

void QVOwnLevel::Load(State state) {
  state->current_level = std::min(kLevel.Get(), kMostCounted);
  if (kFailedAt.Has() && kFailedAt.Get() == state->current_level) Count_Fail(state);  // the game ended under it
  if (state->current_level >= 1) return;
  if (kLevel.Has())
    QVReliability::Report("QVPreferences.Set_Prefs",
                          "currentLevel read back as " + Text(state->current_level) + "; flooring to 1");
  kLevel.Set(state->current_level = 1);
}

// One that was left without a fail does not count: the next is the first again. One made while the clock can't be right
// leaves its time unknown.
void QVOwnLevel::Note_Attempt(State state) {
  if (state->fail_count == 0)
    state->Keep(&QVPreferences::level_first_attempt_date, Clock_Is_Wrong() ? "" : Now_Stamp());
}

void QVOwnLevel::Bank_Level_Fail(State state) {
  if (!state->On_Own_Level() || std::exchange(state->fail_banked_this_attempt, true)) return;
  Failed_Last = true;
  Count_Fail(state);
}

void QVOwnLevel::Note_Fail(State state) {
  if (!state->On_Own_Level() || state->fail_banked_this_attempt) return;
  kFailedAt.Set(state->current_level);
  ZSecurePrefs::Save();
}

void QVOwnLevel::Take_Fail_Back() {
  kFailedAt.Forget();
  ZSecurePrefs::Save();
}

std::optional<Policy::DateTime> QVOwnLevel::Started(State state) {
  const auto started = Moment(state, &QVPreferences::level_first_attempt_date);
  return started && *started <= engine::Clock::Local() ? started : std::nullopt;
}

void QVOwnLevel::Passed(State state) {
  engine::Guard("QVOwnLevel.Passed", [&] {
    Keep_Result(state);
    QVPhoenix::Note_Pass(state);
  });
  Move_On(state);
  QVJourneyFunnel::Level_Reached(state, state->current_level);
  Count_Today(state);
}

void QVOwnLevel::Move_On(State state) {
  const int before = state->current_level, level = QVMidnight::Next_Level(state, before);
  if (MedalArc::ArcIndexFor(level) > MedalArc::ArcIndexFor(before)) kMedalWaits.Set(true);
  Move_To(state, level);
}

bool QVOwnLevel::Medal_Waits() { return kMedalWaits.Get(); }

void QVOwnLevel::Note_Medal_Seen() {
  kMedalWaits.Forget();
  kMedalWaits.Save();
}

// The next level's first attempt begins with its first Play, which may be tomorrow's.
void QVOwnLevel::Move_To(State state, int level) {
  Failed_Last = false;
  kFailedAt.Forget();
  kLevel.Set(state->current_level = level);
  state->Keep(&QVPreferences::fail_count, 0);
  state->Keep(&QVPreferences::level_first_attempt_date, "");
  QVLastExit::Set_Screen("");  // it told of the level before, as these do in the menu
  if (!state->Comes_From_A_Level()) state->level_failed = state->level_passed = false;
  ZSecurePrefs::Save();
}

std::optional<QVOwnLevel::Times> QVOwnLevel::Last_Pass(State state) {
  const auto started = Moment(state, &QVPreferences::level_first_attempt_date_final);
  const auto read = Read_Stamp(kPassedAt.Get());
  const auto now = engine::Clock::Local(), passed = read.Form == DateStamps::StampForm::None ? now : read.Moment;
  if (!started || *started > passed || passed > now) return std::nullopt;
  return Times{*started, passed};
}

int QVOwnLevel::Passed_On(Policy::DateTime day) { return kPassedOn.Get(DateStamps::Day(day)); }

void QVOwnLevel::Get_Levels_Passed_Today(State state) {
  state->levels_passed_today = kPassedOn.Get(Today());
  if (!kPassedOn.Has(Today())) kPassedOn.Set(Today(), 0);
}

}  // namespace QV
