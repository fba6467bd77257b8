#pragma once
#include <functional>
#include <optional>
#include <string_view>

#include "core/component.h"
#include "engine/deferred.h"

namespace QV {

class ContinueOffer;
class DotGameManager;
class FailStaging;
class PassRewards;
class PassStaging;
class RoundsRun;
class SkipRoad;

// What ended an attempt, as the board that judged it saw it. A time-out has nothing to tell.
struct Failure {
  Ref<engine::Object> shot = {}, met = {};  // marked; the latter is none when the shot only missed
  std::optional<engine::Vec3> focus = {};   // where the camera looks: midway between the two unless said, else the hub
  float severity = 1;                       // 0 a graze … 1 a full hit or a wide miss
  bool close = false;                       // a near miss
};

// How an attempt ends and goes on again. Whoever plays a level says what happened; all staging happens behind these
// doors.
class Outcome final : public QVComponent {
 public:
  void Level_Failed(const Failure& what = {});  // once; later calls of an attempt that has ended count for nothing
  void Level_Passed();
  void Tapped();  // after the end
  // Ends every retry of every mechanic, once its shots are back and totalDots is what is left to land: the fail's look
  // off, the camera home, the board going on (Mechanic::Restart), touches open, and a card.
  void Resume_Play(std::string_view card = "RETRY LAST SHOT!", float card_seconds = 3);
  void Never_Hang(float delay = 0.6f);  // after an error on the way out: the level still ends

  // --- the rooms behind, for each other and the scene
  SceneRef<DotGameManager> game{this, "game"};
  SceneRef<FailStaging> fail{this, "fail"};
  SceneRef<PassStaging> pass{this, "pass"};
  SceneRef<PassRewards> rewards{this, "rewards"};
  SceneRef<ContinueOffer> continue_offer{this, "continue_offer"};
  SceneRef<RoundsRun> rounds{this, "rounds"};
  SceneRef<SkipRoad> skip_road{this, "skip_road"};

  // What ends an attempt: CancelAll does not stop it.
  engine::DelayId After_The_End(float delay, std::function<void()> fn);
  bool leaving = false;  // a tap has left the board: nothing staged counts any more
  bool showing_end_of_game_share = false, showing_end_of_game_share_complete = false;  // over the finished board
  bool Takes_No_Touch() const { return showing_end_of_game_share || showing_end_of_game_share_complete; }

  bool able_to_speed_up = false;  // a tap on the finished board skips the menu; the scene opens this road, not yet

 private:
  void Bring_Camera_Home();
  Ref<engine::Object> outcome_calls;  // owns the calls after the end
};

// A room behind the outcome. All of them sit on the game's object.
class OutcomePart : public QVComponent {
 public:
  SceneRef<DotGameManager> game{this, "game"};
  SceneRef<Outcome> outcome{this, "outcome"};
};

// Makes the outcome of a game scene, with its rooms.
Outcome& Build_Outcome(DotGameManager& game);

}  // namespace QV
