#pragma once
#include <string>
#include <string_view>

#include "policy/rules/player_norms.h"

namespace QV::Policy {

struct KillSwitch;

// After how many fails on a level a skip is offered to this player.
struct OfferAlgorithms {
  struct Verdict {
    int TriggerFails = 0;
    bool Personalised = false;  // from the player's or the level's own numbers
    PlayerNorms::LevelBand Band = PlayerNorms::LevelBand::Unknown;
    int PctOfPersonalNorm = 0;
    std::string Basis;  // "cold_start", "personal_norm", "level_norm", "killswitched" or "ordered"
  };
  struct Verdicts {
    Verdict Comeback, Rewarded;
  };

  static Verdict Fallback(int global_trigger, const PlayerContext& context, std::string_view basis);
  static Verdict ComebackGrantTrigger(const KillSwitch* kill_switch, const PlayerContext& context);
  static Verdict RewardedSkipTrigger(const KillSwitch* kill_switch, const PlayerContext& context);
  // Both; the free skip of a returning player always falls due before the rewarded one.
  static Verdicts OrderedEligibility(const KillSwitch* kill_switch, const PlayerContext& context);
};

}  // namespace QV::Policy
