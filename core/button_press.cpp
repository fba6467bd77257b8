/*
 * Shrinks a button under the finger and lays a faint colour over it, then lets it spring back on
 * release or ease back when the finger slides off. The pointer handlers only choose a motion
 * through Begin; OnFrame carries it out, and both scale and layer start from wherever the last
 * motion had brought them. The layer is made at the first press that needs one and kept for later
 * presses. What the press decided, in fed_back and layer_this_press, holds until the next press.
 */
#include "core/button_press.h"

#include <algorithm>

#include "core/preferences.h"
#include "engine/engine.h"
#include "policy/rules/press_feel.h"

namespace QV {
namespace {

using Policy::PressFeel;

constexpr float kPressSeconds = 0.07f, kSpringSeconds = 0.4f, kLayerOutSeconds = 0.18f, kOffSeconds = 0.12f;
constexpr float kLayerAlpha = 0.12f, kVisible = 0.1f, kLabelVisible = 0.3f;
constexpr float kScaleWithoutRect = 0.95f;

Ref<engine::Text> Label_Of(const engine::Object& button) { return button.find_in_children<engine::Text>(); }

// Takes the label's own colour at 12 percent if the label is visible enough and the fill is either
// nearly clear or goes with it. Otherwise the layer is white or black, depending on the fill.
engine::Colour Layer_Colour(const engine::Image& fill, const engine::Object& button) {
  const auto& c = fill.colour;
  if (const auto label = Label_Of(button); label && label->colour.a > kLabelVisible) {
    const auto& l = label->colour;
    if (c.a < kVisible || PressFeel::LabelCanBeLayer(c.r, c.g, c.b, l.r, l.g, l.b)) return l.WithAlpha(kLayerAlpha);
  }
  return PressFeel::LayerIsWhiteFor(c.r, c.g, c.b) ? engine::Colour{1, 1, 1, kLayerAlpha}
                                                   : engine::Colour{0, 0, 0, kLayerAlpha};
}

}  // namespace

void AnimateButtonPressStates::OnEnable() {
  // Read only while the stored scale is practically zero. A button disabled in mid-press is still
  // shrunk, and reading it again on enable would make that its resting size.
  if (engine::Dot(resting_scale, resting_scale) < 1e-10f) resting_scale = object().scale();
  Rest();
}

void AnimateButtonPressStates::Rest() {
  motion = Motion::None;
  pressed = false;
  scale = 1;
  object().set_scale(resting_scale);
  Show_Layer(0);
}

void AnimateButtonPressStates::OnPointerDown(const engine::PointerEvent& press) {
  const auto button = object().find<engine::Button>();
  // A refused touch leaves pressed as it was, so without an earlier press the up or exit that
  // follows does nothing.
  if (button && !button->ready(press.position)) return;
  pressed = true;
  fed_back = false;
  // Inside a scroll view fed_back stays false, so neither release nor cancel is reported later. It
  // is set only after the feedback call has returned, which keeps the calls in pairs.
  if (!object().find_in_parents<engine::ScrollView>())
    engine::Guard("AnimateButtonPressStates.Press_Feedback", [this] {
      const auto state = FindPreferences();
      if (!state) return;
      state->Press_Down_Feedback();
      fed_back = true;
    });
  layer_this_press = engine::Guard("AnimateButtonPressStates.Prepare_Layer", false, [this] { return Prepare_Layer(); });
  const auto rect = object().find<engine::Rect>();
  const auto size = rect ? rect->size() : engine::Vec2{};
  Begin(Motion::Ease, rect ? PressFeel::PressedScaleFor(size.x, size.y) : kScaleWithoutRect, 1, kPressSeconds);
}

void AnimateButtonPressStates::OnPointerUp(const engine::PointerEvent&) {
  // Whichever of up and exit comes first ends the press. After sliding off, the later up finds
  // pressed false and does not count as a release.
  if (!std::exchange(pressed, false)) return;
  if (fed_back) FindPreferences()->Press_Released();
  Begin(Motion::Spring, 1, 0, kSpringSeconds);
}

void AnimateButtonPressStates::OnPointerExit(const engine::PointerEvent&) {
  if (!std::exchange(pressed, false)) return;
  if (fed_back) FindPreferences()->Press_Cancelled();
  Begin(Motion::Ease, 1, 0, kOffSeconds);
}

void AnimateButtonPressStates::Begin(Motion next, float scale_to, float level_to, float seconds) {
  if (!running()) return;
  motion = next;
  since = 0;
  lasts = seconds;
  // Starting from the present values avoids a jump: a finger lifted when the scale is at 0.97
  // springs back from 0.97, not from the full press.
  from_scale = scale;
  to_scale = scale_to;
  from_level = level;
  to_level = level_to;
}

void AnimateButtonPressStates::OnFrame() {
  if (motion == Motion::None) return;
  since += engine::Time::unscaled_delta();
  // The end values are set exactly, so no rest of the curve stays in the scale or the layer.
  if (since >= lasts) {
    motion = Motion::None;
    scale = to_scale;
    Show_Layer(to_level);
  } else if (motion == Motion::Spring) {
    scale = PressFeel::ReleaseAt(from_scale, since);
    // The layer fades over 0.18 seconds while the spring takes 0.4. After that the quotient is
    // above 1, and Show_Layer clamps the alpha it sets.
    Show_Layer(from_level * (1 - PressFeel::EaseOut(since / kLayerOutSeconds)));
  } else {
    const float eased = PressFeel::EaseOut(since / lasts);
    scale = engine::Mix(from_scale, to_scale, eased);
    Show_Layer(engine::Mix(from_level, to_level, eased));
  }
  // The motion is a factor on the button's own size: resting at 0.8 and pressed to 0.95, it stands
  // at 0.76.
  object().set_scale(resting_scale * scale);
}

void AnimateButtonPressStates::Show_Layer(float to) {
  // The level is kept even without a layer, since Begin takes it as the start of the next motion.
  level = to;
  if (!layer) return;
  layer->tint.a = layer_this_press ? std::clamp(to, 0.0f, 1.0f) : 0;
}

bool AnimateButtonPressStates::Prepare_Layer() {
  const auto shape = object().find<engine::Image>();
  if (!shape) return false;
  const bool fill_visible = shape->enabled() && shape->colour.a >= kVisible;
  const auto images = object().all_in_children<engine::Image>();
  const bool art_visible = std::any_of(images.begin(), images.end(), [&](const auto& image) {
    // The layer has to be left out: its colour has alpha 0.12, above the 0.1 that counts as
    // visible, so from the second press on it would pass for art.
    return image != shape && image != layer && image->enabled() && image->colour.a >= kVisible;
  });
  if (PressFeel::LookFor(fill_visible, art_visible) != PressFeel::StateLayer) return false;
  if (!layer) {
    auto& made = engine::Object::Make("Press_Layer", shape->object());
    auto& rect = made.add<engine::Rect>();
    rect.Fill();
    // Keeps a layout on the button from giving the layer a place among its contents.
    rect.ignores_layout = true;
    auto& image = made.add<engine::Image>();
    image.picture = shape->picture;
    image.corner = shape->corner;
    image.outline = shape->outline;
    image.catches_touches = false;
    layer = image;
  }
  layer->object().ToFront();
  // The colour is chosen anew at each press and follows changes of fill or label. Picture, corner
  // and outline are copied only when the layer is made.
  layer->colour = Layer_Colour(*shape, object());
  return true;
}

}  // namespace QV
