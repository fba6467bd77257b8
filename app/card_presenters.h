#pragma once
#include "core/alert_view_manager.h"

namespace QV {

// Opens the larger cards and answers for the alerts' buttons.
class QVCardPresenters final : public QVAlertViewManager {
 public:
  void Show_Calendar_View() override;
  bool Show_Daily_View() override;
  bool Show_Arc_View(bool ignore_remote_flag) override;
  void Show_Ceremony_View(int medal_level, bool offer_share, std::string_view line) override;
  bool Show_Completed_View() override;
  void Show_Share_View(int surface, std::optional<Policy::ShareCards::Moment> moment,
                       std::optional<std::string> opener) override;
  bool Show_Jump_Ahead_View(int from_level, int landing_level, int attempts) override;
  Ref<engine::Object> Make_Soft_Prompt_View() override;  // before the system asks for notifications
  void Show_Replay_View() override;
  void Show_Reminders_View() override;
  void Show_Jj_Plus_View() override;
  void Show_Rate_View() override;
  void Show_Discord_View() override;
  void Show_Custom_Color_View(std::optional<std::string> title, std::optional<std::string> button_title,
                              bool offer_dark_view) override;
  void Show_Custom_Zoom_View(std::optional<std::string> title, std::optional<std::string> button_title) override;
  void Show_Light_Dark_View() override;
  void Show_No_Internet_View() override;
  void Show_Legends_View() override;  // past dailies
  void Show_Announce_View(std::string_view label) override;
  void Show_Post_Rewarded_Ad_View() override;
  std::function<void()> Action_Of(std::string_view alert_name) override;  // alert_actions.cpp
  void Declined(std::string_view alert_name) override;

 private:
  template <class View>
  Ref<View> Open(std::string_view presenter);
  template <class View>
  Ref<View> Open_Modal(std::string_view presenter);  // holds others back
  void Pop(std::string_view words, float hold);
};

}  // namespace QV
