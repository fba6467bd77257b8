#include "progress/own_level.h"

#include "core/last_exit.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "core/today.h"
#include "engine/guard.h"
#include "journal/journey_funnel.h"
#include "progress/midnight.h"
#include "progress/rules/pass_records.h"

namespace QV {
namespace {

using State = QVOwnLevel::State;

// Shown after a pass: the larger of what the journal and the live count know.
int Attempts(int level, int fails) {
  const auto passes = QVJourneyFunnel::Level_Fails_Map();
  const auto* record = passes.find(level);
  const bool known = record && !record->empty();
  return Policy::PassRecord::AttemptsFromFails(
      Policy::PassRecord::FinalFailsFor(known ? record->front() : -1, fails, known));
}

void Keep_Result(State state) {
  QVJourneyFunnel::Level_Attempt_Ended(state);
  QVJourneyFunnel::Level_Completed(state, state->current_level, state->fail_count);
  state->fail_count_final = Attempts(state->current_level, state->fail_count);
  state->level_first_attempt_date_final = state->level_first_attempt_date;
  ZSecurePrefs::SetInt("fail_count_final", state->fail_count_final);
  ZSecurePrefs::SetString("level_first_attempt_date_final", state->level_first_attempt_date_final);
  ZSecurePrefs::SetString("level_passed_shown_date", Now_Stamp());
}

void Count_Today(State state) {
  const std::string today = Today();
  const int level = state->current_level;
  if (!Policy::PassCount::ShouldCount(ZSecurePrefs::GetString("last_pass_counted"), today, level)) return;
  state->Get_Levels_Passed_Today();
  ZSecurePrefs::SetInt("levels_passed_" + today, ++state->levels_passed_today);
  ZSecurePrefs::SetString("last_pass_counted", Policy::PassCount::Stamp(today, level));
}

}  // namespace

void QVOwnLevel::Passed(State state) {
  engine::Guard("QVOwnLevel.Passed", [&] { Keep_Result(state); });
  Move_To(state, QVMidnight::Next_Level(state, state->current_level));
  QVJourneyFunnel::Level_Reached(state, state->current_level);
  Count_Today(state);
}

// The next level's first attempt begins with its first Play, which may be tomorrow's.
void QVOwnLevel::Move_To(State state, int level) {
  Failed_Last = false;
  state->current_level = level;
  ZSecurePrefs::SetInt("currentLevel", level);
  state->Keep(&QVPreferences::fail_count, 0);
  state->Keep(&QVPreferences::level_first_attempt_date, "");
  QVLastExit::Set_Screen("");  // it told of the level before
  ZSecurePrefs::Save();
}

}  // namespace QV
