#pragma once
#include <vector>

#include "core/component.h"

namespace QV {

class DotGameManager;

// A second ring of blanks whose circle crosses the main one. Asleep, as other modifiers are (rules/classic_fields.inc).
class OverlappingDotManager final : public engine::Component {
 public:
  float radius = 3, rot_speed = 30;
  bool normalDirection = true;
  int overlap_direction = 3;  // 1 to the right, 2 to the left, else above

  void Begin(DotGameManager& game);
  void Capture_Pre_Shot_State() { turned_before_shot = turned; }
  OverlappingDotManager() { late_order = -10; }

 protected:
  void OnLateFrame() override;

 private:
  struct DotInfo {
    Ref<engine::Object> sprite;
    float angle;  // at the start
  };
  engine::Vec3 Centre() const;
  void Place();
  Ref<DotGameManager> dot_game_manager;
  std::vector<DotInfo> blank_dots;
  float turned = 0, turned_before_shot = 0;  // radians
};

}  // namespace QV
