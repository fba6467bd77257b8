#pragma once
#include <array>
#include <map>
#include <memory>

#include "base/dates.h"
#include "policy/rules/ad_policies.h"
#include "policy/rules/core_policy.h"
#include "policy/rules/kill_switch.h"
#include "policy/rules/retention_policies.h"
#include "policy/rules/wall_policies.h"

namespace QV::Policy {

// Every kind of record, in the order in which payloads are handled.
struct PolicyKind {
  std::string_view Key;
  std::unique_ptr<PolicyBase> (*Make)();  // with the shipped defaults
};
extern const std::array<PolicyKind, 13> PolicyKinds;

// The records in force at one instant.
struct QVPolicySnapshot {
  DateTime TakenUtc;
  InterstitialPolicy Interstitial;
  BannerPolicy Banner;
  AppOpenPolicy AppOpen;
  RewardedPolicy Rewarded;
  ConsentPolicy Consent;
  WallPolicy Wall;
  SkipPolicy Skip;
  PromoPolicy Promo;
  StreakPolicy Streak;
  NotifPolicy Notif;
  XpPolicy Xp;
  SharePolicy Share;
  CorePolicy Core;
  LegendPolicy Legend = {};  // as shipped: no payload sets it

  const PolicyBase* Find(std::string_view key) const;
};

// The last accepted remote record of each key. A record rules for 48 hours; after that, or while its key is switched
// off, the shipped defaults rule again. Whatever is refused leaves the record before it in force.
class QVPolicyStore {
 public:
  static constexpr int SupportedSchemaVersion = 1;
  static constexpr std::int64_t Ttl = 48 * DateTime::kHour;

  template <class Policy>
  ApplyResult Apply(std::string_view json, DateTime now_utc) {
    return Apply(std::make_unique<Policy>(), json, now_utc);
  }
  ApplyResult Apply(std::unique_ptr<PolicyBase> fresh, std::string_view json, DateTime now_utc);
  ApplyResult ApplyKillSwitch(std::string_view json);

  template <class Policy>
  const Policy& EffectiveRaw(DateTime now_utc) const {  // whatever the kill switch says
    return OrShipped(static_cast<const Policy*>(Fresh(Policy::PolicyKey, now_utc)));
  }
  template <class Policy>
  const Policy& Effective(DateTime now_utc) const {
    return CurrentKillSwitch().Allows(Policy::PolicyKey) ? EffectiveRaw<Policy>(now_utc) : OrShipped<Policy>(nullptr);
  }
  QVPolicySnapshot TakeSnapshot(DateTime now_utc) const;
  bool HasExpired(DateTime now_utc) const;  // a record that ruled until it grew too old

  const KillSwitch& CurrentKillSwitch() const { return kill_switch_; }
  const std::vector<std::string>& LastNotes() const { return notes_; }

 private:
  struct Slot {
    std::unique_ptr<PolicyBase> Committed;
    DateTime StampedUtc;
  };
  const PolicyBase* Fresh(std::string_view key, DateTime now_utc) const;

  std::map<std::string, Slot, std::less<>> slots_;
  KillSwitch kill_switch_;
  std::vector<std::string> notes_;
};

}  // namespace QV::Policy
