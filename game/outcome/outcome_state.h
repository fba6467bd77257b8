#pragma once
#include <limits>
#include <string>

#include "engine/deferred.h"
#include "engine/draw.h"
#include "engine/text.h"

namespace QV {

class Highlight_Overlap;

// How the end of an attempt is being staged: fields of the game's controller that only game/outcome/ writes.
struct OutcomeState {
  // --- what a contact hands over to the fail
  bool fail_is_collision = false, close_shot_fail = false;
  bool forgiven_this_shot = false, sticky_last_shot_this_shot = false;
  int forgiven_this_attempt = 0;
  float last_overlap_severity = 1;

  // --- the fail's staging
  float fail_wait = 2;
  double fail_started_at = -1, fail_cut_due_at = -1, fail_cut_remaining = -1, overlap_flash_impact_at = -1;
  engine::DelayId fail_cut_id = -1;
  int best_remaining_this_level = std::numeric_limits<int>::max(), best_remaining_level = -1;
  float shake_frequency_authored = -1, shake_amplitude_authored = -1;
  int continue_bought_shot_dots = -1;
  bool showing_retry_screen = false, continue_offer_pending = false;

  // --- the pass's staging
  double pass_started_at = -1;
  engine::DelayId pass_exit_id = -1;
  bool showing_end_of_game_share = false, showing_end_of_game_share_complete = false;
  bool user_touching_go_to_menu = false, user_touching_go_to_game = false;

  float centre_label_2_home_size = -1;
  std::string level_message_rc;
  int intro_welcome_stage = 1;
};

}  // namespace QV
