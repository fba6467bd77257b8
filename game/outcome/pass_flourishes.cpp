// What marks the moments of a sorted pass: a dot that locks into its place, and the climax.
#include <algorithm>

#include "core/preferences.h"
#include "core/theme.h"
#include "core/vibration_manager.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/outcome/dot_passed_movement.h"
#include "game/sticks.h"

namespace QV {
namespace {

constexpr float kBeatSeconds = 0.09f;  // there, and as long back
constexpr float kWideStick = 1.8f, kSwollenHub = 1.15f;
constexpr float kHeavy = 0.5f, kFlash = 0.25f;

void Beat(const Ref<engine::Object>& object, engine::Vec3 from, float to) {
  engine::Tween::Scale(object, from * to, kBeatSeconds).Ease(engine::Ease::OutQuad).PingPong(1);
}

// Dark balls blink in the other ink, pale ones darken a little.
engine::Colour Flashed(engine::Colour colour) {
  if (0.299f * colour.r + 0.587f * colour.g + 0.114f * colour.b <= 0.5f) return Theme::kPaper.WithAlpha(colour.a);
  return {0.55f * colour.r, 0.55f * colour.g, 0.55f * colour.b, colour.a};
}

}  // namespace

Ref<engine::Object> DotPassedMovement::Visible_Dot(const DotInfo& info) {
  return info.entangled_obj ? info.entangled_obj : info.sprite;
}

Ref<engine::Line> DotPassedMovement::Stick_For(const Ref<engine::Object>& dot) const {
  const auto& dots = dot_line_manager->dots;
  const auto found = std::find(dots.begin(), dots.end(), dot);
  const auto index = static_cast<std::size_t>(found - dots.begin());
  return found == dots.end() || index >= dot_line_manager->lineRenderers.size()
             ? Ref<engine::Line>()
             : dot_line_manager->lineRenderers[index];
}

void DotPassedMovement::Note_Rest(Dancer& dancer) {
  const auto seen = Visible_Dot(*dancer.info);
  if (seen) dancer.base_scale = seen->scale();
  if (const auto sprite = seen ? seen->find<engine::Sprite>() : Ref<engine::Sprite>())
    dancer.base_colour = sprite->colour;
  if (const auto stick = Stick_For(dancer.info->sprite)) dancer.stick_width = stick->start_width;
}

void DotPassedMovement::Lock_Flourish(const Dancer& dancer) {
  engine::Guard("DotPassedMovement.Lock_Flourish", [&] {
    const auto seen = Visible_Dot(*dancer.info);
    engine::Cancel(seen);
    seen->set_scale(dancer.base_scale);
    Beat(seen, dancer.base_scale, shape.PulseScale);
    if (const auto sprite = seen->find<engine::Sprite>()) {
      const engine::Colour from = dancer.base_colour, to = Flashed(from);
      engine::Tween::Value(seen, 0, 1, kBeatSeconds, [=](float v) {
        sprite->colour = engine::Mix(from, to, std::clamp(v, 0.0f, 1.0f));
      }).PingPong(1);
    }
    Stick_Pulse(Stick_For(dancer.info->sprite), dancer.stick_width);
  });
}

void DotPassedMovement::Stick_Pulse(const Ref<engine::Line>& stick, float base_width) {
  if (!stick || base_width <= 0) return;
  engine::Cancel(stick->object());
  engine::Tween::Value(stick->object(), base_width, kWideStick * base_width, kBeatSeconds, [stick](float width) {
    stick->start_width = stick->end_width = width;
  }).PingPong(1);
}

void DotPassedMovement::Lock_Touch() {
  engine::Guard("DotPassedMovement.Lock_Sound_And_Touch",
                [this] { dot_rotation_manager->dot_game_manager->qvP->qv_vibration_manager->Light_Vibrate(); });
}

void DotPassedMovement::Climax_Flourish() {
  engine::Guard("DotPassedMovement.Climax_Flourish", [this] {
    for (const Dancer& dancer : dancers) Stick_Pulse(Stick_For(dancer.info->sprite), dancer.stick_width);
    if (!Leads()) return;
    DotGameManager& game = *dot_rotation_manager->dot_game_manager;
    auto& touch = *game.qvP->qv_vibration_manager;
    shape.ClimaxWeight >= kHeavy ? touch.Heavy_Vibrate() : touch.Light_Vibrate();
    for (const Ref<engine::Object>& one : {game.centre_dot.ref(), Ref<engine::Object>(game.centre_label_2->object())}) {
      engine::Cancel(one);
      Beat(one, one->scale(), kSwollenHub);
    }
    if (const auto camera = zoom_camera) {
      const engine::Colour from = camera->background;
      const engine::Colour to = engine::Mix(from, {1, 1, 1, 1}, std::clamp(shape.ClimaxWeight * kFlash, 0.0f, 1.0f));
      engine::Tween::Value(camera->object(), 0, 1, kBeatSeconds, [=](float v) {
        camera->background = engine::Mix(from, to, std::clamp(v, 0.0f, 1.0f));
      }).PingPong(1);
    }
  });
}

}  // namespace QV
