#include "menu/rules/launch_logo.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace QV::Policy {
namespace {

struct Picture {
  int width, height;  // pixels
  LaunchLogo::Box mark, wordmark;
};

constexpr Picture kPictures[] = {
    {1242, 2688, {0.16264f, 0.30506f, 0.83494f, 0.51674f}, {0.16184f, 0.53088f, 0.83494f, 0.56101f}},
    {2048, 2732, {0.29541f, 0.31186f, 0.70312f, 0.52013f}, {0.29492f, 0.53404f, 0.70312f, 0.56369f}},
    {1080, 1920, {0.21111f, 0.29896f, 0.78611f, 0.51979f}, {0.21019f, 0.53385f, 0.78611f, 0.56563f}},
};

const Picture& Of(LaunchLogo::Art art) { return kPictures[static_cast<int>(art)]; }

// The elements' textures have a transparent border of 3 pixels on each side.
float WithBorder(float size, float texture_pixels) {
  return texture_pixels > 6 ? size * (texture_pixels / (texture_pixels - 6)) : size;
}

}  // namespace

LaunchLogo::Art LaunchLogo::For(bool android, float screen_w, float screen_h) {
  if (android) return Art::Android;
  if (!(screen_w > 0) || !(screen_h > 0)) return Art::Phone;
  const auto [shorter, longer] = std::minmax(screen_w, screen_h);
  return longer / std::max(1.f, shorter) < 1.6f ? Art::Tablet : Art::Phone;
}

int LaunchLogo::ImageWidth(Art art) { return Of(art).width; }
int LaunchLogo::ImageHeight(Art art) { return Of(art).height; }
LaunchLogo::Box LaunchLogo::Mark(Art art) { return Of(art).mark; }
LaunchLogo::Box LaunchLogo::Wordmark(Art art) { return Of(art).wordmark; }

LaunchLogo::Area LaunchLogo::Frame(Art art, float screen_w, float screen_h) {
  const auto across = screen_w / ImageWidth(art), up = screen_h / ImageHeight(art);
  const float k = art == Art::Android ? std::max(across, up) : std::min(across, up);
  const float w = k * ImageWidth(art), h = k * ImageHeight(art);
  return {(screen_w - w) / 2, (screen_h - h) / 2, w, h};
}

LaunchLogo::Placement LaunchLogo::Place(const Box& box, const Area& frame, float tex_w, float tex_h) {
  return {(box.x0 + box.x1) / 2 * frame.w + frame.x, (1 - (box.top + box.bottom) / 2) * frame.h + frame.y,
          WithBorder(box.Width() * frame.w, tex_w), WithBorder(box.Height() * frame.h, tex_h)};
}

LaunchLogo::Pose LaunchLogo::At(float u) {
  u = Clamp01(u);
  return {
      .word = 1 - EaseInQuad(Span(u, 0, 0.25f)),
      .mark = 1 - EaseInQuad(Span(u, 0.15f, 0.55f)),
      .condense = EaseInOutCubic(Span(u, 0, 0.7f)),
      .cover = 1 - EaseInOutSine(Span(u, 0.1f, 0.55f)),
      .hero = EaseOutCubic(Span(u, 0.38f, 0.8f)),
      .heroScale = 1.08f - 0.08f * EaseOutQuint(Span(u, 0.3f, 1)),
  };
}

float LaunchLogo::MarkEndScale(float mark_w, float hero_rect_w) {
  if (!(mark_w > 0) || !(hero_rect_w > 0)) return 1;
  return std::clamp(hero_rect_w * 0.9970703125f / mark_w, 0.2f, 1.5f);
}

float LaunchLogo::Step(float unscaled_delta_time) {
  return unscaled_delta_time > 0 ? std::min(unscaled_delta_time, 1.f / 30) : 0;
}

float LaunchLogo::Clamp01(float v) { return std::clamp(v, 0.f, 1.f); }
float LaunchLogo::Span(float u, float a, float b) { return Clamp01((u - a) / (b - a)); }
float LaunchLogo::EaseInQuad(float t) { return t * t; }
float LaunchLogo::EaseOutCubic(float t) { return 1 - (1 - t) * (1 - t) * (1 - t); }

float LaunchLogo::EaseOutQuint(float t) {
  const float left = 1 - t, squared = left * left;
  return 1 - squared * squared * left;
}

float LaunchLogo::EaseInOutCubic(float t) {
  const float left = 2 - 2 * t;
  return t < 0.5f ? 4 * t * t * t : 1 - left * left * left / 2;
}

float LaunchLogo::EaseInOutSine(float t) { return (1 - std::cos(std::numbers::pi_v<float> * t)) / 2; }

}  // namespace QV::Policy
