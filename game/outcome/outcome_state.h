#pragma once
#include <limits>
#include <optional>
#include <string>

#include "engine/object.h"
#include "engine/routine.h"

namespace QV {

// How the end of an attempt is being staged: fields of the game's controller that only game/outcome/ writes. Moments
// are game time, -1 for none.
struct OutcomeState {
  static constexpr float ShakeDuration = 0.4f;  // seconds

  // --- what a contact hands over to the fail
  bool fail_is_collision = false, close_shot_fail = false;
  bool forgiven_this_shot = false, sticky_last_shot_this_shot = false;
  int forgiven_this_attempt = 0;
  float last_overlap_severity = 1;

  // --- the fail's staging. One cut or one exit is pending at a time, and CancelAll does not reach them.
  double fail_started_at = -1, fail_cut_due_at = -1, fail_cut_remaining = -1, overlap_flash_impact_at = -1;
  engine::DelayId fail_cut_id = -1;
  engine::Ref<engine::Object> outcome_calls;  // owns those calls
  engine::RoutineId overlap_flash_routine;
  int best_remaining_this_level = std::numeric_limits<int>::max(), best_remaining_level = -1;
  float shake_amplitude_authored = -1;
  float zoom_target_authored = -1;
  bool jump_retry = false;          // a failed jump ahead that may be tried again
  bool sticky_retry_label = false;  // this retry was given to a player who is stuck
  bool showing_retry_screen = false, continue_offer_pending = false, fail_offer_shown = false;

  // --- the pass's staging
  double pass_started_at = -1;
  float pass_exit_seconds = 0;
  engine::DelayId pass_exit_id = -1;
  bool pass_counts_for_streak = false;  // skipping this pass shortens later ones
  bool pass_share_offered = false;
  bool showing_end_of_game_share = false, showing_end_of_game_share_complete = false;
  bool user_touching_go_to_menu = false, user_touching_go_to_game = false;

  // --- the hub's words and the cards
  std::optional<std::string> word_before_verdict;
  float centre_label_2_home_size = -1;
  std::optional<engine::Vec3> centre_label_home;
  struct Framing {
    engine::Vec2 at;
    engine::Vec3 scale;
  };
  std::optional<Framing> time_card_home;
  bool jj2_own_card = false;  // the card being put up is the sequence's own: shown as it stands
  engine::DelayId card_removal_id = -1;
};

}  // namespace QV
