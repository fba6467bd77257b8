/*
 * Keeps the player's balance of skips and decides when another is added. Return visits, midnight
 * play and watched ads each check their own condition and then go through Give, while Use takes
 * one away. The balance and the ads still to watch live in the preferences; the marks that stop
 * repeat grants and the count of watched ads are separate stored values. Watched ads are the
 * leading count, and Rebaseline_Ads derives the remaining ones from it before they are relied on.
 */
#include "progress/skips.h"

#include <algorithm>

#include "ads/rules/skip_cluster.h"
#include "base/numbers.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/stored.h"
#include "core/today.h"
#include "engine/guard.h"
#include "journal/journey_funnel.h"
#include "policy/rules/core/midnight.h"
#include "policy/rules/policy_decisions.h"
#include "policy/rules/wall_policies.h"
#include "progress/midnight.h"
#include "progress/rules/midnight.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using engine::Guard;
using Policy::SkipCluster, Policy::SkipPolicy, Policy::Text;
using State = QVSkips::State;

// The skips held are skip_level_count of the state, the ads still to watch for the next one free_skip_ads.
constexpr Stored<int> kUsed{"levels_skipped_total"};
// Each holds just the latest level that got such a skip, not a history.
constexpr Stored<int> kReturnLevel{"last_return_grant_level"}, kMidnightLevel{"midnight_free_skip_level"};
constexpr Stored<int> kAdsWatched{"free_skip_ads_watched"};
constexpr Stored<int> kAdsBasis{"free_skip_ads_basis"};  // the ads a skip took when that was counted
// The day says which date kRewardedToday belongs to. Without a match that count is stale and reads
// as 0.
constexpr Stored<std::string> kRewardedDay{"rewarded_skip_day"}, kEverRewarded{"user_used_ads_to_skip"};
constexpr Stored<int> kRewardedToday{"rewarded_skips_today"};

int Ads_Watched(State state) {
  // A read can write: the first call without a stored count converts the old value, and later
  // calls find the key.
  if (kAdsWatched.Has()) return std::max(0, kAdsWatched.Get());
  // Older versions stored the ads still to watch.
  kAdsWatched.Set(SkipCluster::WatchedFromLegacy(kAdsBasis.Get(), state->free_skip_ads));
  return kAdsWatched.Get();
}

// After the number of ads for a skip has changed.
void Rebaseline_Ads(State state) {
  Guard("QVSkips.Rebaseline_Ads", [&] {
    const int required = QVSkips::Rewarded_Ads_Required(state);
    // Ads_Watched must run before kAdsBasis changes below, because converting an old count needs
    // the number of ads that applied when it was saved.
    const int remaining = SkipCluster::RemainingFor(Ads_Watched(state), required);
    // Leaves without writing when both stored values already agree with the current requirement.
    if (kAdsBasis.Get() == required && state->free_skip_ads == remaining) return;
    kAdsBasis.Set(required);
    state->Keep(&QVPreferences::free_skip_ads, remaining);
  });
}

void Give_Rewarded(State state) {
  kEverRewarded.Set("true");
  // The count has to be read before the day is set. After 3 skips yesterday this gives 1; with the
  // two lines swapped the old 3 would pass for today's and give 4.
  kRewardedToday.Set(QVSkips::Rewarded_Skips_Today() + 1);
  kRewardedDay.Set(Today());
  QVSkips::Give(state);
  QVJourneyFunnel::Offer_Taken(state, "rewarded_skip");
}

}  // namespace

void QVSkips::Give(State state) { state->Keep(&QVPreferences::skip_level_count, state->skip_level_count + 1); }

bool QVSkips::Use(State state) {
  // Refusing here keeps the balance from going below zero and leaves the total of used skips
  // untouched.
  if (state->skip_level_count < 1) return false;
  kUsed.Raise();
  state->Keep(&QVPreferences::skip_level_count, state->skip_level_count - 1);
  return true;
}

bool QVSkips::Can_Help(State state) { return state->skip_level_count > 0 && state->fail_count > 0; }

int QVSkips::Used() { return kUsed.Get(); }

bool QVSkips::Give_For_Return(State state, int trigger_fails) {
  const int level = state->current_level;
  if (!Policy::PolicyDecisions::ShouldGrantReturnSkip(QVPolicyBridge::StreakFor(state), level, state->fail_count,
                                                      kReturnLevel.Get(), trigger_fails, false))
    return false;
  // The level is marked only after the rule has agreed, so a refusal leaves no trace and can be
  // asked again.
  kReturnLevel.Set(level);
  Give(state);
  return true;
}

bool QVSkips::Given_For_Return(int level) { return kReturnLevel.Get() == level; }

void QVSkips::Give_At_Midnight(State state) {
  Guard("QVSkips.Give_At_Midnight", [&] {
    if (!QVMidnight::On(state)) return;
    // Without a policy record the threshold comes from the shipped defaults.
    const int threshold =
        Policy::OrShipped(QVPolicyBridge::CoreFor<Policy::MidnightCore>(state)).midnight_free_skip_fails;
    const int level = state->current_level, fails = state->fail_count;
    if (!Policy::MidnightThunder::FreeSkipDue(threshold, fails, level, kMidnightLevel.Get())) return;
    // The mark is what the next FreeSkipDue call receives as the level already served.
    kMidnightLevel.Set(level);
    Give(state);
    QVTestLog::Line("MIDNIGHT", "free skip on L" + Text(level) + " at " + Text(fails) + " fails");
  });
}

int QVSkips::Rewarded_Ads_Required(State state) {
  const SkipPolicy* skips = QVPolicyBridge::SkipFor(state);
  const int required = skips ? skips->rewarded_ads_required : 0;
  // A missing record or a number below 1 falls back to the default, and a larger one is capped, so
  // a bad setting cannot make a skip free or out of reach.
  return required < 1 ? SkipPolicy().rewarded_ads_required : std::min(required, SkipPolicy::RewardedAdsMax);
}

bool QVSkips::Rewarded_In_Progress(State state) {
  // A changed requirement would leave free_skip_ads out of step, so it is refreshed before the
  // comparison.
  Rebaseline_Ads(state);
  return SkipCluster::RewardedInProgress(state->free_skip_ads, Rewarded_Ads_Required(state));
}

int QVSkips::Rewarded_Skips_Today() { return kRewardedDay.Get() == Today() ? kRewardedToday.Get() : 0; }

std::string QVSkips::Grant_Rewarded_Skip_Credit(State state) {
  const auto log = [&](const char* event) {
    // Without a manager the events are dropped, but the credit still counts.
    if (state->qv_firebase_manager) state->qv_firebase_manager->LogFirebaseAnalyticsEvent(event, event);
  };
  log("rewarded_reward_earned");
  // Brings old or outdated counts in line first, so that the ad just watched is added to a valid
  // number.
  Rebaseline_Ads(state);
  const int required = Rewarded_Ads_Required(state), watched = Ads_Watched(state) + 1;
  const bool earned = SkipCluster::Earned(watched, required);
  // Earning starts the next round at once: no ads watched and the full number still to go.
  kAdsWatched.Set(earned ? 0 : watched);
  state->Keep(&QVPreferences::free_skip_ads, earned ? required : SkipCluster::RemainingFor(watched, required));
  if (earned) {
    Give_Rewarded(state);
    log("rewarded_skip_earned");
  }
  // The text reads free_skip_ads after the update above, so it already includes this ad.
  return earned ? "You Earned 1x Skip!" : SkipCluster::RewardedProgressToast(state->free_skip_ads, required);
}

}  // namespace QV
