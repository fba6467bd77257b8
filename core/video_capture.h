#pragma once
#include "engine/sound.h"

namespace QV {

// Where recordings of the game would begin; none are made here.
struct QVVideoCapture final : engine::Component {
  static constexpr int Fps = 30;
  static void Note_Sound(engine::AudioSource&) {}
};
struct QVPromoVideoDirector final : engine::Component {};
struct QVStoreShotDirector final : engine::Component {};

}  // namespace QV
