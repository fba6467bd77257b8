// Whose attempt it is.
#include "core/attempt.h"

#include "core/preferences.h"

namespace QV {

void QVPreferences::Choose_Attempt(Whose whose, int level) {
  constexpr int kMenu = 1;
  const bool replays = whose == Whose::Replay || whose == Whose::Daily || whose == Whose::JumpAhead;
  // Elsewhere they say how the other one ended; in the menu, how the own level did.
  if (whose != whose_ && last_scene != kMenu) level_failed = level_passed = false;
  whose_ = whose;
  modes_ = {replays, whose == Whose::Daily, whose == Whose::JumpAhead, whose == Whose::Round};
  replaying_level = replays ? level : 0;
  face_mode = false;
  if (whose != Whose::Round) rounds_v2_run = rounds_run_over = false;
}

int QVPreferences::Attempt_Level() const {
  return replay_mode ? replaying_level : jj_plus_mode ? last_plus_level : current_level;
}

}  // namespace QV
