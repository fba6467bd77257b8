/*
 * Sets the defaults for share cards, for offers after a pass and for the asks tied to streaks and
 * anniversaries. The numbers are bounded in CorePolicy::Fields, and the list of streak days is
 * filtered in CorePolicy::Repair.
 */
#pragma once
#include <vector>

#include "policy/rules/shipped.h"

namespace QV::Policy {

// The pictures that players share, and when a pass, a streak or an anniversary asks for it.
struct SharingCore {
  bool share_cards = true;
  int share_card_min_tries = 20;
  bool share_card_time_line = true;
  bool share_card_refined = true;
  bool share_card_level_green = true;
  bool share_card_v2_enabled = true;
  int share_card_v2_percent = 50;
  bool share_card_first_wall_invite = false;
  bool pass_share_enabled = true;
  int pass_share_min_tries = 20;
  float pass_share_extra_seconds = 2;
  int pass_share_max_offers = 12;
  bool pass_share_plain_banner = true;
  bool tenure_share_enabled = true;
  int tenure_share_percent = 50;
  // Days outside 1 to 3650 are dropped without a note, so {0, 7, 30} becomes {7, 30}.
  std::vector<int> tenure_share_streak_days{7, 30, 100, 365};
  int tenure_share_streak_max_asks = 4;
  int tenure_share_anniversary_max_asks = 10;
  int tenure_share_window_days = 7;
  int tenure_share_min_days_between = 7;
  bool share_card_real_board = true;
  bool share_card_near_miss = true;
  int share_card_near_miss_left = 2;
};

}  // namespace QV::Policy
