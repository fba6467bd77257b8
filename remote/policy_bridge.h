#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "engine/ref.h"

namespace QV {

class QVPreferences;

namespace Policy {
struct AppOpenPolicy;
struct BannerPolicy;
struct CorePolicy;
struct InterstitialPolicy;
struct KillSwitch;
struct LegendPolicy;
struct NotifPolicy;
struct PromoPolicy;
struct QVPolicySnapshot;
struct RewardedPolicy;
struct SharePolicy;
struct SkipPolicy;
struct StreakPolicy;
struct WallPolicy;
struct XpPolicy;
class QVPolicyStore;
class QVPolicySync;
}  // namespace Policy

// The game's one door to the policy records. The remote configuration client owns the only bridge; everyone else asks
// the static accessors, which cost next to nothing and answer null only when the state object or the client is missing.
class QVPolicyBridge {
 public:
  using Reader = engine::Ref<const QVPreferences>;

  // --- the records in force
  static const Policy::QVPolicySnapshot* SafeSnapshot(Reader state);
  // The core record, or the one chapter of it that the caller reads (policy/rules/core/).
  template <class Chapter = Policy::CorePolicy>
  static const Chapter* CoreFor(Reader state);
  static const Policy::InterstitialPolicy* InterstitialFor(Reader state);
  static const Policy::BannerPolicy* BannerFor(Reader state);
  static const Policy::AppOpenPolicy* AppOpenFor(Reader state);
  static const Policy::RewardedPolicy* RewardedFor(Reader state);
  static const Policy::WallPolicy* WallFor(Reader state);
  static const Policy::SkipPolicy* SkipFor(Reader state);
  static const Policy::PromoPolicy* PromoFor(Reader state);
  static const Policy::StreakPolicy* StreakFor(Reader state);
  static const Policy::NotifPolicy* NotifFor(Reader state);
  static const Policy::XpPolicy* XpFor(Reader state);
  static const Policy::SharePolicy* ShareFor(Reader state);
  static const Policy::LegendPolicy* LegendFor(Reader state);  // always the shipped record: nothing remote sets it
  static const Policy::KillSwitch* KillSwitchFor(Reader state);
  // From the cache alone, for what runs before the client is switched on. Reads the store: not for every frame.
  template <class Chapter = Policy::CorePolicy>
  static Chapter CoreForAssignment();

  // --- the client's side, in this order over a launch
  QVPolicyBridge();
  ~QVPolicyBridge();
  void RestoreFromCache();
  void SetRemoteDefaults();
  void ApplyFromRemote();  // the old records rule on until TakeSnapshot
  const Policy::QVPolicySnapshot& TakeSnapshot();
  std::string PolicyIdFor(std::string_view policy_key) const;  // "unknown" for any other key

  // Whoever reads a record includes that record, so that a new remote number rebuilds its readers alone.
 private:
  struct Records;
  std::unique_ptr<Records> records_;

 public:
  Policy::QVPolicyStore& Store;
  Policy::QVPolicySync& Sync;
  Policy::QVPolicySnapshot& Snapshot;
  bool DebugLogging = false;

 private:
  void Log(std::string_view message) const;
};

}  // namespace QV
