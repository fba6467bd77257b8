#pragma once
#include "core/preferences.h"

namespace QV {

class QVVibrationManager final : public QVComponent {
 public:
  void Press_Down_Tick();
  void Menu_Select();
};

}  // namespace QV
