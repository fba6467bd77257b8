// Every way to play, one line each.
#include "game/classic_ring.h"
#include "game/dot_game_manager.h"
#include "game/mechanic.h"

namespace QV {

std::unique_ptr<Mechanic> Make_Mechanic(Policy::JJ2Ladder::Mechanic kind, DotGameManager& game) {
  using Kind = Policy::JJ2Ladder::Mechanic;
  switch (kind) {
    case Kind::JJ: return std::make_unique<ClassicRing>(game);
    default: return nullptr;
  }
}

std::unique_ptr<Mechanic> Make_Classic_Mechanic(DotGameManager& game) { return std::make_unique<ClassicRing>(game); }

}  // namespace QV
