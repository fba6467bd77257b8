#include "core/theming.h"

#include <algorithm>
#include <cstdlib>

#include "core/main_thread_dispatcher.h"
#include "core/preferences.h"
#include "engine/camera.h"
#include "engine/deferred.h"

namespace QV {
namespace {

using engine::Colour, engine::Vec2;

constexpr Colour kClimbLight[] = {Colour::Hex(0xF03A1E), Colour::Hex(0x7A3CE8), Colour::Hex(0x00B48A),
                                  Colour::Hex(0xF2A900)};
constexpr Colour kClimbDark[] = {Colour::Hex(0xFF5C3A), Colour::Hex(0xB07CFF), Colour::Hex(0x2BE3B4),
                                 Colour::Hex(0xFFCB2E)};

template <class T>
void Paint(const std::vector<Ref<T>>& parts, const std::vector<Ref<T>>& exempt, Colour colour, bool opaque = false) {
  for (const auto& part : parts)
    if (part && std::find(exempt.begin(), exempt.end(), part) == exempt.end())
      part->colour = colour.WithAlpha(opaque ? 1 : part->colour.a);
}

}  // namespace

Colour Parse_Colour(std::string_view six_digits) {
  return Colour::Hex(static_cast<std::uint32_t>(std::strtoul(std::string(six_digits).c_str(), nullptr, 16)));
}

void QVTheming::OnEnable() { qvP->Debug("QVTheming - OnEnable()"); }

Colour QVTheming::Climb_Color(int mark, bool dark) {
  if (mark < 0 || mark >= 4) return {0.5f, 0.5f, 0.5f, 1};
  return (dark ? kClimbDark : kClimbLight)[mark];
}

void QVLightDarkModeController::Set_Mode() {
  Check_QVP();
  const auto& theme = *qvP->qv_theming;
  const Colour ground = qvP->dark_mode ? theme.dark_color_1 : theme.light_color_1;
  const Colour ink = qvP->dark_mode ? theme.dark_color_2 : theme.light_color_2;
  Paint(layer_1_trans, exempt_images, ground, true);
  Paint(layer_1, exempt_images, ground);
  Paint(layer_2, exempt_images, ink);
  Paint(scrims, exempt_images, Theme::Of(qvP->dark_mode).scrim);
  Paint(text_clock, exempt_texts, ink);
  Paint(text_1, exempt_texts, ink);
  Paint(text_2, exempt_texts, qvP->dark_mode ? Colour{0, 0, 0} : Colour{1, 1, 1});
  Paint(text_pro_1, exempt_texts, ink);
  Paint(text_ground, exempt_texts, ground);
  if (cameras.empty()) return;  // the board belongs to the scene, not to a card over it
  for (const auto& camera : cameras)
    if (camera) camera->background = ground;
  engine::board_light().ground = ground;
  engine::board_light().shadow = Theme::Of(qvP->dark_mode).shadow;
}

void QVLightDarkModeController::Change_Mode(const Ref<QVPreferences>& state, bool dark) {
  state->Keep(&QVPreferences::dark_mode, dark);
  for (const auto& look : engine::FindAll<QVLightDarkModeController>()) look->Set_Mode();
}

// --- plates and the text on them

void TextFitter::OnEnable() {
  Check_QVP();
  text_label->set_enabled(true);
  engine::Text::StopOnChanged(notice_);
  notice_ = engine::Text::OnChanged([this](engine::Text& changed) {
    if (text_label.ref() != &changed || changed.text() == text_ref) return;
    if (!QVMainThreadDispatcher::Exists()) return Adjust_Text();
    QVMainThreadDispatcher::Enqueue([self = Ref(this)] {
      if (self) self->Adjust_Text();
    });
  });
}

void TextFitter::Adjust_Text() {
  if (!text_label || !rectT) return;
  text_label->set_enabled(true);
  text_ref = text_label->text();
  rectT->set_size(Fitting(text_ref));
}

Vec2 SetPromoWidth::Fitting(const std::string& text) const {
  return {text_label->PreferredWidth(text) + pref_width, rectT->size().y};
}

void SetHUDHeight::OnEnable() {
  canvas_group->alpha = 0;
  TextFitter::OnEnable();
}

void SetHUDHeight::Adjust_Text() {
  TextFitter::Adjust_Text();
  if (canvas_group->alpha > 0) return;
  engine::Tween::Value(canvas_group->object(), 0, 1, 0.2f, [group = canvas_group.ref()](float alpha) {
    group->alpha = alpha;
  }).Ease(engine::Ease::InCubic);
}

Vec2 SetHUDHeight::Fitting(const std::string& text) const {
  constexpr float kMargins = 60;  // above and below, together
  const float width = text_label->object().find<engine::Rect>()->size().x;
  return {rectT->size().x, text_label->PreferredHeight(text, width) + kMargins};
}

}  // namespace QV
