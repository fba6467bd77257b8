#include "game/board_pieces.h"

#include "core/medal_pictures.h"
#include "game/dot_game_manager.h"
#include "game/sticks.h"

namespace QV {

engine::Object& Make_Untouchable_Dot(DotGameManager& game, std::string_view name, engine::Vec3 at, float scale) {
  engine::Object& dot = game.Make_Dot(name, at);
  dot.set_scale(scale);
  dot.find<engine::CircleCollider>()->trigger = true;
  const auto contact = dot.find<DotCollider>();
  contact->able_to_collide = false;
  contact->set_enabled(false);
  return dot;
}

void Paint_Player(engine::Object& dot, engine::Colour colour, const engine::PicturePtr& medal) {
  constexpr float kRim = 0.33f;  // of its radius
  engine::Sprite& ball = *dot.find<engine::Sprite>();
  if (!medal) {
    ball.colour = colour;
  } else if (const auto& parts = ball.picture->parts(); parts.empty() || parts.front().colour != colour) {
    ball.picture = Inlay_Medal(*medal, colour, kRim);
    ball.colour = engine::kWhite;
  }
}

engine::Line& Make_Board_Line(std::string_view name, engine::Object& parent, float width, int order) {
  auto& line = engine::Object::Make(name, parent).add<engine::Line>();
  line.sorting_order = order;
  QVLineLook::Apply(line, width);
  return line;
}

}  // namespace QV
