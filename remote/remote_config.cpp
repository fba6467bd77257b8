/*
 * Fetches the remote configuration once a launch and puts its values into force. Fetch_Remote_Data
 * starts the request, FetchComplete activates whatever the platform holds, and Activated then
 * reads the plain values, applies the policy records, assigns experiments and publishes the result
 * to analytics. The order within Activated matters, because later steps read what earlier ones
 * wrote. A few plain values and the level configuration's version are also stored, which lets the
 * next launch start with them before its own fetch answers.
 */
#include "platform/remote_config.h"

#include "ads/rules/house_apps.h"
#include "core/alert_view_manager.h"
#include "core/build_settings.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/rules/versions.h"
#include "core/stored.h"
#include "core/versioning.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "journal/rules/codes.h"
#include "platform/analytics.h"
#include "platform/services.h"
#include "policy/rules/policy_store.h"
#include "policy/rules/policy_sync.h"
#include "remote/client_step.h"
#include "remote/experiment_arms.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"

namespace QV {

using engine::Guard;

namespace {

constexpr double kHoursBetweenFetches = 12;

constexpr const char* kAdRates = "ad_rates_config_2";
constexpr Stored<std::string> kLevelConfig{"level_config_version"};

// Ties a remote key to the member that receives it. For a kept value the same key also names its
// place in the store, so renaming a key loses what earlier launches stored.
struct PlainValue {
  const char* key;
  std::string QVFirebaseManager::*field;
  bool kept = false;  // stored, and back at the next launch
};
using Client = QVFirebaseManager;
constexpr PlainValue kPlainValues[] = {
    {"ads_banners_network_pref", &Client::ads_banners_network_pref},
    {"ads_inters_network_pref", &Client::ads_inters_network_pref},
    {"log_dau_data", &Client::log_dau_data},
    {"min_version", &Client::min_version},
    {"show_discord", &Client::show_discord},
    {"discord_link", &Client::discord_link},
    {"discord_promo_strat", &Client::discord_promo_strat},
    {"promo_type", &Client::promo_type},
    {"promo_title", &Client::promo_title},
    {"promo_description", &Client::promo_description},
    {"promo_URL", &Client::promo_URL},
    {"promo_close_text", &Client::promo_close_text},
    {"promo_button_url", &Client::promo_button_url},
    {kAdRates, &Client::ad_rates_config_2, true},
    {"ad_rates_config_reset", &Client::ad_rates_config_reset},
    {"level_config_1_50", &Client::level_config_1_50, true},
    {"level_config_51_100", &Client::level_config_51_100, true},
    {"level_config_101_150", &Client::level_config_101_150, true},
};

// Picks the event for a fetch that did not succeed. Status "Failure" with reason "Throttled" gives
// "remote_config_failed_throttled"; "Failure" with a reason not listed here gives an empty name,
// and the caller then logs nothing.
std::string_view FailureEvent(const platform::FetchInfo& info) {
  if (info.status == "Pending") return "remote_config_failed_pending";
  if (info.status != "Failure") return "";
  if (info.reason == "Error") return "remote_config_failed_error";
  return info.reason == "Throttled" ? "remote_config_failed_throttled" : "";
}

void Default(std::string& value, std::string_view fallback) {
  if (value.empty()) value = fallback;
}

}  // namespace

// Touches only the rows marked as kept; the other members hold their initial values until
// Read_Plain_Values runs.
void QVFirebaseManager::Restore_Plain_Values() {
  for (const PlainValue& value : kPlainValues)
    if (value.kept) this->*value.field = Stored<std::string>(value.key).Get();
}

std::string QVFirebaseManager::Kept_Ad_Rates() { return Stored<std::string>(kAdRates).Get(); }
std::string QVFirebaseManager::Level_Config_Version() { return kLevelConfig.Get(); }

void QVFirebaseManager::Fetch_Remote_Data() {
  qvP->Debug("QVFirebaseManager - Fetch_Remote_Data");
  // The order of the two tests counts: a call that comes before firebase_ready returns without
  // using up the one fetch of the launch.
  if (!qvP->firebase_ready || std::exchange(fetching_remote_data_, true)) return;
  qvP->Debug("QVFirebaseManager - Fetching Data");
  auto& remote = *platform::Services::Get().remote_config;
  config_fetch_started_at_ = engine::Time::real_now();
  // Must be read before Fetch, which may move this time on. Report_Config_Fetch compares it with
  // the time afterwards to name the source; if reading it fails, it counts as 0.
  config_fetch_time_before_ = Guard("QVFirebaseManager.Config_Fetch_Before", std::int64_t{0},
                                    [&] { return remote.LastFetch().fetched_utc.ticks; });
  const double expiry_hours = qvP->DEBUG_MODE ? 0 : kHoursBetweenFetches;
  // The expiry is given in seconds: 12 hours make 43200. In debug mode it is 0, so that no earlier
  // fetch counts as fresh enough.
  remote.Fetch(expiry_hours * 3600, [self = Ref(this)](bool completed) {
    if (self) self->FetchComplete(completed);
  });
}

// Activates also after a failed fetch: the values of an earlier one then come into force.
void QVFirebaseManager::FetchComplete(bool completed) {
  // Only the first answer counts, so activation and its events are not repeated if the callback
  // comes again.
  if (std::exchange(fetch_answered_, true)) return;
  qvP->Debug(completed ? "QVFirebaseManager - Fetching Successful" : "QVFirebaseManager - Fetching Error");
  ClientStep(qvP, "FetchComplete", Tell::DebugLog, [&] {
    auto& remote = *platform::Services::Get().remote_config;
    const platform::FetchInfo info = remote.LastFetch();
    if (const std::string_view event = FailureEvent(info); !event.empty()) LogFirebaseAnalyticsEvent(event, event);
    remote.Activate([self = Ref(this), info] {
      if (self) self->Activated(info);
    });
  });
}

// Config_Resolved goes out while the old records still rule, and the fetch is reported before the
// new ones are applied. The snapshot must follow ApplyFromRemote, since the experiments, user
// properties and activation event after it are meant to see the new records.
void QVFirebaseManager::Activated(const platform::FetchInfo& info) {
  qvP->Debug("QVFirebaseManager - Remote data loaded: " + Policy::FormatInstant(info.fetched_utc));
  Config_Resolved(*qvP);
  Report_Config_Fetch(Policy::ConfigFetch::ResultCode(info.status, info.reason));
  Read_Plain_Values();
  Ask_For_Update();
  policy_bridge->ApplyFromRemote();
  policy_bridge->TakeSnapshot();
  // A fetch time of zero ticks skips the assignment, so no arm is drawn here without a fetch on
  // record.
  if (info.fetched_utc.ticks > 0) QVExperiments::Assign_With_First_Record(qvP);
  Publish_Policy_User_Properties();
  Log_Policy_Activation();
  // Set before the signal, so a listener that asks Records_Awaited is already told false.
  config_applied_ = true;
  Config_Applied(*qvP);
}

// Newer records may come while the service check is unanswered, or once a fetch has begun. If the
// check ends without services, no fetch begins and the answer turns false, so nobody waits for
// records that can't arrive in this launch.
bool QVFirebaseManager::Records_Awaited() const {
  const bool may_come = !services_checked_ || fetching_remote_data_;
  return may_come && !config_applied_ && policy_bridge->Store.HasExpired(engine::Clock::Utc());
}

// Names the record that ruled before this fetch: its payloads are applied later.
void QVFirebaseManager::Report_Config_Fetch(std::string_view result) {
  Guard("QVFirebaseManager.Report_Config_Fetch", [&] {
    const auto& remote = *platform::Services::Get().remote_config;
    const auto source =
        Policy::ConfigFetch::SourceCode(config_fetch_time_before_, remote.LastFetch().fetched_utc.ticks);
    // A negative start means that no fetch was started and counts as no wait. Otherwise seconds
    // become whole milliseconds: 1.25 s is sent as 1250.
    const double waited = config_fetch_started_at_ < 0 ? 0 : engine::Time::real_now() - config_fetch_started_at_;
    LogFirebaseAnalyticsEventQuad("config_fetch", {"result", result}, {"source", source},
                                  {"applied_version", policy_bridge->PolicyIdFor("ads_interstitial_v1")},
                                  {"latency_ms", static_cast<std::int64_t>(waited * 1000)});
  });
}

void QVFirebaseManager::Read_Plain_Values() {
  const auto& remote = *platform::Services::Get().remote_config;
  for (const PlainValue& value : kPlainValues) this->*value.field = remote.Text(value.key);
  Guard("QVFirebaseManager.Level_Config_Version", [&] { kLevelConfig.Set(remote.Text("level_config_version")); });
  // Done before the kept values are stored, so a reset also empties the stored ad rates, and the
  // next launch does not bring the old ones back.
  if (ad_rates_config_reset == "reset") ad_rates_config_2.clear();
  for (const PlainValue& value : kPlainValues)
    if (value.kept) Stored<std::string>(value.key).Set(this->*value.field);
  ZSecurePrefs::Save();

  Default(ads_banners_network_pref, "google");
  Default(ads_inters_network_pref, "google");
  Default(discord_promo_strat, "1");
  // Clearing a text that is no link lets the next line put the built-in invitation in its place.
  if (!Policy::HouseApps::IsLink(discord_link)) discord_link.clear();  // it is opened as it stands
  Default(discord_link, Build::kChatInvitation);
  Default(show_discord, "off");
  Default(log_dau_data, "off");
  // Only the exact text "on" switches this on.
  qvP->log_dau_data = log_dau_data == "on";
  qvP->promo_button_enabled = !promo_button_url.empty();
}

// An unreadable version never blocks play.
void QVFirebaseManager::Ask_For_Update() {
  if (min_version.empty()) return;
  try {
    const auto wanted = Policy::ParseVersion(min_version), own = Policy::ParseVersion(qvP->qv_versioning->version);
    if (!wanted || !own)
      qvP->Debug("QVFirebaseManager - unparsable version comparison: min_version='" + min_version + "'");
    else if (*own < *wanted)
      qvP->Once_Up([state = qvP] { state->qv_alert_view_manager->Ask_For_Update(); });
  } catch (const std::exception& error) {
    qvP->Debug("QVFirebaseManager - min_version check failed: " + std::string(error.what()));
  }
}

// Reads Snapshot, so it has to run after TakeSnapshot to publish the ids of the records now in
// force.
void QVFirebaseManager::Publish_Policy_User_Properties() {
  if (!qvP->firebase_ready) return;
  ClientStep(qvP, "Publish_Policy_User_Properties", Tell::Both, [this] {
    auto& analytics = *platform::Services::Get().analytics;
    const Policy::QVPolicySnapshot& records = policy_bridge->Snapshot;
    analytics.SetUserProperty("pol_inter", records.Interstitial.policy_id);
    analytics.SetUserProperty("pol_promo", records.Promo.policy_id);
    analytics.SetUserProperty("pol_skip", records.Skip.policy_id);
    analytics.SetUserProperty("pol_rewarded", records.Rewarded.policy_id);
    Publish_Install_Properties();
    qvP->Debug("QVFirebaseManager - policy user properties published");
  });
}

void QVFirebaseManager::Log_Policy_Activation() {
  // As with the fetch, the flag is set only once firebase_ready holds, so a call that comes too
  // early does not cost the launch its one event.
  if (!qvP->firebase_ready || std::exchange(policy_activation_logged_, true)) return;
  ClientStep(qvP, "Log_Policy_Activation", Tell::Both, [this] {
    platform::Services::Get().analytics->Log(
        "jj_policy_active",
        {{"pol_inter", policy_bridge->Snapshot.Interstitial.policy_id}, {"schema", std::int64_t{1}}});
    qvP->Debug("QVFirebaseManager - jj_policy_active logged");
  });
}

void QVFirebaseManager::Log_Promo_Shadow(std::string_view shadow_choice) {
  Check_QVP();
  // An empty choice sends nothing, so each event names something in "would_show".
  if (!qvP || !qvP->firebase_ready || shadow_choice.empty()) return;
  ClientStep(qvP, "Log_Promo_Shadow", Tell::Both, [&] {
    platform::Services::Get().analytics->Log(
        "promo_shadow", {{"would_show", std::string(shadow_choice)}, {"passed", qvP->level_passed ? "true" : "false"}});
  });
}

bool QVFirebaseManager::Check_JSON_Valid(std::string_view text) { return Policy::IsJsonObject(text); }

}  // namespace QV
