#pragma once
#include <string>

namespace QV::Policy {

// The ways past a failed level that the fail screen offers, and the progress of a skip earned with rewarded ads.
struct SkipCluster {
  enum class Option { None, UseHeld, Rewarded };
  struct Pair {  // None only after the real options
    Option First = Option::None, Second = Option::None;

    bool Has(Option option) const { return option != Option::None && (First == option || Second == option); }
    bool operator==(const Pair&) const = default;
  };

  static Pair Of(Option a, Option b);
  static Pair Choose(bool holds_skip, bool rewarded_available);

  static float WidthFor(int count);
  static float SlotX(int index, int count);  // asleep
  // Half-way between hero and row; the fallback when they meet or one is not known (no number).
  static float CentreBetween(float hero_bottom_y, float row_top_y, float fallback_y);

  static std::string AdsLeftBadge(int ads_remaining);
  static std::string RewardedCopy(int ads_remaining, int ads_required);  // asleep
  static std::string RewardedProgressToast(int ads_remaining, int ads_required);
  static bool RewardedInProgress(int ads_remaining, int ads_required);
  static int RemainingFor(int watched, int required);
  static bool Earned(int watched, int required);
  static int WatchedFromLegacy(int basis, int remaining);  // older versions stored the ads still to watch
};

}  // namespace QV::Policy
