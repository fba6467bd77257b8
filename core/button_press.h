#pragma once
#include "core/component.h"
#include "engine/interface.h"

namespace QV {

// How every button of the menus and cards answers a finger: it sinks, a faint layer covers it, and it springs back.
// Runs on real frame time.
class AnimateButtonPressStates final : public engine::Touchable {
 public:
  void OnPointerDown(const engine::PointerEvent&) override;
  void OnPointerUp(const engine::PointerEvent&) override;
  void OnPointerExit(const engine::PointerEvent&) override;

 protected:
  void OnCreate() override { resting_scale = object().scale(); }
  void OnEnable() override;
  void OnDisable() override { Rest(); }
  void OnFrame() override;

 private:
  enum class Motion { None, Ease, Spring };
  void Rest();
  void Begin(Motion motion, float scale, float level, float seconds);
  bool Prepare_Layer();
  void Show_Layer(float level);

  engine::Vec3 resting_scale;
  Motion motion = Motion::None;
  float since = 0, lasts = 0, from_scale = 1, to_scale = 1, from_level = 0, to_level = 0, scale = 1, level = 0;
  bool pressed = false, fed_back = false, layer_this_press = false;
  Ref<engine::Image> layer;
};

}  // namespace QV
