#include "progress/new_levels.h"

#include "base/numbers.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/stored.h"
#include "engine/guard.h"
#include "progress/rules/new_levels.h"

namespace QV {

using namespace Policy;
using engine::Guard;

namespace {
constexpr Stored<int> kLastLevelSeen{"last_level_seen"}, kToAnnounce{"new_levels_pending"};
constexpr Stored<int> kCompleted{"completion_told_at"};  // the last level then
}  // namespace

void Detect_New_Levels_Once(const engine::Ref<QVPreferences>& state) {
  if (!state) return;
  Guard("Detect_New_Levels_Once", [&] {
    const int seen = kLastLevelSeen.Get(), last = state->last_level;
    const NewLevelsDetection found = NewLevels::Detect(seen, last, state->current_level);
    if (!found.Announce && !found.Stamp) return;
    const int added = NewLevels::LevelsAdded(seen, last);
    if (found.Announce && added > 0) kToAnnounce.Set(added);
    if (found.Stamp) kLastLevelSeen.Set(found.StampTo);
    kToAnnounce.Save();
    QVTestLog::Line("NEW_LEVELS", "seen=" + Text(seen) + " last=" + Text(last) +
                                      " current=" + Text(state->current_level) +
                                      " reason=" + std::string(found.Reason) + " stamp=" + Text(found.Stamp) + "->" +
                                      Text(found.StampTo) + " announce=" + Text(found.Announce));
  });
}

int New_Levels_To_Announce() { return kToAnnounce.Get(); }

void New_Levels_Announced() {
  kToAnnounce.Set(0);
  kToAnnounce.Save();
}

bool Completion_Told(const engine::Ref<QVPreferences>& state) {
  return state->current_level <= state->last_level || kCompleted.Get() == state->last_level;
}

void Note_Completion_Told(const engine::Ref<QVPreferences>& state) {
  kCompleted.Set(state->last_level);
  kCompleted.Save();
}

}  // namespace QV
