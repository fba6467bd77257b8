// The snake: which dot, and when a gap comes to it.
#include "game/mechanics/gv/gv_mechanic.h"
#include "game/mechanics/gv/rules/gv_outlook.h"
#include "tests/player/look.h"
#include "tests/player/sight.h"

namespace player {

std::unique_ptr<Outlook> Look_At_Train(QV::DotGameManager& game, const Foresight& known) {
  const auto& gv = static_cast<QV::GVMechanic&>(*game.mechanic);
  std::vector<double> riding;
  // Dots that are not noticed are left out, so the outlook reckons without them.
  for (const auto& dot : gv.gv_dots)
    if (dot.go && Noticed(*dot.go)) riding.push_back(dot.s0);
  // With an empty queue there is no outlook, and the hand makes no move.
  if (game.dot_queue.empty()) return nullptr;
  auto outlook =
      std::make_unique<QV::Policy::GVOutlook>(*gv.gv_board, gv.gv_clock, std::move(riding), gv.gv_fired, known);
  // A choice is the shooter's index, so the order must be that of gv_fired.
  for (std::size_t j = 0; j < gv.gv_fired.size(); ++j)
    outlook->choices.push_back({gv.gv_origin.x + static_cast<float>(gv.gv_board->ShooterX[j]),
                                gv.gv_origin.y + static_cast<float>(gv.gv_board->ShooterY[j])});
  // No shot is ready while another still flies.
  outlook->ready = gv.gv_flying.empty();
  return outlook;
}

}  // namespace player
