#include "game/outcome/board_exit.h"

#include <algorithm>

#include "core/preferences.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/outcome/game_hud.h"

namespace QV {
namespace {

using engine::Renderer;

bool Is_Ball(const Renderer& one) {
  if (one.kind() == Renderer::Kind::Ball) return true;
  if (one.kind() != Renderer::Kind::Sprite) return false;
  const auto& picture = static_cast<const engine::Sprite&>(one).picture;
  return (picture && picture->kind() == engine::Picture::Kind::Disc) || one.object().name().starts_with("Dot");
}

}  // namespace

float BoardExit::Leave(std::string_view next) {
  const bool same_level = next == "Game" && !qvP->jj_plus_mode && !qvP->level_passed;  // its board is there already
  if (same_level) return 0;
  game->game_over = true;
  for (engine::Object* root : engine::RootObjects())
    if (!root->kept() && root->active()) Take_Down(*root, root->find<engine::Canvas>() != nullptr);
  return kSeconds;
}

void BoardExit::Shrink(engine::Object& piece) {
  pieces.emplace_back([piece = Ref<engine::Object>(piece), size = piece.scale()](float left) {
    if (piece) piece->set_scale(size * left);
  });
}

void BoardExit::Take_Down(engine::Object& piece, bool on_interface) {
  if (!piece.active() || &piece == game->centre_dot.get()) return;
  for (const auto& one : piece.all_in_children<Renderer>()) {
    if (&one->object() != &piece) continue;
    if (on_interface || Is_Ball(*one)) return Shrink(piece);
    if (one->kind() == Renderer::Kind::Line) {
      const Ref<engine::Line> line(static_cast<engine::Line&>(*one));
      pieces.emplace_back([line, width = line->width](float left) {
        if (line) line->width = width * left;
      });
    } else {
      pieces.emplace_back([one, alpha = one->tint.a](float left) {
        if (one) one->tint.a = alpha * left;
      });
    }
  }
  for (engine::Object* child : piece.children()) Take_Down(*child, on_interface);
}

void BoardExit::OnLateFrame() {
  if (pieces.empty()) return;
  elapsed += engine::Time::delta();
  const float left = 1 - engine::Eased(engine::Ease::InQuad, std::min(elapsed / kSeconds, 1.0f));
  for (const auto& piece : pieces) piece(left);
}

}  // namespace QV
