/*
 * Counts reminders scheduled and opened, and keeps a histogram of the local hours at which play
 * begins. Opening a reminder also marks a milestone and reports its kind. Peak_Play_Hour picks the
 * busiest hour from the histogram, and Hour_Hist_Json writes the hours that have a count.
 */
#include <algorithm>

#include "base/numbers.h"
#include "core/preferences.h"
#include "core/stored.h"
#include "engine/time.h"
#include "journal/journal_store.h"
#include "journal/rules/journal_texts.h"
#include "remote/firebase_manager.h"

namespace QV {
namespace {

using namespace Journal;
using Policy::PushKind;

constexpr Stored<int> kScheduled{"push_scheduled_count"}, kOpened{"push_opened_count"};
constexpr Stored<std::string> kPlayHours{"hour_hist"};

}  // namespace

// --- reminders

void QVJourneyFunnel::Push_Scheduled(State state) {
  // With notifications switched off, nothing is counted as scheduled.
  if (!state || !state->push_notifications) return;
  Guard("QVJourneyFunnel.Push_Scheduled", [] {
    kScheduled.Raise();
    ZSecurePrefs::Save();
  });
}

void QVJourneyFunnel::Push_Opened(State state, std::string_view raw_id, std::string_view title,
                                  std::string_view first_day_words) {
  Guard("QVJourneyFunnel.Push_Opened", [&] {
    // Counted and saved before the reports, so the count does not depend on them or on having a
    // state.
    kOpened.Raise();
    ZSecurePrefs::Save();
    Mark_Milestone(state, "push_return");
    // The kind and the copy go to Firebase only; Send below gets the bare name.
    const std::string kind = PushKind::Resolve(raw_id);
    if (state && state->qv_firebase_manager)
      state->qv_firebase_manager->LogFirebaseAnalyticsEventPair("push_opened", "kind", kind, "copy",
                                                                PushKind::CopyForOpen(kind, title, first_day_words));
    Send(state, "push_opened");
  });
}

int QVJourneyFunnel::Push_Scheduled_Count() { return kScheduled.Get(); }
int QVJourneyFunnel::Push_Opened_Count() { return kOpened.Get(); }

// --- the hours at which the player begins to play

void QVJourneyFunnel::Note_Play_Hour() {
  Guard("QVJourneyFunnel.Note_Play_Hour", [] {
    auto hours = Hour_Hist();
    // The local hour, 0 to 23, is the index into the 24 counts. The reference lets the next line
    // change the array that is then stored.
    int& now = hours[engine::Clock::Local().Hour()];
    now = Policy::SaturatingAdd(now, 1);
    kPlayHours.Set(Policy::CountsText(hours));
    ZSecurePrefs::Save();
  });
}

std::array<int, 24> QVJourneyFunnel::Hour_Hist() { return Policy::ReadCounts<24>(kPlayHours.Get()); }

int QVJourneyFunnel::Peak_Play_Hour(int min_sessions) {
  const auto hours = Hour_Hist();
  const auto peak = std::ranges::max_element(hours);  // the earliest of equals
  // If hours 8 and 20 both have 5 and the minimum is 3, the answer is 8; if the best has only 2,
  // it is -1. The test for more than 0 matters when the minimum is 0 or less, as an empty
  // histogram would otherwise name hour 0.
  return *peak > 0 && *peak >= min_sessions ? static_cast<int>(peak - hours.begin()) : -1;
}

std::string QVJourneyFunnel::Hour_Hist_Json() {
  Policy::JsonMembers members;
  const auto hours = Hour_Hist();
  for (std::size_t hour = 0; hour < hours.size(); ++hour)
    if (hours[hour] != 0) members.Add(Policy::Text(static_cast<int>(hour)), hours[hour]);
  return members.Object();
}

}  // namespace QV
