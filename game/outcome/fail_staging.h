#pragma once
#include <limits>

#include "game/outcome/outcome.h"

namespace QV {

namespace Policy {
struct FailCore;
}

// How a fail is felt and held, until the cut that leaves the board: near_miss.cpp judges it and forgives some, fail.cpp
// plays its steps, fail_cut.cpp leaves, feedback.cpp has what is felt. Moments are game time, -1 for none.
class FailStaging final : public OutcomePart {
 public:
  static constexpr float ShakeDuration = 0.4f;  // seconds

  // --- what was just failed by
  Failure what;
  bool forgiven_this_shot = false;                                      // it comes back, in place of the fail
  bool sticky_last_shot_this_shot = false, sticky_retry_label = false;  // because the player is stuck
  int forgiven_this_attempt = 0;

  void Judge(const Failure& failure);  // marks it, and decides whether it is forgiven
  void Grant_Last_Shot();
  void Begin();
  void Clear();  // the level goes on

  // --- the cut. One is pending at a time.
  double fail_started_at = -1, fail_cut_due_at = -1, fail_cut_remaining = -1;
  engine::DelayId fail_cut_id = -1;
  bool fail_offer_shown = false;
  void Schedule_Fail_Cut(float delay);
  void Pause_Fail_Cut();  // while an ad is watched
  void Resume_Fail_Cut();
  bool Fail_Tap_To_Skip();
  void Decline_Cuts_Now(bool declined);
  void Bank_Fail_Before_Game_Reload();
  void Bank_When_Left();  // who closes the game on a failed board may not come back to it

  // --- how close it came, and what the player feels
  float Feedback_Closeness(bool close_shot_fail);  // records too: a new best counts once
  float Feedback_Impact_Beat(bool close_shot_fail);
  float Feedback_Fail_Delay_Scale();
  int Feedback_Fail_Pulses(bool close_shot_fail);
  bool Fail_Record_Moment();
  int best_remaining_this_level = std::numeric_limits<int>::max(), best_remaining_level = -1;

  // --- what the fail's steps are made of
  void Pulse_Fail_Red(int pulses);
  engine::Routine Shake();
  void Show_Wall_Mode_Feedback(bool close_shot_fail);
  void Focus_Time_Out_Card(float delay, float travel);
  bool Iso_Spin_Applies(const Policy::FailCore* policy, bool collided);
  void Iso_Fail_Spin(const Policy::FailCore* policy, float taper);
  float zoom_target_authored = -1;
  bool jump_retry = false;  // a failed jump ahead that may be tried again

 protected:
  void OnPause(bool paused) override {
    if (paused) Bank_When_Left();
  }
  void OnQuit() override { Bank_When_Left(); }

 private:
  void Mark_Overlap();
  void Forgive();
  void Fail_Cut_Now();
  void Leave_Failed_Board();
  bool Auto_Restart_L30_On();
  void Restart_Through_Interstitial_Gate();
  void Log_Fail_Usage();

  float shake_amplitude_authored = -1;
};

}  // namespace QV
