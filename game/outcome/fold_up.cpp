#include "game/outcome/fold_up.h"

#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/outcome/game_hud.h"

namespace QV {
namespace {

using engine::Ease, engine::Tween;

void Shrink(engine::Object& part) {
  engine::Cancel(part);
  Tween::Scale(part, 0, kFoldSeconds).Ease(Ease::InQuad);
}

}  // namespace

void Fold_Up_Board(DotGameManager& game) {
  std::vector<engine::Sprite*> dots;
  std::vector<engine::Line*> sticks;
  for (engine::Renderer* one : engine::Renderer::All()) {
    if (one->gone() || !one->object().active()) continue;
    if (one->kind() == engine::Renderer::Kind::Line) sticks.push_back(static_cast<engine::Line*>(one));
    if (one->kind() == engine::Renderer::Kind::Sprite && one->object().name().starts_with("Dot"))
      dots.push_back(static_cast<engine::Sprite*>(one));
  }
  for (engine::Sprite* dot : dots) Shrink(dot->object());
  for (engine::Line* stick : sticks)
    Tween::Value(stick->object(), stick->width, 0, kFoldSeconds, [line = Ref<engine::Line>(*stick)](float width) {
      line->width = width;
    }).Ease(Ease::InQuad);
  Shrink(game.hud->jj_logo_rect->object());
}

}  // namespace QV
