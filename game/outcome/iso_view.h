#pragma once
#include "core/preferences.h"
#include "engine/camera.h"
#include "game/rules/jj2_ladder.h"

namespace QV {

// Shows the flat board in 3D.
class QVIsoView final : public engine::Component {
 public:
  static inline Ref<QVIsoView> Active;
  void Set_Board(Policy::JJ2Ladder::Mechanic) {}
};

}  // namespace QV
