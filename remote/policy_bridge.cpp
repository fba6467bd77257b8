/*
 * Holds the policy records in force and hands them out as pointers. Values move one way: Sync
 * brings JSON from the cache or the remote configuration into Store, and TakeSnapshot copies what
 * Store rules effective into Snapshot, where the static accessors look. Applying remote records
 * therefore changes nothing in Snapshot until TakeSnapshot runs. The steps of the client catch
 * their own exceptions and log them, while CoreForAssignment works without a bridge, from the
 * cache alone.
 */
#include "remote/policy_bridge.h"

#include "base/numbers.h"
#include "core/preferences.h"
#include "core/stored.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "platform/remote_config.h"
#include "platform/services.h"
#include "policy/rules/ad_policies.h"
#include "policy/rules/core_policy.h"
#include "policy/rules/kill_switch.h"
#include "policy/rules/policy_sync.h"
#include "policy/rules/retention_policies.h"
#include "policy/rules/wall_policies.h"
#include "remote/firebase_manager.h"

namespace QV {

using namespace Policy;

namespace {

// Walks from the state to its client to the bridge, and gives null as soon as one of them is
// missing. Callers of the accessors must therefore test for null.
const QVPolicyBridge* BridgeOf(const QVPolicyBridge::Reader& state) {
  const QVPreferences* prefs = state.get();
  const QVFirebaseManager* client = prefs ? prefs->qv_firebase_manager.get() : nullptr;
  return client ? client->policy_bridge.get() : nullptr;
}

// The result points into the live Snapshot and is no copy: after the next TakeSnapshot the same
// pointer shows the new numbers.
template <class Record>
const Record* Find(const QVPolicyBridge::Reader& state, Record QVPolicySnapshot::*field) {
  const QVPolicyBridge* bridge = BridgeOf(state);
  return bridge ? &(bridge->Snapshot.*field) : nullptr;
}

// Tells a key that was never stored (nullopt) from one stored with an empty text.
std::optional<std::string> ReadPref(const std::string& key) {
  const Stored<std::string> kept(key);
  return kept.Has() ? std::optional(kept.Get()) : std::nullopt;
}

// An empty value is dropped, so it can't wipe what an earlier write left under the key.
void WritePref(const std::string& key, const std::string& value) {
  if (!value.empty()) Stored<std::string>(key).Set(value);
}

// Runs one step of the client; a failure is a warning and leaves the records as they were.
template <class Step>
void Warned(std::string_view name, Step&& step) {
  try {
    step();
  } catch (const std::exception& error) {
    engine::Log("QVPolicyBridge - " + std::string(name) + " failed: " + error.what());
  }
}

}  // namespace

// Sync is built on Store, so Store must stay declared before it: members are constructed in the
// order of declaration.
struct QVPolicyBridge::Records {
  QVPolicyStore Store;
  QVPolicySync Sync{Store};
  QVPolicySnapshot Snapshot;
};

const QVPolicySnapshot* QVPolicyBridge::SafeSnapshot(Reader state) {
  const QVPolicyBridge* bridge = BridgeOf(state);
  return bridge ? &bridge->Snapshot : nullptr;
}

template <class Chapter>
const Chapter* QVPolicyBridge::CoreFor(Reader s) {
  return Find(s, &QVPolicySnapshot::Core);
}

// The body of CoreFor is visible in this source alone, so each chapter that other sources ask for
// needs its line here. Without it their call compiles but does not link.
#define CHAPTER(Name) template const Name* QVPolicyBridge::CoreFor<Name>(Reader)
CHAPTER(CorePolicy);
CHAPTER(ExperimentsCore);
CHAPTER(FailCore);
CHAPTER(FeelCore);
CHAPTER(HouseAdsCore);
CHAPTER(HouseAppsCore);
CHAPTER(JumpAheadCore);
CHAPTER(LaunchCore);
CHAPTER(MechanicsCore);
CHAPTER(MediationCore);
CHAPTER(MidnightCore);
CHAPTER(PassCore);
CHAPTER(PhoenixCore);
CHAPTER(PlayCore);
CHAPTER(RemindersCore);
CHAPTER(RoundsCore);
CHAPTER(SharePhrasesCore);
CHAPTER(SharingCore);
CHAPTER(StickyCore);
CHAPTER(SurfacesCore);
#undef CHAPTER

const InterstitialPolicy* QVPolicyBridge::InterstitialFor(Reader s) { return Find(s, &QVPolicySnapshot::Interstitial); }
const BannerPolicy* QVPolicyBridge::BannerFor(Reader s) { return Find(s, &QVPolicySnapshot::Banner); }
const AppOpenPolicy* QVPolicyBridge::AppOpenFor(Reader s) { return Find(s, &QVPolicySnapshot::AppOpen); }
const RewardedPolicy* QVPolicyBridge::RewardedFor(Reader s) { return Find(s, &QVPolicySnapshot::Rewarded); }
const WallPolicy* QVPolicyBridge::WallFor(Reader s) { return Find(s, &QVPolicySnapshot::Wall); }
const SkipPolicy* QVPolicyBridge::SkipFor(Reader s) { return Find(s, &QVPolicySnapshot::Skip); }
const PromoPolicy* QVPolicyBridge::PromoFor(Reader s) { return Find(s, &QVPolicySnapshot::Promo); }
const StreakPolicy* QVPolicyBridge::StreakFor(Reader s) { return Find(s, &QVPolicySnapshot::Streak); }
const NotifPolicy* QVPolicyBridge::NotifFor(Reader s) { return Find(s, &QVPolicySnapshot::Notif); }
const XpPolicy* QVPolicyBridge::XpFor(Reader s) { return Find(s, &QVPolicySnapshot::Xp); }
const SharePolicy* QVPolicyBridge::ShareFor(Reader s) { return Find(s, &QVPolicySnapshot::Share); }
const LegendPolicy* QVPolicyBridge::LegendFor(Reader s) { return Find(s, &QVPolicySnapshot::Legend); }

// Read from Store and not from Snapshot, so the kill switch does not wait for the next
// TakeSnapshot as the other records do.
const KillSwitch* QVPolicyBridge::KillSwitchFor(Reader state) {
  const QVPolicyBridge* bridge = BridgeOf(state);
  return bridge ? &bridge->Store.CurrentKillSwitch() : nullptr;
}

// Builds a store of its own from the cached JSON, kill switch first, then the core record with its
// stored stamp. Keys with nothing cached are skipped, which leaves the store's own defaults for
// them. The result is a copy, cut down to the chapter asked for; if anything in here fails, it is
// a default Chapter.
template <class Chapter>
Chapter QVPolicyBridge::CoreForAssignment() {
  return engine::Guard("QVPolicyBridge.CoreForAssignment", Chapter(), []() -> Chapter {
    const auto cached = [](std::string_view key, std::string_view suffix = "") {
      return ReadPref(std::string(QVPolicySync::CachePrefix) + std::string(key) + std::string(suffix)).value_or("");
    };
    QVPolicyStore store;
    if (const std::string json = cached(KillSwitch::Key); !json.empty()) store.ApplyKillSwitch(json);
    if (const std::string json = cached(CorePolicy::PolicyKey); !json.empty())
      store.Apply<CorePolicy>(json, QVPolicySync::ParseStamp(cached(CorePolicy::PolicyKey, QVPolicySync::StampSuffix)));
    return store.Effective<CorePolicy>(engine::Clock::Utc());
  });
}
template CorePolicy QVPolicyBridge::CoreForAssignment();
template LaunchCore QVPolicyBridge::CoreForAssignment();
template MediationCore QVPolicyBridge::CoreForAssignment();

// The public references are bound to objects inside records_, so records_ must be declared before
// them and never be replaced. The snapshot taken at the end gives the accessors records to return
// even before the cache is restored.
QVPolicyBridge::QVPolicyBridge()
    : records_(std::make_unique<Records>()),
      Store(records_->Store),
      Sync(records_->Sync),
      Snapshot(records_->Snapshot) {
  Sync.ReadCache = ReadPref;
  Sync.WriteCache = WritePref;
  Sync.ReadRemote = [](const std::string& key) { return platform::Services::Get().remote_config->Text(key); };
  TakeSnapshot();
}

QVPolicyBridge::~QVPolicyBridge() = default;

void QVPolicyBridge::RestoreFromCache() {
  Warned("RestoreFromCache", [this] {
    Sync.RestoreFromCache();
    TakeSnapshot();
    Log("restored from cache");
  });
}

// Registers the JSON of a freshly made record for each kind, and then the kill switch, so the
// logged number is the count of kinds plus one.
void QVPolicyBridge::SetRemoteDefaults() {
  Warned("SetRemoteDefaults", [this] {
    std::vector<std::pair<std::string, std::string>> defaults;
    for (const PolicyKind& kind : PolicyKinds) defaults.emplace_back(kind.Key, kind.Make()->Json());
    defaults.emplace_back(KillSwitch::Key, KillSwitch().Json());
    platform::Services::Get().remote_config->SetDefaults(defaults);
    Log("registered " + Text(static_cast<int>(defaults.size())) + " in-app defaults");
  });
}

// Saves at once, so that what Sync wrote to the cache is there for the next launch. Snapshot is
// left alone: the caller still has to take a new one.
void QVPolicyBridge::ApplyFromRemote() {
  Warned("ApplyFromRemote", [this] {
    Sync.ApplyFromRemote(engine::Clock::Utc());
    ZSecurePrefs::Save();
    for (const std::string& line : Sync.LastLog()) Log(line);
  });
}

// Assigned in place: a record that someone still holds changes under them but never dies.
const QVPolicySnapshot& QVPolicyBridge::TakeSnapshot() {
  // Expiry is judged at this moment, so a record that runs out later stays in Snapshot until the
  // next call.
  Snapshot = Store.TakeSnapshot(engine::Clock::Utc());
  // Days without a network number nobody's levels anew: of the last record, however old, this chapter rules on, unless
  // that record kept it from ruling.
  if (const CorePolicy& last = Store.Effective<CorePolicy>(DateTime{}); last.enabled && last.simple_mode)
    static_cast<PhoenixCore&>(Snapshot.Core) = last;
  return Snapshot;
}

// A key that Snapshot does not know gives "unknown", so reports always have a text to send.
std::string QVPolicyBridge::PolicyIdFor(std::string_view policy_key) const {
  const PolicyBase* record = Snapshot.Find(policy_key);
  return record ? record->policy_id : "unknown";
}

void QVPolicyBridge::Log(std::string_view message) const {
  if (DebugLogging) engine::Log("QVPolicyBridge - " + std::string(message));
}

}  // namespace QV
