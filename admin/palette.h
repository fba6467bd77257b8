#pragma once
#include "engine/text.h"

namespace QV {

class QVTheming;

// The panel's colours, made from the game's ground, ink and accent.
struct PanelPalette {
  static PanelPalette Of(const QVTheming* theme, bool dark);

  engine::Colour C_Panel, C_Ink, C_Ink2, C_Ink3, C_CloseBlue;
  engine::Colour C_Card, C_TabOff, C_Section, C_TabOn, C_Btn;
  engine::Colour C_Accent, C_Warm, C_Cool, C_WarmFill, C_WarmInk;
  engine::Colour C_BtnDown, C_SectOpen, C_Live;  // pressed, pressed, and lit
};

// A kind of words in the panel, or of buttons with words. Lengths are points.
struct PanelStyle {
  using Colour = engine::Colour PanelPalette::*;
  float size;
  int weight = 500;
  Colour text = &PanelPalette::C_Ink;
  engine::Align align = engine::Align::Left;
  float margin = 0;                            // left and right of the words
  Colour ground = nullptr, pressed = nullptr;  // of a button
  float line_height = 1.3f;
};

namespace panel_styles {
using P = PanelPalette;
using enum engine::Align;
inline constexpr int kBold = 700;
inline constexpr PanelStyle st_title{23, kBold}, st_mode{13, kBold, &P::C_Cool}, st_status{13, 500, &P::C_Ink2},
    st_desc{13, 500, &P::C_Ink3, Left, 2}, st_key{13, 500, &P::C_Ink3, Left, 0, nullptr, nullptr, 1.4f},
    st_val{13, kBold, &P::C_Accent, Right, 0, nullptr, nullptr, 1.4f},
    st_close{20, 500, &P::C_Ink, Centre, 0, &P::C_Card, &P::C_BtnDown},
    st_tab{15, kBold, &P::C_Ink2, Centre, 0, &P::C_TabOff, &P::C_TabOn},
    st_section{16, kBold, &P::C_Ink, Left, 14, &P::C_Section, &P::C_SectOpen},
    st_item{15, 500, &P::C_Ink, Left, 12, &P::C_Btn, &P::C_BtnDown},
    st_toggle{14, kBold, &P::C_Ink, Left, 12, &P::C_Btn, &P::C_BtnDown, 1.36f},
    st_pill{15, kBold, &P::C_Ink, Centre, 0, &P::C_Btn, &P::C_BtnDown};
}  // namespace panel_styles

}  // namespace QV
