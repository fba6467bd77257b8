/*
 * Works out after how many fails a player is offered a free comeback skip and a rewarded skip.
 * Each trigger starts from a global number and replaces it with a personal or level-based one when
 * the kill switch and the player's history allow. OrderedEligibility runs both and then pushes the
 * rewarded trigger behind the free one, so callers that offer both should use it rather than the
 * single triggers.
 */
#include "ads/rules/offer_algorithms.h"

#include <algorithm>

#include "policy/rules/kill_switch.h"

namespace QV::Policy {
namespace {

constexpr int kComebackFails = 40, kRewardedFails = 90, kDayAway = 86400;

OfferAlgorithms::Verdict Personal(int trigger, const PlayerContext& context, std::string_view basis) {
  // Built on Fallback so that band and percentage are filled in the same way for both kinds of
  // verdict.
  auto verdict = OfferAlgorithms::Fallback(trigger, context, basis);
  verdict.Personalised = true;
  return verdict;
}

}  // namespace

OfferAlgorithms::Verdict OfferAlgorithms::Fallback(int global_trigger, const PlayerContext& context,
                                                   std::string_view basis) {
  return {global_trigger, false, PlayerNorms::BandFor(context), PlayerNorms::FailsVsPersonalNormPct(context),
          std::string(basis)};
}

OfferAlgorithms::Verdict OfferAlgorithms::ComebackGrantTrigger(const KillSwitch* kill_switch,
                                                               const PlayerContext& context) {
  if (kill_switch && !kill_switch->Allows(KillSwitch::AlgoComebackGrant))
    return Fallback(kComebackFails, context, "killswitched");
  const bool back = context.SecondsSinceLastSession >= kDayAway && context.DaysOnThisLevel >= 2;
  if (!context.HasPersonalHistory || !back) return Fallback(kComebackFails, context, "cold_start");
  const int norm = context.PersonalFailNorm;
  // Norms from 1 to 19 are doubled, so 7 gives 14; a norm of 25 stays at 40. The verdict counts as
  // personalised even when the number is the global one.
  return Personal(norm >= 1 && norm < kComebackFails / 2 ? 2 * norm : kComebackFails, context, "personal_norm");
}

OfferAlgorithms::Verdict OfferAlgorithms::RewardedSkipTrigger(const KillSwitch* kill_switch,
                                                              const PlayerContext& context) {
  if (kill_switch && !kill_switch->Allows(KillSwitch::AlgoRewardedSkip))
    return Fallback(kRewardedFails, context, "killswitched");
  const LevelNorm::Norm& norm = context.LevelDifficulty;
  if (!context.HasPersonalHistory || context.AdsAbandoned >= 3 || !norm.IsMeasured())
    return Fallback(kRewardedFails, context, "cold_start");
  // The level's 90th percentile can only bring the offer forward: 60 gives 60, 130 gives 90.
  return Personal(norm.FailsP90 >= 1 ? std::min(norm.FailsP90, kRewardedFails) : kRewardedFails, context, "level_norm");
}

OfferAlgorithms::Verdicts OfferAlgorithms::OrderedEligibility(const KillSwitch* kill_switch,
                                                              const PlayerContext& context) {
  Verdicts both{ComebackGrantTrigger(kill_switch, context), RewardedSkipTrigger(kill_switch, context)};
  // A tie is moved as well. With 40 for the comeback and 25 for the rewarded skip, the rewarded
  // one becomes 41.
  if (both.Rewarded.TriggerFails <= both.Comeback.TriggerFails) {
    both.Rewarded.TriggerFails = both.Comeback.TriggerFails + 1;
    both.Rewarded.Basis = "ordered";
  }
  return both;
}

}  // namespace QV::Policy
