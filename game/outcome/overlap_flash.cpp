// The mark over two that met, and how it blinks until the fail's cut.
#include <algorithm>
#include <cmath>

#include "engine/engine.h"
#include "game/outcome/highlight_overlap.h"
#include "game/rules/dot_cues.h"
#include "policy/rules/core/fail.h"
#include "remote/policy_bridge.h"

namespace QV {

void Highlight_Overlap::Mark(engine::Object& shot, engine::Object& struck, bool dark) {
  circle1Renderer = shot.find<engine::Sprite>();
  circle2Renderer = struck.find<engine::Sprite>();
  dark_mode = dark;
  forgiven = false;
  visible = true;
  object().set_active(true);
}

void Highlight_Overlap::Hide() {
  Stop_Overlap_Flash();
  circle1Renderer = circle2Renderer = {};
  visible = false;
  object().set_active(false);
}

void Highlight_Overlap::Use_Bar2(Ref<engine::Object> a, Ref<engine::Object> b, float half_width_world) {
  bar2A = a;
  bar2B = b;
  bar2HalfWorld = half_width_world;
}

void Highlight_Overlap::OnLateFrame() {
  const bool shows = visible && !lens_hidden && circle1Renderer && circle2Renderer;
  highlightImage->set_enabled(shows);
  if (shows) Apply();
}

std::array<float, 4> Highlight_Overlap::Viewport(engine::Vec3 world) const {
  const engine::Vec3 pixel = mainCamera->WorldToScreen(world);
  return {pixel.x / static_cast<float>(engine::Screen::width()), pixel.y / static_cast<float>(engine::Screen::height()),
          0, 0};
}

void Highlight_Overlap::Apply() {
  const auto radius = [this](const engine::Sprite& sprite) {
    return std::array{CalculateCanvasRadius(sprite, *mainCamera, *canvasRectTransform), 0.0f, 0.0f, 0.0f};
  };
  const auto flag = [](bool on) { return std::array{on ? 1.0f : 0.0f, 0.0f, 0.0f, 0.0f}; };
  engine::Settings& look = highlightImage->settings;
  look["_SetDarkColor"] = {forgiven ? 2.0f : dark_mode ? 1.0f : 0.0f};
  look["_Circle1Pos"] = Viewport(circle1Renderer->object().world_position());
  look["_Circle2Pos"] = Viewport(circle2Renderer->object().world_position());
  look["_Circle1Radius"] = radius(*circle1Renderer);
  look["_Circle2Radius"] = radius(*circle2Renderer);
  look["_Seg2On"] = flag(Using_Bar2());
  if (!Using_Bar2()) return;
  look["_Seg2A"] = Viewport(Bar2A());
  look["_Seg2B"] = Viewport(Bar2B());
  look["_Seg2Half"] = {std::fabs(Viewport(Bar2A() + engine::Vec3{bar2HalfWorld, 0})[0] - Viewport(Bar2A())[0]), 0, 0,
                       0};
}

float Highlight_Overlap::CalculateCanvasRadius(const engine::Sprite& sprite, const engine::Camera& camera,
                                               const engine::Rect& canvas) {
  const engine::Vec3 centre = sprite.object().world_position(), scale = sprite.object().world_scale();
  const engine::Vec3 half{sprite.extents().x * scale.x, sprite.extents().y * scale.y};
  const engine::Vec2 on_screen = camera.WorldToScreen(centre + half) - camera.WorldToScreen(centre - half);
  const float units = canvas.size().y / static_cast<float>(engine::Screen::height());
  return std::max(on_screen.x * units / canvas.size().x, on_screen.y * units / canvas.size().y) / 2;
}

Highlight_Overlap& Build_Highlight_Overlap(engine::Camera& camera, Ref<QVPreferences> state) {
  engine::Object& canvas = engine::Object::Make("Overlap_Canvas");
  canvas.add<engine::Canvas>(engine::Stack::Scene, -2);
  canvas.set_active(false);
  auto& mark = canvas.add<Highlight_Overlap>();
  engine::Object& sheet = engine::Object::Make("Overlap_Image", canvas);
  auto& rect = sheet.add<engine::Rect>();
  rect.Fill();
  auto& image = sheet.add<engine::Image>();
  image.material = engine::Material::Load("Overlap");
  image.catches_touches = false;
  mark.qvP = state;
  mark.mainCamera = camera;
  mark.canvasRectTransform = rect;
  mark.highlightImage = image;
  return mark;
}

void Highlight_Overlap::Start_Overlap_Flash() {
  engine::Guard("DotGameManager.Start_Overlap_Flash", [this] {
    Stop_Overlap_Flash();
    flash_impact_at = engine::Time::now();
    Run_Overlap_Flash(-1, false);
  });
}

void Highlight_Overlap::Fit_Overlap_Flash(float cut_seconds, bool offer_showing) {
  if (!flash.running()) return;
  engine::Guard("DotGameManager.Fit_Overlap_Flash", [&] {
    flash.Stop();
    Run_Overlap_Flash(cut_seconds, offer_showing);
  });
}

namespace {

engine::Routine Overlap_Flash(Ref<Highlight_Overlap> mark, Policy::OverlapFlash::Schedule plan, double impact_at) {
  for (;; co_await engine::NextFrame{}) {
    const auto t = static_cast<float>(engine::Time::now() - impact_at);
    if (t >= plan.Total()) break;
    mark->visible = Policy::OverlapFlash::VisibleAt(t, plan.Count, plan.On, plan.Off);
  }
  mark->visible = true;
}

}  // namespace

void Highlight_Overlap::Run_Overlap_Flash(float cut_seconds, bool offer_showing) {
  const auto& core = Policy::OrShipped(QVPolicyBridge::CoreFor<Policy::FailCore>(qvP));
  const auto plan = Policy::OverlapFlash::FitTo(cut_seconds, offer_showing, core);
  if (plan.Count >= 2) flash = Run(Overlap_Flash(*this, plan, flash_impact_at));
}

void Highlight_Overlap::Stop_Overlap_Flash() {
  flash.Stop();
  if (circle1Renderer) visible = true;
}

}  // namespace QV
