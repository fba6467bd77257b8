#pragma once
#include "engine/interface.h"

namespace QV {

// The bar of the progress overlay: it fills from the left, empties towards the right, rests and begins again, in real
// frame time.
class AnimateProgressHUD final : public engine::Component {
 public:
  engine::SceneRef<engine::Image> loading_image{this, "loading_image"};
  void Stop_Sweep() { sweeping = false; }
  void Stop_Fill_Total();  // full: what was waited for is there; asleep

 protected:
  void OnEnable() override;
  void OnDisable() override { Stop_Sweep(); }
  void OnFrame() override;

 private:
  void Show(engine::Image::Fill from, float amount);
  bool sweeping = false;
  float since = 0;
};

}  // namespace QV
