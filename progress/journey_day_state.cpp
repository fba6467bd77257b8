#include "progress/journey_day_state.h"

#include <optional>

#include "base/numbers.h"
#include "core/install.h"
#include "core/launch.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/stored.h"
#include "core/testers.h"
#include "engine/guard.h"
#include "policy/rules/journey_day.h"
#include "progress/days.h"

namespace QV {
namespace {

using engine::Guard;
using Policy::JourneyDay, Policy::Text;

constexpr int kLive = -1;
constexpr Stored<int> kStage{"admin_journey_day", kLive};

PerLaunch<std::optional<int>> known_stage;  // nothing: not read yet

void Log(QVPreferences& state) {
  QVTestLog::Line("JOURNEY_DAY", "stage=" + JourneyDay::Label(QVJourneyDayState::Stage()) +
                                     " index=" + Text(QVJourneyDayState::Days_Played_Index(state)) + " day_of_life=" +
                                     Text(QVDays::Since_Install()) + " play_dates=" + Text(state.total_play_dates) +
                                     " first_session=" + Text(state.first_session) +
                                     " stored_play_dates=" + Text(state.stored_play_dates_count) +
                                     " stored_day_of_life=" + Text(QVInstall::Day_Of_Life()));
}

}  // namespace

bool QVJourneyDayState::Allowed() { return QVTesters::Compiled_On; }

int QVJourneyDayState::Stage() {
  if (!Allowed()) return kLive;
  if (!*known_stage)
    known_stage = Guard("QVJourneyDayState.Stage", kLive, [] { return JourneyDay::Normalise(kStage.Get()); });
  return **known_stage;
}

bool QVJourneyDayState::Active() { return Stage() != kLive; }

int QVJourneyDayState::Days_Played_Index(State state) {
  return JourneyDay::EffectiveIndex(state ? state->stored_play_dates_count : 0, Stage());
}

int QVJourneyDayState::Day_Of_Life(int stored) { return Active() ? JourneyDay::Simulated(Stage()).DayOfLife : stored; }
int QVJourneyDayState::Play_Dates(int stored) { return Active() ? JourneyDay::Simulated(Stage()).PlayDates : stored; }

void QVJourneyDayState::Forget_Cache() { known_stage->reset(); }

void QVJourneyDayState::Apply_At_Boot(State state) {
  Forget_Cache();
  if (Active()) Apply_To(state);
}

void QVJourneyDayState::Apply_To(State state) {
  if (!state || !Allowed()) return;
  Guard("QVJourneyDayState.Apply_To", [&] {
    QVDays::Set_What_Day_Flag_User_Is(state);
    state->first_session = Active() ? JourneyDay::Simulated(Stage()).FirstSession : QVInstall::Day_Of_Life() == 0;
    QVDays::Get_Total_Play_Dates(state);
    Log(*state);
  });
}

bool QVJourneyDayState::Set_Stage(State state, int stage) {
  if (!Allowed()) return false;
  Forget_Cache();
  stage = JourneyDay::Normalise(stage);
  const bool stored = Guard("QVJourneyDayState.Set_Stage", [&] {
    if (stage == kLive) {
      kStage.Forget();
    } else {
      kStage.Set(stage);
      QVTesters::Touch();
    }
    ZSecurePrefs::Save();
  });
  if (!stored) return false;
  known_stage = stage;
  Apply_To(state);
  return true;
}

}  // namespace QV
