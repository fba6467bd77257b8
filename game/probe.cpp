/*
 * Takes a snapshot of the running game as plain values. Probe fills in the scene, then the
 * player's state and open views, then the board if a game exists, so a snapshot may be only partly
 * filled. Dots are listed first and sorted afterwards by the ring or queue that holds them.
 */
#include "game/probe.h"

#include <algorithm>

#include "base/numbers.h"
#include "core/alert_view_manager.h"
#include "core/preferences.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/mechanics/pp/rules/pp_aim.h"

namespace QV {
namespace {

using Where = GameProbe::Where;

void Look_At_Dots(const DotGameManager& game, GameProbe& probe) {
  for (const engine::Object* dot : game.dot_parent->children()) {
    // A dot skipped here is also ignored by the marking below, which only finds listed ones.
    if (!dot->active_self() || dot->gone()) continue;
    auto& seen = probe.dots.emplace_back();
    seen.id = dot->id();
    seen.name = dot->name();
    seen.at = dot->world_position();
    seen.radius = DotGameManager::kDotRadius * dot->world_scale().x;
    // A first assumption: dots found in no ring and no queue keep it.
    seen.where = Where::Flying;
    for (const engine::Component* part : dot->components())
      if (part->is<engine::Sprite>()) seen.colour = static_cast<const engine::Sprite*>(part)->colour;
  }
  // Matches by id and returns null for an empty Ref or an unlisted dot. The pointer leads into
  // probe.dots, so the list must not grow while it is in use.
  const auto mark = [&](const Ref<engine::Object>& dot, Where where) -> GameProbe::Dot* {
    const auto seen = dot ? std::ranges::find(probe.dots, dot->id(), &GameProbe::Dot::id) : probe.dots.end();
    if (seen == probe.dots.end()) return nullptr;
    seen->where = where;
    return &*seen;
  };
  for (const auto& ring : game.rings)
    for (const auto& info : ring->dots_circulating)
      if (auto* dot = mark(info->sprite, Where::Turning)) dot->stick = Policy::PPAim::SpokeWidthScale(info->precision);
  // Queues are marked after rings, so a dot held by both ends up as Waiting.
  for (const auto& dot : game.dot_queue) mark(dot, Where::Waiting);
  for (const auto& dot : game.blank_top_dot_queue) mark(dot, Where::Waiting);
}

void Look_At_Game(DotGameManager& game, GameProbe& probe) {
  probe.attempt = game.id();
  // Replaces the level that Probe took from the preferences.
  probe.level = game.jj2_row.Level;
  probe.mechanic = Policy::JJ2Ladder::NameOf(game.jj2_row.Mechanic);
  probe.left = game.totalDots;
  probe.over = game.game_over;
  if (game.timeLimit) probe.clock = game.countdown;
  if (const auto camera = game.View_Camera()) {
    const auto at = camera->object().world_position();
    probe.camera = Policy::AtMost(at.x, 2) + " " + Policy::AtMost(at.y, 2) + " " + Policy::AtMost(at.z, 2);
  }
  probe.hub = game.centre_dot->world_position();
  probe.ring = game.dot_rotation_manager->radius;
  probe.choose = game.kk_choose_symbol && game.kk_choose_symbol->object().active();
  Look_At_Dots(game, probe);
}

// Looked for once in each scene.
const Ref<DotGameManager>& The_Game() {
  static Ref<DotGameManager> game;
  // Runs again on every call until a game is found, and again once the kept Ref has become empty.
  if (!game) game = engine::FindAny<DotGameManager>();
  return game;
}

}  // namespace

// Needs a game with a view camera in the current scene; call it only while one is up.
engine::Vec2 Pixel_Of(engine::Vec2 on_board) { return The_Game()->View_Camera()->WorldToScreen(on_board); }

GameProbe Probe() {
  GameProbe probe;
  probe.scene = engine::Scenes::Current();
  const auto state = FindPreferences();
  // Without preferences the snapshot holds the scene and defaults, and the game isn't looked at.
  if (!state) return probe;
  probe.level = state->current_level;
  probe.passed = state->level_passed;
  probe.failed = state->level_failed;
  if (state->qv_alert_view_manager) {
    probe.card = state->qv_alert_view_manager->Card_Name();
    probe.toast = state->qv_alert_view_manager->Toast_Text();
  }
  if (const auto& game = The_Game()) Look_At_Game(*game, probe);
  return probe;
}

}  // namespace QV
