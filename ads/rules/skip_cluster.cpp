/*
 * Supplies the choices, layout numbers and wording for skipping a failed level, and the arithmetic
 * of ads watched towards a skip. All of it is computed from the arguments alone.
 */
#include "ads/rules/skip_cluster.h"

#include <algorithm>

#include "base/numbers.h"

namespace QV::Policy {

// Of(None, Rewarded) becomes {Rewarded, None}, which keeps None at the end.
SkipCluster::Pair SkipCluster::Of(Option a, Option b) { return a != Option::None ? Pair{a, b} : Pair{b, Option::None}; }

SkipCluster::Pair SkipCluster::Choose(bool holds_skip, bool rewarded_available) {
  // A skip already held comes before an ad, and the two are not offered together.
  return {holds_skip ? Option::UseHeld : rewarded_available ? Option::Rewarded : Option::None, Option::None};
}

float SkipCluster::WidthFor(int count) { return count < 2 ? 720 : 550; }
float SkipCluster::SlotX(int index, int count) { return count < 2 ? 0 : index == 0 ? -300 : 300; }

float SkipCluster::CentreBetween(float hero_bottom_y, float row_top_y, float fallback_y) {
  return hero_bottom_y > row_top_y ? (hero_bottom_y + row_top_y) * 0.5f : fallback_y;
}

std::string SkipCluster::AdsLeftBadge(int ads_remaining) { return Text(std::clamp(ads_remaining, 1, 99)); }
std::string SkipCluster::RewardedCopy(int /*ads_remaining*/, int /*ads_required*/) { return "WATCH ADS TO SKIP"; }

std::string SkipCluster::RewardedProgressToast(int ads_remaining, int ads_required) {
  // With 2 of 5 left it reads "Ad 3 of 5 Watched!" and "2 More"; the count is dropped when left is
  // not below the total.
  const int left = std::max(1, ads_remaining);
  const std::string count = left < ads_required ? Text(ads_required - left) + " of " + Text(ads_required) + " " : "";
  return "Ad " + count + "Watched!\n" + Text(left) + " More to Unlock a Skip";
}

bool SkipCluster::RewardedInProgress(int ads_remaining, int ads_required) {
  return ads_remaining > 0 && ads_remaining < ads_required;
}

// Stays at 1 even when enough ads were watched, so completion has to be read from Earned.
int SkipCluster::RemainingFor(int watched, int required) { return required < 1 ? 1 : std::max(1, required - watched); }
bool SkipCluster::Earned(int watched, int required) { return required > 0 && watched >= required; }

int SkipCluster::WatchedFromLegacy(int basis, int remaining) {
  // Basis 5 with 2 remaining gives 3 watched; 7 remaining does not fit the basis and gives 0.
  return basis < 1 || remaining > basis ? 0 : basis - std::max(0, remaining);
}

}  // namespace QV::Policy
