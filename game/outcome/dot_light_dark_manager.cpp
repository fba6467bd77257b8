#include "game/outcome/dot_light_dark_manager.h"

#include <string>

#include "core/preferences.h"
#include "core/theme.h"
#include "core/theming.h"
#include "engine/guard.h"
#include "game/dot_game_manager.h"
#include "game/outcome/game_hud.h"
#include "game/outcome/iso_view.h"
#include "policy/rules/game_look.h"

namespace QV {

namespace {

using engine::Colour, engine::kBlack, engine::kWhite;

constexpr double kStandsOut = 3;
constexpr double kToldStandsOut = 2.2;                         // with more, the ground would no longer be red or green
constexpr double kLost = 2.1;                                  // paper on green, which every pass shows, still reads
constexpr float kAlike = 0.45f, kTold = 0.25f, kShade = 0.4f;  // distances between colours; how much black is shade

double Ratio(Colour a, Colour b) {
  using Policy::Contrast;
  return Contrast::Ratio(Contrast::Luminance(a.r, a.g, a.b), Contrast::Luminance(b.r, b.g, b.b));
}

Colour Readable(Colour ground, Colour one, Colour other) {
  return Ratio(ground, one) >= Ratio(ground, other) ? one : other;
}

Colour Standing_Out(Colour own, Colour ground, double ratio) {
  const Colour end = Readable(ground, kBlack, kWhite);
  float share = 0;
  while (share < 1 && Ratio(engine::Mix(own, end, share), ground) < ratio) share += 0.02f;
  return engine::Mix(own, end, std::min(share, 1.0f));
}

float Distance(Colour a, Colour b) { return engine::Length(engine::Vec3{a.r - b.r, a.g - b.g, a.b - b.b}); }

}  // namespace

BoardColours BoardColours::Of(const QVPreferences& state) {
  const std::string &dots = state.custom_dot_color, &background = state.custom_background_color;
  BoardColours colours;
  colours.ground = background.empty() ? Theme::Ground(state.dark_mode) : Parse_Colour(background);
  const Colour ink = Readable(colours.ground, Theme::kNight, Theme::kPaper);
  colours.ink = dots.empty() ? ink : Standing_Out(Parse_Colour(dots), colours.ground, kStandsOut);
  colours.dark = ink == Theme::kPaper;
  const auto contrast = [&] { return GameHud::GetContrastingColor("#" + background) ? kBlack : kWhite; };
  colours.words = background.empty() ? ink : contrast();
  colours.print = dots.empty() ? Readable(ink, Theme::kNight, Theme::kPaper) : Readable(colours.ink, kBlack, kWhite);
  colours.pale_ink = colours.print.r < 0.5f;
  return colours;
}

Colour BoardColours::Told_By(Colour ground) const {
  return Distance(ground, ink) < kAlike ? Standing_Out(ground, ink, kToldStandsOut) : ground;
}

Colour Apart_From(Colour ground, Colour piece) {
  if (Distance(ground, piece) >= kAlike) return piece;
  const Colour shaded = engine::Mix(piece, kBlack.WithAlpha(piece.a), kShade);
  return Distance(ground, shaded) >= kTold ? shaded : engine::Mix(piece, kWhite.WithAlpha(piece.a), kShade);
}

// A failed ground pulses, what lies on it doesn't.
Colour QVDotLightDarkManager::Seen(Colour piece) const {
  if (QVIsoView::Active) return Apart_From(worn.ground, piece);  // on red and green, light and shadow do
  return Apart_From(qvP->level_failed ? worn.Told_By(Theme::kFailed) : camera_obj->background, piece);
}

void QVDotLightDarkManager::Print_On(Colour ball) {
  const bool lost = Ratio(ball, worn.print) < kLost;
  const Colour print = lost ? Readable(ball, Theme::kNight, Theme::kPaper) : worn.print;
  for (const auto& text : text_1)
    if (text) text->colour = print.WithAlpha(text->colour.a);
}

void QVDotLightDarkManager::Set_Mode() {
  engine::Guard("QVDotLightDarkManager.Set_Mode", [this] {
    Check_QVP();
    worn = BoardColours::Of(*qvP);
    camera_obj->background = worn.ground;
    for (const auto& sprite : layer_1)
      if (sprite) sprite->colour = worn.ink.WithAlpha(sprite->colour.a);
    for (const auto& text : text_1)
      if (text) text->colour = worn.print;
  });
}

}  // namespace QV
