#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/component.h"
#include "progress/rules/share_cards.h"

namespace QV {

enum class AlertKind { ProgressHud = 1, Card, InfoCard, Toast };

class CardView;
class QVAlertView;

// The game's one slot for alerts, with the toasts that wait for it, and the ways to open every larger card. The cards
// live in rooms above: app/card_presenters.h opens them.
class QVAlertViewManager : public QVComponent {
 public:
  // --- the slot. A name that is in it already changes nothing; any other takes its place.
  void Create_Alert_View(AlertKind kind, std::string_view title, std::string_view description,
                         std::string_view close_text, std::string_view alert_name,
                         std::string_view secondary_text = "");
  void Destroy_Alert_View(std::string_view alert_name);  // lets it leave; during its exit it still holds the slot
  Ref<QVAlertView> alert_view;                           // in the slot
  // The game is too old for its server: from now on this card alone stands there, in every scene, and nothing starts.
  void Ask_For_Update();
  bool Update_Due() const { return update_due; }

  // --- toasts
  void Show_Toast(std::string_view message);  // as long as it takes to read
  void Show_Toast(std::string_view message, float seconds);
  std::vector<std::string> Pending_Toast_Messages() const;
  void Clear_Toast_Queue();
  std::pair<float, float> scene_words;  // between these heights, from the upper edge, a scene writes where toasts come
  bool scene_reaches_up = false;        // to its header: toasts come in the header itself
  float in_game_hud_delay = 3;          // seconds for which the next toast stays

  // --- progress overlay
  std::string progress_label;  // of the next one: "One Moment…"

  // --- larger cards; false: there is nothing to show
  virtual void Show_Calendar_View() = 0;
  virtual bool Show_Daily_View() = 0;
  virtual bool Show_Arc_View(bool ignore_remote_flag = false) = 0;
  virtual void Show_Ceremony_View(int medal_level, bool offer_share, std::string_view line = "") = 0;
  virtual bool Show_Completed_View() = 0;
  virtual void Show_Share_View(int surface = 4, std::optional<Policy::ShareCards::Moment> moment = {},
                               std::optional<std::string> opener = {}) = 0;
  virtual bool Show_Jump_Ahead_View(int from_level, int landing_level, int attempts) = 0;
  virtual Ref<engine::Object> Make_Soft_Prompt_View() = 0;  // before the system asks for notifications
  virtual void Show_Replay_View() = 0;
  virtual void Show_Reminders_View() = 0;
  virtual void Show_Jj_Plus_View() = 0;
  virtual void Show_Rate_View() = 0;
  virtual void Show_Discord_View() = 0;
  virtual void Show_Custom_Color_View(std::optional<std::string> title, std::optional<std::string> button_title,
                                      bool offer_dark_view) = 0;
  virtual void Show_Custom_Zoom_View(std::optional<std::string> title, std::optional<std::string> button_title) = 0;
  virtual void Show_Light_Dark_View() = 0;
  virtual void Show_No_Internet_View() = 0;
  virtual void Show_Legends_View() = 0;  // past dailies
  virtual void Show_Announce_View(std::string_view label) = 0;
  virtual void Show_Post_Rewarded_Ad_View() = 0;

  // What the blue button of an alert does; empty where it only closes.
  virtual std::function<void()> Action_Of(std::string_view alert_name) = 0;
  virtual void Declined(std::string_view alert_name) = 0;  // by the player, in whatever way

  // --- what stands there now, "" for nothing
  Ref<QVComponent> What_Stands() const;  // the card, alert or toast that came last
  // Runs once that one has stood there long enough to be seen, not when it is gone before. Whatever remembers that
  // something was shown is written in here.
  void When_Seen(std::function<void()> seen);
  std::string Card_Name() const;
  std::string Toast_Text() const;
  float Card_Scrim() const;  // 0 … 1: how far an alert's has come, which then darkens for the cards under it too

  // --- which cards are open
  void Note_Card_Opened(Ref<engine::Object> card);
  void Note_Card_Closed(Ref<engine::Object> card);
  bool External_Card_Showing();
  bool Card_Is_Showing();     // any alert or card
  bool Modal_Card_Showing();  // the same without toasts

 protected:
  void OnEnable() override;

 private:
  struct Pending_Toast {
    std::string Message;
    float Seconds = 0;
    double Queued_At = 0;  // real seconds since the start
  };
  bool Toast_Live() const;
  void Put_Toast_In_Slot(std::string_view message, float seconds);
  void Drain_Toast_Queue_Soon();  // once the toast that leaves now is gone
  void Drain_Toast_Queue_Soon(float delay);
  void Restart_Toast_Drain();
  void Drain_Toast_Queue();

  std::vector<Pending_Toast> pending_toasts;  // oldest first, at most two
  std::string live_toast_message;
  std::vector<Ref<engine::Object>> external_cards;
  bool listens_ = false, update_due = false;
};

}  // namespace QV
