#include "admin/palette.h"

#include "core/theming.h"

namespace QV {

using engine::Colour, engine::kWhite, engine::Mix;

PanelPalette PanelPalette::Of(const QVTheming* theme, bool dark) {
  const auto& shipped = Theme::Of(dark);
  const Colour ground = !theme ? shipped.ground : dark ? theme->dark_color_1 : theme->light_color_1;
  const Colour ink = !theme ? shipped.ink : dark ? theme->dark_color_2 : theme->light_color_2;
  const Colour accent = theme ? theme->activated_color.WithAlpha(1) : Theme::kActivated;
  const auto inked = [&](float in_dark, float in_light) { return Mix(ground, ink, dark ? in_dark : in_light); };

  PanelPalette p;
  p.C_Panel = ground;
  p.C_Ink = ink;
  p.C_Ink2 = Mix(ink, ground, 0.3f);
  p.C_Ink3 = Mix(ink, ground, 0.45f);
  p.C_CloseBlue = accent;
  p.C_Card = dark ? inked(0.06f, 0) : Mix(ground, kWhite, 0.65f);
  p.C_TabOff = inked(0.035f, 0.04f);
  p.C_Section = inked(0.1f, 0.06f);
  p.C_TabOn = dark ? inked(0.16f, 0) : Mix(ground, kWhite, 0.85f);
  p.C_Btn = inked(0.13f, 0.09f);
  p.C_Accent = dark ? Mix(accent, kWhite, 0.45f) : accent;
  p.C_Warm = dark ? Colour{1, 0.6f, 0.25f} : Colour{0.78f, 0.36f, 0};
  p.C_Cool = dark ? Colour{0.42f, 0.85f, 0.55f} : Colour{0.06f, 0.5f, 0.22f};
  p.C_WarmFill = {1, 0.6f, 0.25f};
  p.C_WarmInk = {0.11f, 0.075f, 0.04f};
  p.C_BtnDown = Mix(p.C_Btn, accent, dark ? 0.45f : 0.3f);
  p.C_SectOpen = Mix(p.C_Section, accent, dark ? 0.3f : 0.18f);
  p.C_Live = Mix(p.C_Card, p.C_Warm, dark ? 0.28f : 0.16f);
  return p;
}

}  // namespace QV
