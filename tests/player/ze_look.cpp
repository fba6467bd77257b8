// The maze: when the way to the next stop is free.
#include <algorithm>

#include "game/mechanics/ze/rules/ze_outlook.h"
#include "game/mechanics/ze/ze_mechanic.h"
#include "game/ring.h"
#include "tests/player/look.h"
#include "tests/player/sight.h"

namespace player {

namespace {

using QV::Policy::ZEMaze, QV::Policy::ZEOutlook;

// Takes spokes the player cannot make out from the given level and counts them. It changes level,
// so callers pass a copy.
int Forget_Unseen(const QV::DotGameManager& game, QV::Policy::ZELadder::Level& level) {
  int unseen = 0;
  for (std::size_t rotor = 0; rotor < level.Rotors.size(); ++rotor) {
    auto& spokes = level.Rotors[rotor].Spokes;
    // Runs backwards, so that an erased spoke does not shift those still to be checked against
    // kk_blanks, which keeps its full length.
    for (std::size_t spoke = spokes.size(); spoke-- > 0;)
      if (!Noticed(*game.rings[rotor]->kk_blanks[spoke]))
        spokes.erase(spokes.begin() + static_cast<std::ptrdiff_t>(spoke)), ++unseen;
  }
  return unseen;
}

// Does one see where the next dash would lead?
bool Sees_Stop(const QV::DotGameManager& game, int stop) {
  const auto marker = game.lines_view->child("ZE_Stop_" + std::to_string(stop));
  // A stop without a marker counts as seen.
  return !marker || Noticed(*marker);
}

}  // namespace

// Plans while resting, or already during a dash that will arrive at a stop before the last, then
// from that stop.
std::unique_ptr<Outlook> Look_At_Maze(QV::DotGameManager& game, const Foresight& known) {
  const auto& ze = static_cast<QV::ZEMechanic&>(*game.mechanic);
  using Stage = QV::ZEMechanic::Stage;
  const bool arriving = ze.ze_stage == Stage::Dashing && ze.ze_dash.Kind == QV::Policy::ZEMaze::Kind::Arrive &&
                        ze.ze_dash.Next < ze.ze_level.Last();
  if (ze.ze_stage != Stage::Resting && !arriving) return nullptr;
  const int stop = arriving ? ze.ze_dash.Next : ze.ze_at;
  if (!Sees_Stop(game, ZEMaze::NextStop(ze.ze_level, stop))) return nullptr;
  static ZEOutlook::Memory memory, passing;
  // Emptied on each call, so what was worked out with spokes missing is not carried over; memory
  // lasts, and serves only when all spokes are seen.
  passing = {};
  auto level = ze.ze_level;
  const bool knows_all = Forget_Unseen(game, level) == 0;
  // Time left in the dash: begun at 10, lasting 0.5, at clock 10.3 it is 0.2.
  const double arrives = arriving ? std::max(0.0, ze.ze_dash_from + ze.ze_dash_len - ze.ze_clock) : 0;
  return std::make_unique<ZEOutlook>(level, stop, arrives, ze.ze_clock, known, knows_all ? memory : passing);
}

}  // namespace player
