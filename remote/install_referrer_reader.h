#pragma once
#include <string>

#include "core/component.h"

namespace QV {

// Asks the store, once per install, what led the player to the game.
struct QVInstallReferrerReader {
  using State = const Ref<QVPreferences>&;

  static void Read_Once(State state);
  static void Persist_Pending();  // the source that came in
  static std::string Source();    // empty when unknown
};

}  // namespace QV
