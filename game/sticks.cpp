#include "game/sticks.h"

#include <algorithm>

#include "core/preferences.h"
#include "core/theming.h"
#include "engine/camera.h"
#include "engine/guard.h"
#include "engine/interface.h"
#include "engine/time.h"
#include "game/outcome/dot_light_dark_manager.h"
#include "policy/rules/game_look.h"

namespace QV {
namespace {

constexpr int kBehindDots = -1;

}  // namespace

void DotLineManager::OnEnable() {
  Check_QVP();
  UpdateLines();
}

engine::Colour DotLineManager::Stick_Colour() {
  if (qvP->custom_dot_color.empty() && qvP->ab_test_color_levels_2 == 2 && qvP->current_level >= 3)
    return Parse_Colour(qvP->ReturnABTestColorSet().first.substr(1));
  return BoardColours::Of(*qvP).ink;
}

void DotLineManager::AddDot(Ref<engine::Object> dot, bool grow, float width_scale) {
  engine::GuardOnce("DotLineManager.AddDot", add_failure_reported, [&] {
    dots.push_back(dot);
    lineRenderers.emplace_back();  // keeps the pairing when the stick cannot be made
    engine::GuardOnce("DotLineManager.CreateLineRenderer", create_failure_reported,
                      [&] { lineRenderers.back() = Make_Stick(dot, grow, width_scale); });
    UpdateLines();
  });
}

engine::Line& DotLineManager::Make_Line(std::string_view name, float width_scale) {
  auto& line = engine::Object::Make(name, line_renderer_parent.ref()).add<engine::Line>();
  line.sorting_order = kBehindDots;
  QVLineLook::Apply(line, line_width * (width_scale > 0 ? width_scale : 1));
  line.start_colour = line.end_colour = Stick_Colour();
  return line;
}

Ref<engine::Line> DotLineManager::Make_Stick(Ref<engine::Object> dot, bool grow, float width_scale) {
  grow = grow && Policy::GameLook::LineGrows;
  const engine::Vec3 centre = object().world_position();
  auto& line = Make_Line("Stick", width_scale);
  line.points = {grow ? centre : dot->world_position(), centre};
  if (grow) growing[line] = engine::Time::now();
  return last_line_renderer = line;
}

void DotLineManager::UpdateLines() {
  if (dots.empty()) return;
  engine::GuardOnce("DotLineManager.UpdateLines", update_failure_reported, [&] {
    const engine::Vec3 centre = object().world_position();
    for (std::size_t i = 0; i < dots.size(); ++i) {
      const auto* dot = dots[i].get();
      auto* line = i < lineRenderers.size() ? lineRenderers[i].get() : nullptr;
      if (!dot || !line) continue;
      line->points[0] = Grown_Tip(lineRenderers[i], dot->world_position(), centre);
      line->points[1] = centre;
    }
  });
}

engine::Vec3 DotLineManager::Grown_Tip(const Ref<engine::Line>& line, engine::Vec3 dot, engine::Vec3 centre) {
  if (growing.empty()) return dot;
  const auto since = growing.find(line);
  if (since == growing.end()) return dot;
  const float grown = Policy::GameLook::LineGrowth(static_cast<float>(engine::Time::now() - since->second));
  if (grown < 1) return engine::Mix(centre, dot, grown);
  growing.erase(since);
  return dot;
}

void DotLineManager::OnLateFrame() {
  if (growing.empty()) return;
  UpdateLines();
  std::erase_if(growing, [](const auto& entry) { return !entry.first; });
}

void DotLineManager::Remove_Dot(Ref<engine::Object> dot) {
  engine::Guard("DotLineManager.Remove_Dot", [&] {
    const auto found = std::find(dots.begin(), dots.end(), dot);
    if (found == dots.end()) return;
    const auto i = found - dots.begin();
    dots.erase(found);
    if (i >= static_cast<std::ptrdiff_t>(lineRenderers.size())) return;
    const auto line = lineRenderers[static_cast<std::size_t>(i)];
    lineRenderers.erase(lineRenderers.begin() + i);
    growing.erase(line);
    if (last_line_renderer == line) last_line_renderer = {};
    if (line) line->object().Destroy();
  });
}

void DotLineManager::Remove_All_Lines() {
  for (const auto& line : lineRenderers)
    if (line) line->object().Destroy();
  lineRenderers.clear();
  growing.clear();
  dots.clear();
}

void QVLineLook::Apply(engine::Line& line, float width) {
  line.soft = World_Per_Pixel();
  line.start_width = line.end_width = Policy::GameLook::GeometryWidth(width, line.soft);
}

float QVLineLook::World_Per_Pixel() {
  for (const engine::Camera* camera : engine::Camera::All())
    if (camera->orthographic && camera->running())
      return 2 * camera->size / static_cast<float>(engine::Screen::height());
  return 0;
}

}  // namespace QV
