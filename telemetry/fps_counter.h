#pragma once
#include "core/component.h"

namespace QV {

// Watches the frame rate and takes the banner off a level that runs too slowly.
class QVFPSCounter final : public QVComponent {
 public:
  void Check_Reset_Banner_View(bool check_scene);  // puts a banner that was taken off back
};

}  // namespace QV
