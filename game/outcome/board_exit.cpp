#include "game/outcome/board_exit.h"

#include "core/preferences.h"
#include "core/theme.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/outcome/game_hud.h"
#include "game/outcome/iso_view.h"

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
  const bool same_level =
      next == "Game" && qvP->Whose_Attempt() != Whose::Round && !qvP->level_passed;  // its board is there already
  if (same_level) return 0;
  game->game_over = true;
  for (engine::Object* root : engine::RootObjects()) {
    if (root->kept()) continue;
    root->find<engine::Canvas>() ? Take_Down_Interface(*root) : Take_Down(*root);
  }
  const bool other_ground = game->camera_obj->background != Theme::Ground(qvP->dark_mode);
  if (next == "Menu" && other_ground) Fade_Shadows();  // the hub's falls on the menu's ground once that has come
  return kSeconds;
}

void BoardExit::Fade_Shadows() {
  pieces.emplace_back([](float left) {
    if (const auto& view = QVIsoView::Active) view->shadows = left;
  });
}

void BoardExit::Thin(engine::Line& line) {
  pieces.emplace_back([line = Ref<engine::Line>(line), width = line.width](float left) {
    if (line) line->width = width * left;
  });
}

void BoardExit::Take_Down(engine::Object& piece) {
  if (!piece.active() || &piece == game->centre_dot.get()) return;
  if (const auto one = piece.find<Renderer>()) {
    if (Is_Ball(*one)) return Shrink(piece);
    one->kind() == Renderer::Kind::Line ? Thin(static_cast<engine::Line&>(*one)) : Fade(*one);
  }
  for (engine::Object* child : piece.children()) Take_Down(*child);
}

}  // namespace QV
