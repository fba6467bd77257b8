#pragma once
#include <string_view>

#include "core/component.h"
#include "core/launch.h"
#include "engine/draw.h"
#include "progress/rules/share_cards.h"

namespace QV {

// Draws a moment as a picture of 1080 × 1350, in one of two designs; each install keeps to one. Null when it cannot.
struct QVShareCardRenderer {
  using State = const Ref<QVPreferences>&;
  using Moment = Policy::ShareCards::Moment;

  static engine::PicturePtr Render(State state, const Moment& moment, bool dark, std::string_view phrase);
  static engine::PicturePtr Render_V1(State state, const Moment& moment, bool dark, std::string_view phrase);
  static inline PerLaunch<bool> Last_Was_V2;  // of the latest card: the preview tilts only the first design
};

struct QVShareCardRendererV2 {
  using State = QVShareCardRenderer::State;
  using Moment = QVShareCardRenderer::Moment;

  struct Palette {
    engine::Colour bg, ink, disc_text, hit;
    bool operator==(const Palette&) const = default;
  };
  static engine::PicturePtr Render(State state, const Moment& moment, bool dark, std::string_view phrase);
  static Palette Palette_For(State state, const Moment& moment, bool dark);
};

}  // namespace QV
