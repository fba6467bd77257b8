/*
 * Counts rewarded ads towards a free skip and hands out the skip. The count of ads watched is what
 * lasts; free_skip_ads holds the ads still to go and is worked out again when the required number
 * changes. A reward first brings these into line, then adds one ad and saves either the progress
 * or the skip.
 */
#include <algorithm>

#include "ads/google_ads_manager.h"
#include "ads/rules/skip_cluster.h"
#include "base/date_stamps.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "core/today.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "journal/journey_funnel.h"
#include "policy/rules/wall_policies.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"

namespace QV {

using Policy::SkipCluster, Policy::SkipPolicy;

// Zero also means no answer: a missing policy, an exception and a number below 1 all lead to the
// default. Larger numbers are cut to the maximum.
int QVGoogleAdsManager::Rewarded_Ads_Required() const {
  int required = 0;
  try {
    if (const SkipPolicy* skips = QVPolicyBridge::SkipFor(qvP)) required = skips->rewarded_ads_required;
  } catch (const std::exception&) {  // the shipped number stands in
  }
  return required < 1 ? SkipPolicy().rewarded_ads_required : std::min(required, SkipPolicy::RewardedAdsMax);
}

int QVGoogleAdsManager::Free_Skip_Ads_Watched() const {
  return engine::Guard("QVGoogleAdsManager.Free_Skip_Ads_Watched", 0, [&] {
    if (ZSecurePrefs::HasKey("free_skip_ads_watched"))
      return std::max(0, ZSecurePrefs::GetInt("free_skip_ads_watched"));
    // Older versions stored the ads still to watch.
    const int watched = SkipCluster::WatchedFromLegacy(ZSecurePrefs::GetInt("free_skip_ads_basis"), qvP->free_skip_ads);
    // Once this key exists the conversion isn't run again, so later changes to the old values
    // can't alter the count.
    ZSecurePrefs::SetInt("free_skip_ads_watched", watched);
    ZSecurePrefs::Save();
    return watched;
  });
}

void QVGoogleAdsManager::Rebaseline_Free_Skip_Ads() {
  engine::Guard("QVGoogleAdsManager.Rebaseline_Free_Skip_Ads", [&] {
    const int required = Rewarded_Ads_Required();
    // The watched count must be read before the basis is overwritten, because the conversion from
    // the older form still needs the old basis and the old remainder.
    const int remaining = SkipCluster::RemainingFor(Free_Skip_Ads_Watched(), required);
    if (ZSecurePrefs::GetInt("free_skip_ads_basis") == required && qvP->free_skip_ads == remaining) return;
    ZSecurePrefs::SetInt("free_skip_ads_basis", required);
    qvP->Keep(&QVPreferences::free_skip_ads, remaining);
  });
}

int QVGoogleAdsManager::Rewarded_Skips_Today() {
  // A count from another day reads as 0 without being rewritten; the next earned skip replaces it.
  const bool today = ZSecurePrefs::GetString("rewarded_skip_day") == Today();
  return today ? ZSecurePrefs::GetInt("rewarded_skips_today") : 0;
}

std::string QVGoogleAdsManager::Grant_Rewarded_Skip_Credit() {
  const auto log = [this](const char* event) {
    if (qvP->qv_firebase_manager) qvP->qv_firebase_manager->LogFirebaseAnalyticsEvent(event, event);
  };
  log("rewarded_reward_earned");
  Rebaseline_Free_Skip_Ads();
  const int required = Rewarded_Ads_Required(), watched = Free_Skip_Ads_Watched() + 1;
  const bool earned = SkipCluster::Earned(watched, required);
  // With 3 ads required, an earned skip sets free_skip_ads back to 3 and the watched count to 0,
  // so the next round starts afresh.
  qvP->free_skip_ads = earned ? required : SkipCluster::RemainingFor(watched, required);
  ZSecurePrefs::SetInt("free_skip_ads_watched", earned ? 0 : watched);
  qvP->Keep(&QVPreferences::free_skip_ads);
  if (earned) {
    qvP->Keep(&QVPreferences::skip_level_count, qvP->skip_level_count + 1);
    ZSecurePrefs::SetString("user_used_ads_to_skip", "true");
    // The count is read while the stored day is still the old one. With 4 skips yesterday, today's
    // first gives 1; storing the day first would make it 5.
    ZSecurePrefs::SetInt("rewarded_skips_today", Rewarded_Skips_Today() + 1);
    ZSecurePrefs::SetString("rewarded_skip_day", Today());
    QVJourneyFunnel::Offer_Taken(qvP, "rewarded_skip");
    log("rewarded_skip_earned");
  }
  ZSecurePrefs::Save();
  return earned ? "You Earned 1x Skip!" : SkipCluster::RewardedProgressToast(qvP->free_skip_ads, required);
}

}  // namespace QV
