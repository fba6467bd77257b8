#pragma once
#include "engine/object.h"

namespace QV {

using engine::Ref, engine::SceneRef;

class QVPreferences;

// The one state object; empty before the boot scene is built.
Ref<QVPreferences> FindPreferences();

// What most of the game's components are: they reach the player's state through qvP.
class QVComponent : public engine::Component {
 public:
  Ref<QVPreferences> qvP;
  void Check_QVP() {
    if (!qvP) qvP = FindPreferences();
  }
};

}  // namespace QV
