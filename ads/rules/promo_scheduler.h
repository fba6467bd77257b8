#pragma once
#include <span>
#include <string>
#include <string_view>

#include "policy/rules/player_context.h"

namespace QV::Policy {

struct KillSwitch;
struct PromoEntry;
struct PromoPolicy;

struct PromoCandidate {
  std::string name;
  int counter = 0;  // arrivals since it was last shown
  bool eligible = false;
  int dismissals = 0;  // times shown and not acted on
  int shows_lifetime = 0;
};

struct PromoBudgetState {
  int attempts_since_last_promo = 0;
  int shown_this_session = 0;
  int shown_today = 0;
};

// The player on coming to the menu. The kill switch and the context may be absent.
struct PromoMoment {
  bool level_passed = false, level_failed = false;
  int current_level = 0, days_played = 0;
  const KillSwitch* kill_switch = nullptr;
  const PlayerContext* context = nullptr;
};

// Picks at most one of the game's own promotions.
struct PromoScheduler {
  static bool BypassAllows(int dismissals);  // for promotions shown outside the scoring
  static bool BudgetAllows(const PromoPolicy* policy, const PromoBudgetState* state);
  static int EffectiveMinLevel(const PromoEntry* entry);
  static bool IsInLifecycleWindow(const PromoEntry* entry, int current_level, int days_played);
  static float ScoreFor(const PromoPolicy* policy, const PromoCandidate& candidate, const PromoMoment& now);
  static float WeightFor(const PromoEntry* entry, const KillSwitch* kill_switch, const PlayerContext* context);
  // The chosen name; empty for none.
  static std::string SelectPromo(const PromoPolicy* policy, const PromoBudgetState* state,
                                 std::span<const PromoCandidate> candidates, const PromoMoment& now);
};

struct DecisionAlgorithms {
  struct Choice {
    bool Eligible = false;
    int Value = 0;
    std::string Basis;  // "measured", "cold_start", "killswitched" or "not_eligible"
  };

  static bool RanksPromo(std::string_view name);
  static Choice PromoValue(const KillSwitch* kill_switch, const PlayerContext& context, std::string_view name);
  // The hour of the daily reminder; the observed hour is below 0 when none is known.
  static Choice ReminderHour(const KillSwitch* kill_switch, const PlayerContext& context, int observed_peak_hour,
                             int stamped_hour);
  static Choice No(std::string_view basis);
  static int Clamp100(int value);  // asleep
};

}  // namespace QV::Policy
