#pragma once
#include "core/preferences.h"

namespace QV {

// Every sound of the game, silent while the player has sounds off. Progress runs from 0 to 1 as the queue empties.
class QVAudioManager final : public QVComponent {
 public:
  void Set_Background_Level(float /*level*/) {}
  bool IsSoundAvailable() { return qvP && qvP->sound_on; }
  void Preload_Dot_Sound() {}
  void Play_Dot_Sound() {}
  void Play_Dot_Shot(float /*progress*/) {}
  void Play_Dot_Landed(float /*progress*/) {}
  void Play_Fail_Sound() {}
  void Play_Success_Sound() {}
  void Play_Success_Sound(int /*fails*/) {}
  void Play_New_Level_Sound() {}
  void Play_Menu_Sound() {}
  void Play_Background_Sound(bool /*resume*/) {}
  void Stop_Background_Sound() {}
};

}  // namespace QV
