#pragma once
#include "core/component.h"
#include "engine/sound.h"

namespace QV {

// Holds the listener's volume while it is on.
class QVSimVolume final : public QVComponent {
 public:
  float volume = 1;

 protected:
  void OnFrame() override { engine::Listener::set_volume(volume); }
};

}  // namespace QV
