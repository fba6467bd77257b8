#pragma once
#include "core/component.h"

namespace QV {

// Notes in which scene a touch began, and whether it has ended: a tap that came over from the game presses no button.
class MenuTouchManager final : public QVComponent {
 public:
  bool is_touching = false;

 protected:
  void OnEnable() override;

 private:
  void Pointer_Down();
  void Pointer_Up();
};

}  // namespace QV
