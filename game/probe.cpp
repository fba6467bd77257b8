#include "game/probe.h"

#include "core/alert_view_manager.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "policy/rules/numbers.h"

namespace QV {

GameProbe Probe() {
  GameProbe probe;
  probe.scene = engine::Scenes::Current();
  const auto state = FindPreferences();
  if (!state) return probe;
  probe.level = state->current_level;
  probe.passed = state->level_passed;
  probe.failed = state->level_failed;
  if (state->qv_alert_view_manager) {
    probe.card = state->qv_alert_view_manager->Card_Name();
    probe.toast = state->qv_alert_view_manager->Toast_Text();
  }
  const auto game = engine::FindAny<DotGameManager>();
  if (!game) return probe;
  probe.level = game->jj2_row.Level;
  probe.mechanic = Policy::JJ2Ladder::NameOf(game->jj2_row.Mechanic);
  probe.left = game->totalDots;
  probe.over = game->game_over;
  if (const auto camera = game->View_Camera()) {
    const auto at = camera->object().world_position();
    probe.camera = Policy::AtMost(at.x, 2) + " " + Policy::AtMost(at.y, 2) + " " + Policy::AtMost(at.z, 2);
  }
  for (const auto& sprite : game->dots_view->all_in_children<engine::Sprite>())
    if (sprite->enabled() && sprite->object().name().find("Dot") != std::string::npos)
      probe.dots.push_back({sprite->object().name(), sprite->object().world_position(), sprite->world_radius(),
                            sprite->colour});
  return probe;
}

}  // namespace QV
