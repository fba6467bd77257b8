// Every board that fires dots from queues onto rings.
#include <algorithm>
#include <cmath>

#include "engine/engine.h"
#include "game/mechanics/volley.h"
#include "game/probe.h"
#include "game/rules/ring_outlook.h"
#include "tests/player/look.h"
#include "tests/player/sight.h"

namespace player {
namespace {

using QV::DotRotationManager, QV::Policy::RingBoard, QV::VolleyMechanic;

// Lists the dots a player can make out on one ring, as angles in degrees from its start of turning
// and radii. With swollen set, blanks are taken at the peak of their pulse.
RingBoard::Ring Ring_Of(DotRotationManager& turning, bool swollen) {
  RingBoard::Ring ring{Course_Of(turning), turning.radius, {}};
  for (const auto& info : turning.dots_circulating) {
    if (!info->sprite || !Noticed(*info->sprite)) continue;
    double radius = RadiusOf(*info->sprite);
    // A sprite that is not a blank gets the index one past the end, which the size check below
    // rules out before kk_blank_base is read.
    const auto own = std::ranges::find(turning.kk_blanks, info->sprite) - turning.kk_blanks.begin();
    if (swollen && own < std::ssize(turning.kk_blanks))
      radius = std::max<double>(radius,
                                QV::Policy::kPulseSwell * turning.kk_blank_base[own] * QV::DotGameManager::kDotRadius);
    ring.bodies.push_back({info->angle / engine::kDegrees, radius});
  }
  return ring;
}

// Measures the queue's front dot from the centre of the ring it will land on, so the queue must
// not be empty.
RingBoard::Shot Shot_From(const QV::DotGameManager& game, const VolleyMechanic& board, int queue) {
  const auto& dot = *board.queues[queue].front();
  const auto ring = game.Ring_Of(dot);
  const auto hub = ring->object().world_position(), entry = board.Entry(queue) - hub, at = board.Place(queue, 0) - hub;
  const double radius = RadiusOf(dot);
  return {.ring = static_cast<int>(std::ranges::find(game.rings, ring) - game.rings.begin()),
          .entry = std::atan2(entry.y, entry.x) / engine::kDegrees,
          .start = std::hypot(at.x, at.y),
          .radius = radius,
          .landed = radius};
}

}  // namespace

std::unique_ptr<Outlook> Look_At_Volleys(QV::DotGameManager& game, const Foresight& known) {
  const auto& queues = static_cast<const VolleyMechanic&>(*game.mechanic);
  RingBoard board;
  for (const auto& ring : game.rings) board.rings.push_back(Ring_Of(*ring, known.sizes));
  std::vector<Outlook::Choice> choices;
  // Adds a volley to board.next only when the tap fires something, so a true result means exactly
  // one new entry.
  const auto fires = [&](const QV::Tap& tap) {
    const auto firing = queues.Volley_For(tap);
    if (firing.empty()) return false;
    auto& volley = board.next.emplace_back();
    for (const int queue : firing) volley.push_back(Shot_From(game, queues, queue));
    return true;
  };
  const bool flying = std::ranges::any_of(queues.in_flight, [](const auto& dot) { return static_cast<bool>(dot); });
  if (!queues.level_queues.choose) {
    fires({true, {}});
  } else {
    for (const auto& queue : queues.queues) {
      if (queue.empty()) continue;
      const auto at = Touch_For(game, *queue.front());
      // A choice is stored only along with its volley, which keeps choices and board.next in step
      // by index.
      if (fires({false, game.Logic_Screen(QV::Pixel_Of({at.x, at.y}))})) choices.push_back({at.x, at.y});
    }
  }
  board.flight = queues.flight_alt > 0 && queues.pace_alt ? queues.flight_alt : game.moveInTime;
  // Must be worked out before board is moved into the outlook below.
  const bool ready = !board.next.empty() && !flying;
  auto outlook = std::make_unique<QV::Policy::RingOutlook>(std::move(board), known);
  outlook->choices = std::move(choices);
  outlook->ready = ready;
  // Rounds up: 7 dots over 3 rings is (7 + 3 - 1) / 3 = 3 rounds.
  outlook->left = static_cast<int>((game.dot_queue.size() + game.rings.size() - 1) / game.rings.size());
  outlook->beat.sizes = queues.pulse_every;
  Hear_Beat(game, *outlook);
  return outlook;
}

}  // namespace player
