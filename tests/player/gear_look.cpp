// A climb: what each tap would leave of the chance to reach the top.
#include <map>

#include "game/mechanics/gear/gear_mechanic.h"
#include "tests/player/gear_chances.h"
#include "tests/player/look.h"

namespace player {

// All that turns is foreseen, also what turns back or surges: it does so from the first second on.
std::unique_ptr<Outlook> Look_At_Gear(QV::DotGameManager& game, const Foresight&) {
  static std::map<int, GearChances> known;  // by level
  const auto& gear = dynamic_cast<const QV::GearMechanic&>(*game.mechanic);
  const auto& chances = known.try_emplace(gear.gear_level->Number, *gear.gear_level).first->second;
  return std::make_unique<GearOutlook>(chances, gear.gear_flight, gear.gear_clock);
}

}  // namespace player
