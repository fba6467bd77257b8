/*
 * Defines the per-launch memory that the journal's chapters share, and the small helpers with
 * which they raise stored counts, convert elapsed times and send events.
 */
#include "journal/journal_store.h"

#include "base/date_stamps.h"
#include "core/preferences.h"
#include "core/stored.h"
#include "engine/time.h"
#include "remote/firebase_manager.h"

namespace QV {
namespace Journal {

PerLaunch<Memory> memory;

int Raise(std::string_view key, int by) { return Stored<int>(key).Raise(by); }

int WholeSeconds(double elapsed) {
  constexpr int kNever = QVJourneyFunnel::kNever;
  // The range is checked before the cast, since converting a double that does not fit an int is
  // undefined; NaN fails both comparisons and becomes kNever.
  return elapsed >= 0 && elapsed < kNever ? static_cast<int>(elapsed) : kNever;
}

std::optional<bool> Send(State state, std::string_view event, int value) {
  return QVJourneyFunnel::sink ? QVJourneyFunnel::sink(state, event, value) : std::nullopt;
}

void Log_Event(State state, std::string_view event, std::string_view name, std::string_view value) {
  if (state && state->qv_firebase_manager)
    state->qv_firebase_manager->LogFirebaseAnalyticsEventParam(event, name, value);
}

}  // namespace Journal

}  // namespace QV
