#pragma once
#include "core/component.h"

namespace QV {

// Takes the player to rate the game: the in-app review sheet, or the store page.
class QVRateManager final : public QVComponent {
 public:
  void Rate_App(bool player_initiated);
};

}  // namespace QV
