#pragma once
#include <optional>
#include <string_view>

#include "core/component.h"

namespace QV {

class DotGameManager;

// What ended an attempt, as the board that judged it saw it. A time-out has nothing to tell.
struct Failure {
  Ref<engine::Object> shot, met = {};      // two that touched, to be marked; none when the shot only missed
  std::optional<engine::Vec3> focus = {};  // where the camera looks: midway between the two unless said, else the hub
  float severity = 1;                      // 0 a graze … 1 a full hit or a wide miss
  bool close = false;                      // a near miss
};

// How an attempt ends and goes on again. Whoever plays a level says what happened; all staging happens behind these
// doors.
class Outcome final : public QVComponent {
 public:
  SceneRef<DotGameManager> game{this, "game"};

  void Level_Failed(const Failure& what = {});  // once; later calls of an attempt that has ended count for nothing
  void Level_Passed();
  void Tapped();  // after the end
  // Ends every retry of every mechanic, once its shots are back and totalDots is what is left to land: the fail's look
  // off, the camera home, the board going on (Mechanic::Restart), touches open, and a card.
  void Resume_Play(std::string_view card = "RETRY LAST SHOT!", float card_seconds = 3);
  void Never_Hang(float delay = 0.6f);  // after an error on the way out: the level still ends
};

}  // namespace QV
