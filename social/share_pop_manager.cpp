/*
 * Shows the shared picture above the share sheet and takes it away again. Show makes an object and
 * Build gives it a dimmed background that closes it, and a panel with the rounded picture that
 * slides up from below the screen. A screenshot is shown at a fixed scale in the centre, while a
 * card is placed by the share of the screen the sheet is expected to cover. Back_Pressed first
 * tells the share manager that the preview is gone, then slides it out and destroys the object.
 * Destruction therefore comes a moment after the call.
 */
#include "social/share_pop_manager.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/alert_view_manager.h"
#include "core/preferences.h"
#include "core/theme.h"
#include "engine/engine.h"
#include "progress/rules/share_cards.h"
#include "social/share_manager.h"

namespace QV {
namespace {

using engine::Ease, engine::Tween, engine::Vec2;
using Policy::ShareCards;

constexpr float kScreenshot = 0.75f, kTilt = -3, kSlightly = 0.35f;
constexpr float kTiltedIn = 0.4f, kUprightIn = 0.34f, kOut = 0.28f;
// Scaled with the picture: one 540 wide gets corners of 22 pixels.
constexpr float kCorner = 44;  // of 1080
constexpr float kShadow = 90, kShadowDrop = 24;

// Its corners cut, and its edges soft, so that it may stand tilted.
engine::PicturePtr Rounded(const engine::Picture& picture) {
  const int width = picture.width(), height = picture.height();
  const float corner = kCorner * static_cast<float>(width) / 1080;
  // One pixel less than half on each side leaves a clear rim, so the edge can be smoothed inside
  // the picture.
  const float half_width = static_cast<float>(width) / 2 - 1, half_height = static_cast<float>(height) / 2 - 1;
  std::vector<std::uint32_t> pixels = picture.pixels();
  // Signed distance to a rounded rectangle: negative inside, positive outside. Only a quarter is
  // calculated, as the absolute values mirror it. In the corners the distance runs to the centre
  // of the arc, along the sides straight to the edge.
  const auto outside = [&](int x, int y) {  // pixels beyond the edge
    const float dx = std::fabs(static_cast<float>(x) + 0.5f - static_cast<float>(width) / 2) - half_width + corner;
    const float dy = std::fabs(static_cast<float>(y) + 0.5f - static_cast<float>(height) / 2) - half_height + corner;
    return std::hypot(std::max(dx, 0.0f), std::max(dy, 0.0f)) + std::min(std::max(dx, dy), 0.0f) - corner;
  };
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      // Alpha falls from 1 to 0 across one pixel around the edge. Halfway down a picture 1080
      // wide, column 0 lies 0.5 outside and becomes clear, while column 1 lies 0.5 inside and
      // stays as it was.
      const float alpha = std::clamp(0.5f - outside(x, y), 0.0f, 1.0f);
      auto& pixel = pixels[static_cast<std::size_t>(y) * static_cast<std::size_t>(width) + static_cast<std::size_t>(x)];
      // Alpha is the top byte, and the colour below it is kept. Pixels fully inside aren't
      // touched.
      if (alpha < 1) pixel = (pixel & 0xFFFFFF) | static_cast<std::uint32_t>(std::lround(alpha * 255)) << 24;
    }
  return engine::Picture::FromPixels(width, height, std::move(pixels));
}

}  // namespace

// The reference is to a component of the new object, which destroys itself after Back_Pressed, so
// callers must not keep a plain pointer to it.
QVSharePopManager& QVSharePopManager::Show(const engine::PicturePtr& picture, Kind kind, float sheet_cover) {
  engine::Object& root = engine::Object::Make("Share_Preview");
  auto& preview = root.add<QVSharePopManager>();
  preview.Build(picture, kind, sheet_cover);
  return preview;
}

void QVSharePopManager::Build(const engine::PicturePtr& picture, Kind kind, float sheet_cover) {
  Check_QVP();
  if (qvP->qv_alert_view_manager) qvP->qv_alert_view_manager->Note_Card_Opened(object());  // others wait
  engine::ExemptFromCancelAll(object());
  object().add<engine::Canvas>(engine::Stack::AlertCard);
  group = object().add<engine::Group>();

  engine::Object& behind = engine::Object::Make("Back", object());
  behind.add<engine::Rect>().Fill();
  auto& scrim = behind.add<engine::Image>();
  const engine::Colour dimmed = Theme::Of(qvP->dark_mode).scrim;
  Tween::Value(behind, 0, dimmed.a, kTiltedIn,
               [&scrim, dimmed](float alpha) { scrim.colour = dimmed.WithAlpha(alpha); });
  // Covers the whole background, so a tap beside the picture does the same as the Back key.
  auto& back = behind.add<engine::Button>();
  back.key = engine::Key::Back;
  back.on_click = [this] { Back_Pressed(); };

  const bool card = kind != Kind::Screenshot;
  const Vec2 canvas = engine::Screen::canvas();
  // A card keeps its own size, whereas a screenshot is laid out as large as the canvas it was
  // taken from.
  const Vec2 size = card ? Vec2{static_cast<float>(picture->width()), static_cast<float>(picture->height())} : canvas;
  const engine::Box2 safe = engine::Screen::safe_area();
  // What the safe area leaves out at the top, in canvas units: a screen 2400 high with a safe area
  // of 2240 starting at 60 leaves 100 pixels, or 50 units at 2 pixels per unit.
  const float cut =
      (static_cast<float>(engine::Screen::height()) - safe.height - safe.y) / engine::Screen::pixels_per_unit();
  const auto place = card ? ShareCards::PreviewPlacement(canvas.y, cut, sheet_cover, size.x, size.y)
                          : ShareCards::Placement{kScreenshot, 0};

  engine::Object& preview = engine::Object::Make("Preview", object());
  preview.add<engine::Rect>(Vec2{}, size);
  auto& panel = preview.add<engine::Image>();
  panel.corner = kCorner;
  // The panel itself is clear and only carries the shadow. The picture is its child, so tilt,
  // scale and slide apply to both.
  panel.colour = Theme::Ground(qvP->dark_mode).WithAlpha(0);
  panel.shadow_blur = kind == Kind::UprightCard ? 0 : kShadow;
  panel.shadow_offset = {0, -kShadowDrop};
  engine::Object& shown = engine::Object::Make("Picture", preview);
  shown.add<engine::Rect>(Vec2{}, size);
  shown.add<engine::Image>().picture = Rounded(*picture);
  if (kind == Kind::TiltedCard) preview.set_angle(kTilt);
  preview.set_scale(place.Scale);
  // Starts wholly below the canvas. A screenshot on a canvas 1920 high starts at -(960 + 0.75 *
  // 1920) = -2400.
  preview.set_y(-(canvas.y / 2 + place.Scale * size.y));
  Tween slide = Tween::MoveLocalY(preview, place.CentreY, kind == Kind::UprightCard ? kUprightIn : kTiltedIn);
  // Upright cards glide to a stop. The others overshoot a little and swing back, cards less than
  // screenshots, which use the customary 1.70158.
  kind == Kind::UprightCard ? slide.Ease(Ease::OutCubic) : slide.Ease(Ease::OutBack, card ? kSlightly : 1.70158f);
  screenshot_preview = preview;
}

void QVSharePopManager::Back_Pressed() {
  // Comes first so that the share's answer finds the flag off and doesn't dismiss the preview
  // again.
  if (qvP->qv_share_manager) qvP->qv_share_manager->Preview_Gone();
  Animate_Out_Then_Destroy();
}

void QVSharePopManager::Animate_Out_Then_Destroy() {
  // A second press during the slide out would otherwise start the animation afresh and destroy the
  // object twice.
  if (std::exchange(dismissing, true)) return;
  group->blocks_touches = group->interactable = false;
  // The slide in may still be running, and both would move the same y.
  engine::Cancel(screenshot_preview);
  const float height = screenshot_preview->find<engine::Rect>()->size().y * screenshot_preview->scale().y;
  Tween::MoveLocalY(screenshot_preview, -(height + engine::Screen::canvas().y / 2), kOut).Ease(Ease::InCubic);
  // Runs as long as the slide, so the object is destroyed only when the picture has left and
  // faded.
  Tween::Value(object(), 1, 0, kOut, [this](float alpha) { group->alpha = alpha; }).Ease(Ease::InQuad).Then([this] {
    object().Destroy();
  });
}

}  // namespace QV
