#include "game/outcome/rounds_run.h"

#include "core/preferences.h"

namespace QV {

// Not in the game yet: a run with lives. Its rounds end in the rounds scene.
int RoundsRun::Rounds_Level_For_Round() { return 1; }
void RoundsRun::Rounds_Build_Hud() {}
void RoundsRun::Rounds_Fail_Seen() {}
void RoundsRun::Rounds_Round_Over(bool /*passed*/) { qvP->LoadNextSceneAsync("Dudi"); }

}  // namespace QV
