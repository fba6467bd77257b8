// The maze: when the way to the next stop is free.
#include <algorithm>

#include "game/mechanics/ze/rules/ze_outlook.h"
#include "game/mechanics/ze/ze_mechanic.h"
#include "tests/player/look.h"

namespace player {

std::unique_ptr<Outlook> Look_At_Maze(QV::DotGameManager& game, const Foresight& known) {
  const auto& ze = static_cast<QV::ZEMechanic&>(*game.mechanic);
  using Stage = QV::ZEMechanic::Stage;
  const bool arriving = ze.ze_stage == Stage::Dashing && ze.ze_dash.Kind == QV::Policy::ZEMaze::Kind::Arrive &&
                        ze.ze_dash.Next < ze.ze_level.Last();
  if (ze.ze_stage != Stage::Resting && !arriving) return nullptr;
  static QV::Policy::ZEOutlook::Memory memory;
  const double arrives = arriving ? std::max(0.0, ze.ze_dash_from + ze.ze_dash_len - ze.ze_clock) : 0;
  return std::make_unique<QV::Policy::ZEOutlook>(ze.ze_level, arriving ? ze.ze_dash.Next : ze.ze_at, arrives,
                                                 ze.ze_clock, known, memory);
}

}  // namespace player
