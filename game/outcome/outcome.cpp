#include "game/outcome/outcome.h"

#include "core/preferences.h"
#include "game/dot_game_manager.h"

namespace QV {

void Outcome::Level_Failed(const Failure& what) {
  if (game->qvP->level_failed || game->qvP->level_passed) return;
  game->last_overlap_severity = what.severity;
  game->fail_is_collision = what.shot && what.met;
  if (game->fail_is_collision) game->Mark_Overlap(*what.shot, *what.met);
  if (what.focus)
    game->Focus_Between(*what.focus, *what.focus);
  else if (game->fail_is_collision)
    game->Focus_Between(what.shot->world_position(), what.met->world_position());
  game->Level_Failed(what.close);
}

void Outcome::Level_Passed() { game->Level_Passed(); }
void Outcome::Tapped() { game->Tap_After_The_End(); }
void Outcome::Resume_Play(std::string_view card, float /*card_seconds*/) { game->Resume_Play(card); }
void Outcome::Never_Hang(float delay) { game->Never_Hang(delay); }

}  // namespace QV
