// Every way to play, one line each.
#include "core/preferences.h"
#include "game/classic_ring.h"
#include "game/dot_game_manager.h"
#include "game/mechanic.h"
#include "game/mechanics/ek/ek_mechanic.h"
#include "game/mechanics/gear/gear_mechanic.h"
#include "game/mechanics/gv/gv_mechanic.h"
#include "game/mechanics/kk/kk_mechanic.h"
#include "game/mechanics/out/out_mechanic.h"
#include "game/mechanics/pp/pp_mechanic.h"
#include "game/mechanics/thread/thread_mechanic.h"
#include "game/mechanics/ww/ww_mechanic.h"
#include "game/mechanics/yv/yv_mechanic.h"
#include "game/mechanics/ze/ze_mechanic.h"
#include "journal/journey_funnel.h"
#include "progress/fail_adapt.h"
#include "progress/jump_ahead.h"
#include "social/share_cards.h"

namespace QV {

std::unique_ptr<Mechanic> Make_Mechanic(Policy::JJ2Ladder::Mechanic kind, DotGameManager& game) {
  using Kind = Policy::JJ2Ladder::Mechanic;
  switch (kind) {
    case Kind::JJ:
      return std::make_unique<ClassicRing>(game);
    case Kind::PP:
      return std::make_unique<PPMechanic>(game);
    case Kind::KK:
      return std::make_unique<KKMechanic>(game);
    case Kind::WW:
      return std::make_unique<WWMechanic>(game);
    case Kind::YV:
      return std::make_unique<YVMechanic>(game);
    case Kind::VV:
      return std::make_unique<GearMechanic>(game);
    case Kind::T77:
      return std::make_unique<ThreadMechanic>(game);
    case Kind::GV:
      return std::make_unique<GVMechanic>(game);
    case Kind::EK:
      return std::make_unique<EKMechanic>(game);
    case Kind::ZE:
      return std::make_unique<ZEMechanic>(game);
    case Kind::HowMany:
      break;
  }
  return nullptr;
}

std::unique_ptr<Mechanic> Make_Classic_Mechanic(DotGameManager& game) {
  if (game.outMode) return std::make_unique<OutMechanic>(game);
  if (game.ppMode) return std::make_unique<PPMechanic>(game);
  return std::make_unique<ClassicRing>(game);
}

Press Mechanic::Touched(const Tap&) { return game.dot_queue.empty() ? Press::Ignored : Press::Shot; }

int Mechanic::shots_left() const { return static_cast<int>(game.dot_queue.size()); }

void Mechanic::Restart() {
  game.Start_Rings();
  game.Start_Ring_Timers();
  game.Start_Pulses(true);
  QVJourneyFunnel::Level_Attempt_Started(game.qvP);
  QVJourneyFunnel::Active_Attempt_Started(game.qvP);
  QVFailAdapt::Attempt_Started(game.qvP);
}

void Mechanic::Capture_Start() {
  QVShareCards::Capture_Start(game, game.Share_Board_Ladder(), game.qvP->current_level);
  if (game.qvP->Whose_Attempt() == Whose::JumpAhead) QVJumpAhead::Attempt_Started(game.qvP);
}

}  // namespace QV
