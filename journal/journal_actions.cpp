/*
 * Keeps the player's progress in stored texts: milestones, the highest level, medal dates, and
 * recent actions with the stage they lead to. Level_Reached ties these together, updating each in
 * turn for a new level. Note_Action also derives the stage afresh and stamps the time when it
 * changes. Reads fall back to an empty or unknown value where nothing can be told.
 */
#include <algorithm>

#include "base/numbers.h"
#include "core/install.h"
#include "core/preferences.h"
#include "core/stored.h"
#include "core/today.h"
#include "engine/time.h"
#include "journal/journal_store.h"
#include "journal/rules/journal_texts.h"
#include "progress/rules/medals.h"
#include "remote/firebase_manager.h"

namespace QV {
namespace {

using namespace Journal;
using Policy::ActionTrail, Policy::JourneyStage, Policy::MedalArc, Policy::MedalDates, Policy::Milestones, Policy::Text;

constexpr Stored<std::string> kMilestones{"milestones_map"}, kMedalDates{"medal_dates"};
constexpr Stored<int> kMaxLevel{"max_level_seen"};
constexpr Stored<std::string> kLastAction{"last_action"}, kActionTrail{"action_trail"};
constexpr Stored<std::string> kStage{"journey_stage"}, kStageSince{"journey_stage_at"};

}  // namespace

// --- milestones

void QVJourneyFunnel::Mark_Milestone(State state, std::string_view name) {
  With(state, "QVJourneyFunnel.Mark_Milestone", [&] {
    const std::string stored = kMilestones.Get();
    // A milestone keeps the day of life on which it was first marked; repeats change nothing.
    if (Milestones::Has(stored, name)) return;
    kMilestones.Set(Milestones::With(stored, name, QVInstall::Day_Of_Life()));
    ZSecurePrefs::Save();
  });
}

void QVJourneyFunnel::Streak_Milestone(State state, int day) {
  // Days without a milestone give an empty name and are passed over.
  if (const auto name = Milestones::ForStreak(day); !name.empty()) Mark_Milestone(state, name);
}

std::string QVJourneyFunnel::Milestones_Json() {
  return Guard("QVJourneyFunnel.Milestones_Json", std::string("{}"),
               [] { return Milestones::Json(kMilestones.Get()); });
}

// --- the level reached

void QVJourneyFunnel::Level_Reached(State state, int level) {
  Touch_Day(state, "lvl", level);
  Note_Level(level);
  Note_Action(state, "reach:" + Text(level));
  for (const std::string_view name : Milestones::ForLevel(level)) Mark_Milestone(state, name);
  Medal_Dates(state);  // stores the dates of medals that are new
}

void QVJourneyFunnel::Note_Level(int level) {
  Guard("QVJourneyFunnel.Note_Level", [&] {
    // Rises but never falls: level 12 after level 30 leaves 30 stored.
    if (kMaxLevel.Get() >= level) return;
    kMaxLevel.Set(level);
    ZSecurePrefs::Save();
  });
}

// The current level counts too, in case it is ahead of the stored one. Without a state the stored
// value stands alone.
int QVJourneyFunnel::Max_Level(State state) { return std::max(kMaxLevel.Get(), state ? state->current_level : 0); }

// A read that also fills gaps: medals up to the current level without a date get one from the days
// played, and new dates are saved. With a null state the dates already stored are still returned.
std::map<int, std::string> QVJourneyFunnel::Medal_Dates(State state) {
  auto dates = MedalDates::Parse(kMedalDates.Get());
  With(state, "QVJourneyFunnel.Medal_Dates", [&] {
    const std::size_t known = dates.size();
    PlayedDays played;
    for (const int boundary : MedalArc::Boundaries) {
      // Stopping here relies on the boundaries being in rising order.
      if (boundary > state->current_level) break;
      if (dates.contains(boundary)) continue;
      // The played days are loaded when the first undated medal turns up, so a call with nothing
      // missing skips that work.
      if (played.level.empty()) played = Played_By_Day(state);
      const int day = MedalDates::ReachedDay(boundary, played.level);
      // A negative day means none was found; the medal stays undated and is tried again on the
      // next call. If today is day 40 and the level was reached on day 33, the stamp is for 7 days
      // ago.
      if (day >= 0) dates[boundary] = MedalDates::Stamp(Days_Ago(played.today - day));
    }
    if (dates.size() == known) return;
    kMedalDates.Set(MedalDates::Serialize(dates));
    ZSecurePrefs::Save();
  });
  return dates;
}

// --- actions and the stage they lead to

void QVJourneyFunnel::Note_Action(State state, std::string_view tag) {
  if (tag.empty()) return;
  With(state, "QVJourneyFunnel.Note_Action", [&] {
    kLastAction.Set(tag);
    kActionTrail.Set(ActionTrail::With(kActionTrail.Get(), tag));
    const std::string stage = Derive_Stage(state);
    // The time is written on a change alone, so Stage_Entered_At tells when the stage began and
    // not when the last action came.
    if (stage != kStage.Get()) {
      kStage.Set(stage);
      kStageSince.Set(Policy::FormatInstant(engine::Clock::Utc()));
    }
    ZSecurePrefs::Save();
  });
}

std::string QVJourneyFunnel::Last_Action() { return kLastAction.Get(); }

std::string QVJourneyFunnel::Action_Trail_Json() {
  return Guard("QVJourneyFunnel.Action_Trail_Json", std::string("[]"),
               [] { return ActionTrail::Json(kActionTrail.Get()); });
}

std::string QVJourneyFunnel::Derive_Stage(State state) {
  if (!state) return "unknown";
  return Guard("QVJourneyFunnel.Derive_Stage", std::string("unknown"),
               [&] { return JourneyStage::Derive(state->current_level, state->fail_count, QVInstall::Day_Of_Life()); });
}

// Until an action has stored a stage, it is derived on the spot, without being saved.
std::string QVJourneyFunnel::Journey_Stage(State state) {
  const std::string stored = kStage.Get();
  return stored.empty() ? Derive_Stage(state) : stored;
}

std::string QVJourneyFunnel::Stage_Entered_At() { return kStageSince.Get(); }

// --- events

void QVJourneyFunnel::Log_Every_Time(State state, std::string_view event, int value) {
  Guard("QVJourneyFunnel.Log_Every_Time", [&] {
    // Analytics needs its manager, but the Send below goes ahead without one.
    if (state && state->qv_firebase_manager) state->qv_firebase_manager->LogFirebaseAnalyticsEvent(event, event);
    Send(state, event, value);
  });
}

}  // namespace QV
