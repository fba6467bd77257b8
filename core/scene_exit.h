#pragma once
#include <functional>
#include <string_view>
#include <vector>

#include "core/component.h"
#include "engine/interface.h"

namespace QV {

// Takes a scene's picture down before another one takes over: what leaves is seen to leave. A scene without it is cut.
class SceneExit : public QVComponent {
 public:
  static constexpr float kSeconds = 0.12f;
  SceneExit() { late_order = 99; }  // after all that moves the picture, before the 3D view

  virtual float Leave(std::string_view next) = 0;  // begins, and answers how many seconds it takes

 protected:
  void Shrink(engine::Object& piece);
  void Fade(engine::Renderer& piece);
  void Take_Down_Interface(engine::Object& piece, const engine::Object* ball = nullptr);  // the ball stays
  void OnLateFrame() override;

  std::vector<std::function<void(float)>> pieces;  // each told how much of it is left

 private:
  float elapsed = 0;
};

// Of a scene without a board: its ball stays and becomes the next scene's.
class InterfaceExit final : public SceneExit {
 public:
  std::function<Ref<engine::Image>()> ball;  // that shows

  float Leave(std::string_view next) override;
};

}  // namespace QV
