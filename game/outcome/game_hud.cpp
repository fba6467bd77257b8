#include "game/outcome/game_hud.h"

#include "game/dot_game_manager.h"

namespace QV {
namespace {

engine::Object& Box(engine::Object& parent, std::string_view name, engine::Vec2 at, engine::Vec2 size) {
  engine::Object& o = engine::Object::Make(name, parent);
  o.add<engine::Rect>(at, size);
  return o;
}

engine::Text& Words(engine::Object& parent, std::string_view name, engine::Vec2 size) {
  return Box(parent, name, {}, size).add<engine::Text>();
}

}  // namespace

GameHud& Build_Game_Hud(DotGameManager&) {
  engine::Object& canvas = engine::Object::Make("Game_UI");
  canvas.add<engine::Canvas>();
  auto& hud = canvas.add<GameHud>();

  engine::Object& logo = Box(canvas, "JJ_Logo", {-510, 1153}, {79.2f, 79.2f});
  hud.jj_object = logo;
  hud.jj_logo = logo.add<engine::Image>();
  hud.jj_logo_rect = *logo.find<engine::Rect>();
  engine::Object& plus = Box(canvas, "Plus_Logo", {-510, 1153}, {79.2f, 79.2f});
  hud.plus_object = plus;
  hud.plus_logo = plus.add<engine::Image>();
  hud.plus_logo_rect = *plus.find<engine::Rect>();
  hud.plus_text = Words(plus, "Plus_Text", {79.2f, 79.2f});
  engine::Object& header = Box(canvas, "Medal_Header", {0, 1153}, {300, 120});
  hud.d1_header = header;
  hud.medal_rect = *header.find<engine::Rect>();

  engine::Object& time = Box(canvas, "Time_Card", {0, 729}, {600, 132});
  hud.time_card = time;
  hud.time_card_text = Words(time, "Time_Text", {600, 132});
  engine::Object& card = Box(canvas, "Instruction_Card", {0, 729}, {900, 132});
  hud.instruction_card = card;
  hud.instruction_text = Words(card, "Instruction_Text", {900, 132});
  hud.first_try_instruct = Box(canvas, "First_Hint", {0, -900}, {900, 132});
  return hud;
}

}  // namespace QV
