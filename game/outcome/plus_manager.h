#pragma once
#include <string>
#include <vector>

#include "core/component.h"
#include "engine/interface.h"

namespace QV {

namespace Policy {
struct RoundsCore;
}
struct SharedBall;

// The home of the rounds mode, the scene "Dudi": the best score, the way into a run, and what it came to. The older
// flow, in which every round starts and ends here, is chosen by the remote record.
class PlusManager final : public QVComponent {
 public:
  SceneRef<engine::Camera> camera{this, "camera"};
  SceneRef<engine::Object> home{this, "home"};
  SceneRef<engine::Text> best_value{this, "best_value"}, best_word{this, "best_word"};
  SceneRef<engine::Image> home_ball{this, "home_ball"};
  SceneRef<engine::Object> pre_game_views{this, "pre_game_views"};  // over the home screen; a touch goes on
  SceneRef<engine::Image> nav_logo{this, "nav_logo"};
  SceneRef<engine::Text> line{this, "line"}, tap_hint{this, "tap_hint"};
  SceneRef<engine::Object> cancel{this, "cancel"}, hearts{this, "hearts"}, summary{this, "summary"},
      round_choice{this, "round_choice"};
  SceneRef<engine::Text> summary_number{this, "summary_number"}, summary_word{this, "summary_word"},
      verdict{this, "verdict"};

  // --- home (plus_manager.cpp)
  Ref<engine::Image> Ball() const;  // the one that shows
  void Play_Pressed();
  void Back_Pressed();
  void Share_Pressed();
  void Scores_Pressed();
  void Cancel_Flow();
  void Overlay_Pressed();

  // --- what a run came to, and one more life for an ad (rounds_summary.cpp)
  bool showing_summary = false, revive_pending = false;
  Ref<engine::Object> revive_button;
  void Watch_Ad_To_Revive();
  void Summary_Done();

  // --- the older flow (classic_rounds.cpp)
  void Fail_View_Pressed(bool new_level);

 protected:
  void OnEnable() override;
  void OnDisable() override;  // leaves the ball to the next scene

 private:
  const Policy::RoundsCore& Rounds_Policy() const;
  void Set_Plus_Layout();
  SharedBall Ball_Now() const;
  void Take_Up_Ball(const SharedBall& left);
  void Go_Home();  // from what lies over it
  void Rounds_Reset_Run();
  void Play_V2();
  void Explain_Rounds();
  void Load_Game();

  void Show_Overlay(engine::Colour ground, engine::Colour words);
  void Show_Green_Overlay();
  void Hide_Overlay();
  void Tell(const std::string& words, float apart, float per_letter);  // in the middle, letter by letter
  void Show_Hearts(int full, int all, float after);

  void Show_Run_Summary();
  void Close_Summary_In(float seconds);
  bool Offer_Revive();
  void Clear_Revive_Button();
  void Revive_Answered(bool rewarded);
  void Grant_Rounds_Revive();

  void Play_Classic();
  void Set_Game_Result_View();
  void Next_Classic_Round(float after);
  void Lives_Told();

  engine::Colour words_colour;
  engine::DelayId summary_timer_id = -1;
  bool classic_pass_told = false;  // a touch goes on to the next round
};

// Shows a text's letters one by one, each word starting `apart` seconds after the one before it.
engine::Routine Animate_Text_Label(Ref<engine::Text> label, std::string words, float apart, float per_letter,
                                   float after = 0);

// Builds the rounds scene. Registered as "Dudi".
void Build_Rounds_Scene();

}  // namespace QV
