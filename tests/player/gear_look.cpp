// A climb: what each tap would leave of the chance to reach the top.
#include <algorithm>
#include <map>

#include "game/mechanics/gear/gear_mechanic.h"
#include "tests/player/gear_chances.h"
#include "tests/player/look.h"
#include "tests/player/sight.h"

namespace player {

// The flight search asks this with HitPart and HitItem. On a gear the item has its own drawn
// object; elsewhere several lines or spots may carry the item's mark, and noticing one of them is
// enough. The mechanic must be a GearMechanic, as the cast does not check it.
bool Knows_Piece(const QV::DotGameManager& game, int part, int item) {
  const auto& gear = static_cast<const QV::GearMechanic&>(*game.mechanic);
  const auto& view = gear.gear_parts[static_cast<std::size_t>(part)];
  if (gear.gear_board->IsGear(part)) return Noticed(*view.gear_items[static_cast<std::size_t>(item)]);
  const int mark = gear.gear_board->Parts()[part].Marks[static_cast<std::size_t>(item)];
  const auto known = [&](const auto& drawn, const std::vector<int>& marks) {
    for (std::size_t i = 0; i < drawn.size(); ++i)
      if (marks[i] == mark && Noticed(drawn[i]->object())) return true;
    return false;
  };
  return known(view.gear_lines, view.gear_line_marks) || known(view.gear_spots, view.gear_spot_marks);
}

namespace {

// Up to the next obstacle.
bool Knows_Way(const QV::DotGameManager& game, const QV::GearMechanic& gear) {
  const auto& parts = gear.gear_board->Parts();
  // Starts above the highest part reached and ends with the first one that scores, whose own items
  // must still be noticed. With no part left the way counts as known.
  for (int part = gear.gear_flight.Highest + 1; part < gear.gear_board->Count(); ++part) {
    const int items = gear.gear_board->IsGear(part) ? parts[part].Spokes : static_cast<int>(parts[part].Marks.size());
    for (int item = 0; item < items; ++item)
      if (!Knows_Piece(game, part, item)) return false;
    if (GearLadder::Scores(parts[part])) break;
  }
  return true;
}

}  // namespace

std::unique_ptr<Outlook> Look_At_Gear(QV::DotGameManager& game, const Foresight& known) {
  static std::map<std::vector<double>, GearExpectations> climbs;  // by level, which may be tried with other values
  const auto& gear = dynamic_cast<const QV::GearMechanic&>(*game.mechanic);
  if (!Knows_Way(game, gear)) return nullptr;
  const auto& level = *gear.gear_level;
  // Levels with equal values share one entry, so chances that were worked out once serve later
  // attempts as well. A level of three parts has a key of six numbers.
  std::vector<double> values{static_cast<double>(level.Number), level.Pace, level.Spin};
  for (const auto& part : level.Parts()) values.push_back(part.Speed);
  auto& expected = climbs.try_emplace(values, level).first->second;
  const double now = gear.gear_clock;
  auto outlook = std::make_unique<GearOutlook>(expected.At(now, known), gear.gear_flight, now);
  // Keeps the shortest positive interval, where 0 means none so far: Flip values of 4, 0 and 3
  // leave a beat of 3.
  const auto hear = [](double every, double& beat) {
    if (every > 0) beat = beat > 0 ? std::min(beat, every) : every;
  };
  for (const auto& part : gear.gear_level->Parts()) {
    hear(part.Flip, outlook->beat.direction);
    if (part.Wobble > 0) hear(part.Period / 2, outlook->beat.pace);  // quicker, then slower
  }
  return outlook;
}

}  // namespace player
