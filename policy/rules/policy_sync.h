#pragma once
#include <functional>

#include "policy/rules/policy_store.h"

namespace QV::Policy {

// Moves payloads into the store: from the cache at start-up, from the configuration service after each fetch. Storage
// and service are reached only through the callbacks; one that fails costs a log line and that key alone.
class QVPolicySync {
 public:
  static constexpr std::string_view CachePrefix = "pol_v2_", StampSuffix = "_ts";

  // The profile sync reports the policy ids in this order: wire order, extras, late policies.
  static constexpr std::array<std::string_view, 12> ProfileWireOrder = {
      "ads_interstitial_v1", "ads_banner_v1",  "ads_app_open_v1", "ads_rewarded_v1",
      "wall_mode_v1",        "iap_skip_v1",    "promo_policy_v1", "retention_streak_v1",
      "retention_notif_v1",  "ads_consent_v1", "xp_v1",           "share_v1"};
  static constexpr std::array<std::string_view, 1> ProfileWireExtras = {"level_config"};
  static constexpr std::array<std::string_view, 1> ProfileWireLatePolicies = {"core_v1"};

  using ReadText = std::function<std::optional<std::string>(const std::string& key)>;
  ReadText ReadCache;
  ReadText ReadRemote;
  std::function<void(const std::string& key, const std::string& text)> WriteCache;

  explicit QVPolicySync(QVPolicyStore& store) : store_(store) {}

  void RestoreFromCache();
  void ApplyFromRemote(DateTime now_utc);
  const std::vector<std::string>& LastLog() const { return log_; }  // of the last restore or apply

  static DateTime ParseStamp(std::string_view text);  // unreadable: the earliest instant, so the record has expired

 private:
  std::string Read(const ReadText& read, std::string_view source, const std::string& key);
  void Write(const std::string& key, const std::string& text);

  QVPolicyStore& store_;
  std::vector<std::string> log_;
};

}  // namespace QV::Policy
