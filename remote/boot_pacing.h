#pragma once
#include <string>

namespace QV {

class QVPreferences;

// The pace at which the game asks to be drawn.
struct QVBootPacing {
  static void Pin_Frame_Clock();  // before the first frame
  static int Target_Fps();
  static int Target_Fps(QVPreferences& state);
  static void Apply_Target_Fps(QVPreferences& state, bool force);

  struct Pinned {
    bool Pinned_At_Boot = false;
    std::string Device_Region_At_Boot = "?";
    int applied_target_fps = -1;
  };
  static const Pinned& At_Boot();
};

}  // namespace QV
