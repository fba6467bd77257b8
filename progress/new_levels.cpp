#include "progress/new_levels.h"

#include "base/numbers.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/secure_prefs.h"
#include "engine/guard.h"
#include "menu/rules/new_levels.h"

namespace QV {

using namespace Policy;
using engine::Guard;

void Detect_New_Levels_Once(const engine::Ref<QVPreferences>& state) {
  if (!state) return;
  Guard("Detect_New_Levels_Once", [&] {
    const int seen = ZSecurePrefs::GetInt("last_level_seen"), last = state->last_level;
    const NewLevelsDetection found = NewLevels::Detect(seen, last, state->current_level);
    if (!found.Announce && !found.Stamp) return;
    const int added = NewLevels::LevelsAdded(seen, last);
    if (found.Announce && added > 0) ZSecurePrefs::SetInt("new_levels_pending", added);
    if (found.Stamp) ZSecurePrefs::SetInt("last_level_seen", found.StampTo);
    ZSecurePrefs::Save();
    QVTestLog::Line("NEW_LEVELS", "seen=" + Text(seen) + " last=" + Text(last) +
                                      " current=" + Text(state->current_level) +
                                      " reason=" + std::string(found.Reason) + " stamp=" + Text(found.Stamp) + "->" +
                                      Text(found.StampTo) + " announce=" + Text(found.Announce));
  });
}

}  // namespace QV
