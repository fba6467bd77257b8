#pragma once
#include "engine/draw.h"

namespace QV {

// The fading trail of a flying dot. One serves a whole attempt.
class QVShotStreak final : public engine::Component {
 public:
  engine::Ref<engine::Trail> trail;
  engine::Ref<engine::Object> target;  // the dot it follows
  double stop_at = 0;                  // game time

  QVShotStreak() { late_order = -1; }  // after the dots, before the trail takes its points
  static QVShotStreak& Create(engine::Ref<engine::Object> parent);
  void Follow(engine::Ref<engine::Object> dot, float flight_seconds);
  void Cut();

 protected:
  void OnLateFrame() override;
};

}  // namespace QV
