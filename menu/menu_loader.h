#pragma once
#include <functional>

#include "core/preferences.h"

namespace QV {

// Builds the menu when its scene starts; until then, and a little longer after a launch, a plain ground stands there.
class QVMenuLoader final : public QVComponent {
 public:
  std::function<void(engine::Object& parent)> menu;
  SceneRef<engine::Object> Pre_Canvas{this, "Pre_Canvas"};

 protected:
  void OnStart() override {
    constexpr float kDroppedAfter = 2;
    Check_QVP();
    const bool launch = qvP->last_scene == 0;
    menu(object());
    if (launch) Once("Pre_Canvas", kDroppedAfter, [this] { Pre_Canvas->set_active(false); });
  }
};

}  // namespace QV
