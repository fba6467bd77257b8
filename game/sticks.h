#pragma once
#include <unordered_map>
#include <vector>

#include "core/component.h"
#include "engine/draw.h"

namespace QV {

class DotGameManager;
class DotRotationManager;

// The sticks of one ring: a line from each dot to the centre. Entry i of `lineRenderers` belongs to entry i of `dots`
// and is empty where a stick could not be made.
class DotLineManager final : public QVComponent {
 public:
  SceneRef<DotGameManager> dot_game_manager{this, "dot_game_manager"};
  SceneRef<DotRotationManager> dot_rotation_manager{this, "dot_rotation_manager"};
  SceneRef<engine::Object> line_renderer_parent{this, "line_renderer_parent"};

  std::vector<Ref<engine::Object>> dots;
  std::vector<Ref<engine::Line>> lineRenderers;
  Ref<engine::Line> last_line_renderer;
  float line_width = 0.02f;

  void AddDot(Ref<engine::Object> dot, bool grow, float width_scale = 1);
  void UpdateLines();
  void Remove_Dot(Ref<engine::Object> dot);
  void Remove_All_Lines();
  engine::Colour Stick_Colour();
  engine::Line& Make_Line(std::string_view name, float width_scale = 1);  // that looks like a stick, without points

  DotLineManager() { late_order = -9; }

 protected:
  void OnEnable() override;
  void OnLateFrame() override;

 private:
  Ref<engine::Line> Make_Stick(Ref<engine::Object> dot, bool grow, float width_scale);
  engine::Vec3 Grown_Tip(const Ref<engine::Line>& line, engine::Vec3 dot, engine::Vec3 centre);
  std::unordered_map<Ref<engine::Line>, double> growing;  // since when
  bool create_failure_reported = false, update_failure_reported = false, add_failure_reported = false;
};

// One look for every line of the game: the asked width and one screen pixel, whose edges fade.
struct QVLineLook {
  static void Apply(engine::Line& line, float width);
  static float World_Per_Pixel();  // 0 without a flat camera
};

}  // namespace QV
