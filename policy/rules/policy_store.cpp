/*
 * Turns policy payloads into records and decides which record rules. Apply reads a payload into a
 * freshly made record holding the shipped defaults, validates it, and only then moves it into the
 * slot for its key, so a refusal at any step leaves the slot untouched. Readers go through Fresh,
 * which judges a slot by the caller's clock, and TakeSnapshot adds the kill switch by way of
 * Effective. PolicyKinds lets callers make a record of every kind without naming its type.
 */
#include "policy/rules/policy_store.h"

#include <algorithm>

#include "base/numbers.h"

namespace QV::Policy {
namespace {

// The lambda captures nothing, so it converts to the plain function pointer in Make, and the whole
// entry can be a constant.
template <class Policy>
constexpr PolicyKind Kind() {
  return {Policy::PolicyKey, []() -> std::unique_ptr<PolicyBase> { return std::make_unique<Policy>(); }};
}

// The steps every payload takes until its text is read: what refuses it, or nothing.
std::optional<ApplyResult> Refuse(JsonRecord& record, const int& schema_version, std::string_view json,
                                  std::string_view key) {
  const auto refused = [&](ApplyOutcome outcome, std::string reason) {
    return ApplyResult{outcome, std::string(key), "", std::move(reason), {}};
  };
  // The order matters: schema_version is a reference into the record, so it must be compared after
  // Read to see the payload's value. A payload carrying version 2 ends here as "schema_version=2".
  if (Trim(json).empty()) return refused(ApplyOutcome::IgnoredEmpty, "empty payload");
  if (const auto error = record.Read(json)) return refused(ApplyOutcome::RejectedMalformed, *error);
  if (schema_version != QVPolicyStore::SupportedSchemaVersion)
    return refused(ApplyOutcome::RejectedSchema, "schema_version=" + Text(schema_version));
  return std::nullopt;
}

// Anything that is neither empty nor malformed is taken for a schema refusal, so a new outcome in
// Refuse needs its own line here.
std::string RefusalNote(const ApplyResult& result, int schema_version) {
  if (result.Outcome == ApplyOutcome::IgnoredEmpty) return ": ignored empty payload";
  if (result.Outcome == ApplyOutcome::RejectedMalformed) return ": malformed payload (" + result.Reason + ")";
  return ": unsupported schema_version " + Text(schema_version);
}

}  // namespace

// The array size must equal the number of entries: a slot left over would hold a null Make, which
// ApplyFromRemote calls for every entry.
constinit const std::array<PolicyKind, 13> PolicyKinds = {
    Kind<InterstitialPolicy>(), Kind<BannerPolicy>(), Kind<AppOpenPolicy>(), Kind<RewardedPolicy>(),
    Kind<ConsentPolicy>(),      Kind<WallPolicy>(),   Kind<SkipPolicy>(),    Kind<PromoPolicy>(),
    Kind<StreakPolicy>(),       Kind<NotifPolicy>(),  Kind<XpPolicy>(),      Kind<SharePolicy>(),
    Kind<CorePolicy>()};

const PolicyBase* QVPolicySnapshot::Find(std::string_view key) const {
  // A new kind has to be added here as well as in PolicyKinds, the snapshot's fields and
  // TakeSnapshot. The pointers lead into this snapshot and die with it.
  const PolicyBase* const records[] = {&Interstitial, &Banner, &AppOpen, &Rewarded, &Consent, &Wall, &Skip,
                                       &Promo,        &Streak, &Notif,   &Xp,       &Share,   &Core};
  for (const PolicyBase* record : records)
    if (record->Key() == key) return record;
  return nullptr;
}

ApplyResult QVPolicyStore::Apply(std::unique_ptr<PolicyBase> fresh, std::string_view json, DateTime now_utc) {
  // Both are copied now because Read may overwrite policy_id and the record is moved away on
  // commit.
  const std::string key(fresh->Key()), shipped_id = fresh->policy_id;
  // The id reported after a refusal: that of the committed record if it is still fresh, otherwise
  // the shipped one. The kill switch is not consulted.
  const auto id_in_force = [&] {
    const PolicyBase* committed = Fresh(key, now_utc);
    return committed ? committed->policy_id : shipped_id;
  };
  if (auto refused = Refuse(*fresh, fresh->schema_version, json, key)) {
    notes_.push_back(key + RefusalNote(*refused, fresh->schema_version));
    refused->PolicyId = id_in_force();
    return *refused;
  }

  PolicyValidation validation;
  fresh->Validate(validation);
  // Notes are kept even when the record is then rejected.
  notes_.insert(notes_.end(), validation.Notes.begin(), validation.Notes.end());
  if (validation.Rejected())
    return {ApplyOutcome::RejectedInvalid, key, id_in_force(), validation.RejectReason(), validation.Notes};

  const std::string id = fresh->policy_id;
  // The previous record of this key is destroyed here, so references obtained from Effective or
  // EffectiveRaw must not be held across an Apply. Snapshots hold copies and are unaffected.
  slots_.insert_or_assign(key, Slot{std::move(fresh), now_utc});
  return {ApplyOutcome::Committed, key, id, "", validation.Notes};
}

ApplyResult QVPolicyStore::ApplyKillSwitch(std::string_view json) {
  KillSwitch fresh;
  if (auto refused = Refuse(fresh, fresh.schema_version, json, KillSwitch::Key)) {
    if (refused->Outcome == ApplyOutcome::RejectedMalformed) notes_.push_back("killswitch_v1: malformed payload");
    return *refused;
  }
  // The switch is replaced whole, not merged with the one before. It has no stamp, so it stays
  // until another payload commits.
  kill_switch_ = fresh;
  return {ApplyOutcome::Committed, std::string(KillSwitch::Key), "", "", {}};
}

// The committed record while it is fresh. A stamp later than now, after the clock went back, counts as fresh.
const PolicyBase* QVPolicyStore::Fresh(std::string_view key, DateTime now_utc) const {
  const auto slot = slots_.find(key);
  // A record aged exactly 48 hours still rules; one tick more and it does not.
  if (slot == slots_.end() || now_utc.ticks - slot->second.StampedUtc.ticks > Ttl) return nullptr;
  return slot->second.Committed.get();
}

bool QVPolicyStore::HasExpired(DateTime now_utc) const {
  // An expired slot stays in the map, so this remains true until a newer payload commits for that
  // key. An empty store gives false.
  return std::ranges::any_of(slots_, [&](const auto& slot) { return !Fresh(slot.first, now_utc); });
}

QVPolicySnapshot QVPolicyStore::TakeSnapshot(DateTime now) const {
  // One instant serves all records, so none can expire halfway through. The values follow the
  // field order of the snapshot, and Legend keeps its initialiser.
  return {now,
          Effective<InterstitialPolicy>(now),
          Effective<BannerPolicy>(now),
          Effective<AppOpenPolicy>(now),
          Effective<RewardedPolicy>(now),
          Effective<ConsentPolicy>(now),
          Effective<WallPolicy>(now),
          Effective<SkipPolicy>(now),
          Effective<PromoPolicy>(now),
          Effective<StreakPolicy>(now),
          Effective<NotifPolicy>(now),
          Effective<XpPolicy>(now),
          Effective<SharePolicy>(now),
          Effective<CorePolicy>(now)};
}

}  // namespace QV::Policy
