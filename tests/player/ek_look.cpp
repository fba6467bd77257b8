// Orbits: whatever queue fires, its dots must never meet another on the way round.
#include "game/mechanics/ek/ek_mechanic.h"
#include "game/mechanics/ek/rules/ek_board.h"
#include "game/mechanics/ek/rules/ek_outlook.h"
#include "game/probe.h"
#include "tests/player/look.h"
#include "tests/player/sight.h"

namespace player {

// The game must be running the EK mechanic, as the cast to it is not checked.
std::unique_ptr<Outlook> Look_At_Orbits(QV::DotGameManager& game, const Foresight& known) {
  using QV::Policy::EKDifficulty, QV::Policy::EKOutlook;
  const auto& orbits = static_cast<const QV::EKMechanic&>(*game.mechanic);
  std::vector<EKOutlook::Body> riding;
  for (const auto& rider : orbits.ek_dots) {
    if (!rider.dot || !Noticed(*rider.dot)) continue;
    // Once the player knows of sizes, a rider that may pulse is taken at its largest, not as it
    // looks now.
    const bool swells = known.sizes && orbits.pulse_every > 0 && rider.feed < 0;
    riding.push_back({rider.orbit, rider.a, swells ? EKDifficulty::Largest(orbits.ek_level) : RadiusOf(*rider.dot)});
  }
  std::vector<std::vector<int>> next;
  std::vector<Outlook::Choice> choices;
  if (!orbits.ek_level.Choose) {
    next.push_back(orbits.Volley_For({}));
  } else {
    // Each queue that still has dots is one choice, and next and choices keep the same order: with
    // only queues 0 and 2 filled, next is {0}, {2}.
    for (int feed = 0; feed < static_cast<int>(orbits.queues.size()); ++feed) {
      if (orbits.queues[feed].empty()) continue;
      const auto at = orbits.queues[feed].front()->world_position();
      next.push_back({feed});
      choices.push_back({at.x, at.y});
    }
  }
  // Worked out before next is moved away below. A shot in flight or an empty first volley means
  // not ready.
  const bool ready = !next.empty() && !next.front().empty() && !orbits.Flying();
  auto outlook = std::make_unique<EKOutlook>(orbits.ek_level, orbits.ek_clock, orbits.ek_turn.At(orbits.ek_clock),
                                             std::move(riding), std::move(next), known);
  outlook->choices = std::move(choices);
  outlook->ready = ready;
  outlook->left = static_cast<int>(game.dot_queue.size());
  return outlook;
}

}  // namespace player
