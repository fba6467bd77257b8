#pragma once
#include "core/component.h"
#include "core/shared_ball.h"

namespace QV {

class DotGameManager;

// The menu's ball becomes the hub: the board's picture begins where the ball stood and goes home.
class HubEntrance final : public QVComponent {
 public:
  HubEntrance() { late_order = 101; }  // after the 3D view
  SceneRef<DotGameManager> game{this, "game"};

 protected:
  void OnStart() override;
  void OnLateFrame() override;
  void OnDisable() override;  // leaves word for the menu

 private:
  SharedBall Hub() const;
  SharedBall from;  // while it is on its way
  engine::Colour own;
  float elapsed = 0;
};

}  // namespace QV
