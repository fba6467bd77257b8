#pragma once
#include "core/alert_view_manager.h"
#include "engine/deferred.h"
#include "engine/interface.h"
#include "policy/rules/press_feel.h"

namespace QV {

class PassingWords;

// What stands in the alert slot: a card, a toast or the progress overlay. Its object's name is the alert's.
class QVAlertView final : public QVComponent {
 public:
  static QVAlertView& Make(AlertKind kind, std::string_view name);  // alert_view_scene.cpp
  AlertKind kind = AlertKind::Card;

  // --- card (alert_view.cpp)
  SceneRef<engine::Object> alert_view_card{this, "alert_view_card"},  // the part that moves
      card{this, "card"}, background{this, "background"}, hero_image{this, "hero_image"},
      primary_button{this, "primary_button"}, secondary_button{this, "secondary_button"},
      close_button{this, "close_button"}, dismiss_button{this, "dismiss_button"};
  SceneRef<engine::Text> title{this, "title"}, description{this, "description"}, close_text{this, "close_text"},
      secondary_label{this, "secondary_label"};
  SceneRef<engine::Group> scrim_group{this, "scrim_group"}, touches{this, "touches"};

  void Enter_Card(std::string_view title_text, std::string_view words, std::string_view button,
                  std::string_view second);
  void Layout_Card(bool show_primary, bool show_secondary);
  void Set_Secondary(std::string_view text);
  void Fade_Scrim(float to, float seconds);
  void Action_Pressed();
  void Close_View();

  // --- toast and progress overlay (alert_overlays.cpp)
  SceneRef<engine::Image> in_game_hud_view{this, "in_game_hud_view"};  // the toast's scrim
  SceneRef<PassingWords> toast_place{this, "toast_place"};
  SceneRef<engine::Object> in_game_hud{this, "in_game_hud"};  // its body
  SceneRef<engine::Group> in_game_hud_group{this, "in_game_hud_group"};
  SceneRef<engine::Text> in_game_hud_label{this, "in_game_hud_label"};
  SceneRef<engine::Object> progress_HUD{this, "progress_HUD"}, progress_HUD_View{this, "progress_HUD_View"};
  SceneRef<engine::Image> progress_scrim{this, "progress_scrim"};
  SceneRef<engine::Text> progress_label{this, "progress_label"};

  void Enter_Toast(std::string_view message, float seconds);
  void Enter_Progress(std::string_view label);

  void Leave();  // with its exit; then it is gone
  bool leaves() const { return leaving; }

 protected:
  void OnEnable() override { Check_QVP(); }

 private:
  void Give_Up_Name();  // another of that name may come while this one leaves
  void Close();         // asks the slot to let it go, if it is still there
  void Close_Slowly();  // slides away first
  void Refuse_Touches();
  void Slide_Away(float heights, float seconds, engine::Ease ease, std::function<void()> then);
  void Leave_As_Toast();
  void Leave_As_Progress();
  void Count_Down();
  static engine::Routine Progress_Hud_Watchdog(QVAlertView& self);

  const Policy::ProgressHud::Style* progress_style = nullptr;
  bool leaving = false;
  int counter = 2;  // seconds left in the overlay's label
};

}  // namespace QV
