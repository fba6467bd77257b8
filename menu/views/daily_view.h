#pragma once
#include "core/card_view.h"
#include "engine/text.h"

namespace QV {

class Card;

// The daily challenges of the past weeks, and today's.
class QVDailyView final : public CardView {
 public:
  static Ref<engine::Object> Make();

  SceneRef<Card> card{this, "card"};
  SceneRef<engine::Text> next_badge_label{this, "next_badge_label"}, remind_label{this, "remind_label"};
  SceneRef<engine::Object> remind_button{this, "remind_button"};

  void Remind_Pressed();
  void Open_Archive();
  void Continue_Pressed();

 protected:
  void OnEnable() override;
  void OnFocus(bool gained) override;

 private:
  bool Today_Playable();
  void Refresh_Remind_Button();
  void Fit_Remind_Button(bool quiet);
  void Refresh_Next_Badge();

  int today = 0;  // as it was built
};

}  // namespace QV
