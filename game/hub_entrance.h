#pragma once
#include "core/component.h"
#include "core/shared_ball.h"

namespace QV {

class DotGameManager;

// The last scene's ball becomes the hub: the board's picture begins where it stood, as large, and goes home. So does
// the ground's colour. After a scene without a ball the board grows where it is.
class HubEntrance final : public QVComponent {
 public:
  HubEntrance() { late_order = 101; }  // after the 3D view
  SceneRef<DotGameManager> game{this, "game"};

  SharedBall Hub() const;                  // as it is seen now
  void Come_From(const SharedBall& left);  // also within the scene, where the board goes on after a close-up

 protected:
  void OnStart() override;
  void OnLateFrame() override;
  void OnDisable() override;  // leaves word for the next scene

 private:
  void Bring_Home(float t);
  void Paint(engine::Colour hub);
  SharedBall from;  // while it is on its way
  engine::Colour own, ground;
  float elapsed = 0;
};

}  // namespace QV
