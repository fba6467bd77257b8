#include "game/outcome/dot_light_dark_manager.h"

#include <string>

#include "core/preferences.h"
#include "core/theming.h"
#include "engine/guard.h"
#include "game/dot_game_manager.h"

namespace QV {

BoardColours BoardColours::Of(const QVPreferences& state) {
  const engine::Colour ground = Theme::Ground(state.dark_mode), ink = Theme::Ink(state.dark_mode);
  BoardColours colours{ground, ink, ground, ink};
  const auto contrast = [](const std::string& six_digits) {
    return DotGameManager::GetContrastingColor("#" + six_digits) ? engine::Colour{0, 0, 0} : engine::Colour{1, 1, 1};
  };
  if (const auto& own = state.custom_dot_color; !own.empty())
    colours.ink = Parse_Colour(own), colours.print = contrast(own);
  if (const auto& own = state.custom_background_color; !own.empty())
    colours.ground = Parse_Colour(own), colours.words = contrast(own);
  return colours;
}

void QVDotLightDarkManager::Set_Mode() {
  engine::Guard("QVDotLightDarkManager.Set_Mode", [this] {
    Check_QVP();
    const BoardColours colours = BoardColours::Of(*qvP);
    camera_obj->background = colours.ground;
    for (const auto& sprite : layer_1)
      if (sprite) sprite->colour = colours.ink.WithAlpha(sprite->colour.a);
    for (const auto& text : text_1)
      if (text) text->colour = colours.print;
  });
}

}  // namespace QV
