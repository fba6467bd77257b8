#pragma once
#include "core/component.h"
#include "engine/draw.h"
#include "progress/rules/share_cards.h"

namespace QV {

// What both designs of the share cards draw with.
struct QVShareCardArt {
  using State = const Ref<QVPreferences>&;

  struct Colours {
    engine::Colour ground, ink, success, fail, accent;
    static Colours Of(State state, bool dark);
  };
  static engine::Colour Contrasting(engine::Colour ground);  // black or white

  struct Hero {
    engine::PicturePtr picture;  // null: the moment has none
    bool in_ink = false;         // else it brings its own colours
  };
  static Hero For(State state, const Policy::ShareCards::Moment& moment);
  static engine::PicturePtr Glow();  // white, fading from its middle
  static engine::PicturePtr Fade();  // white, fading upwards
};

}  // namespace QV
