#pragma once
#include "core/preferences.h"

namespace QV {

class QVAudioManager final : public QVComponent {
 public:
  void Play_Menu_Sound() {}
};

}  // namespace QV
