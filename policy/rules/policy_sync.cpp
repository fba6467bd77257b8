/*
 * Feeds the store from two sources and keeps the cache in step with it. Both passes walk
 * PolicyKinds and handle the kill switch last; only text the store has committed is written back,
 * so the cache holds payloads that were once accepted. Read and Write absorb callback exceptions
 * into the log, which lets the loop go on to the next key.
 */
#include "policy/rules/policy_sync.h"

namespace QV::Policy {
namespace {

// For "core_v1" the text lies under "pol_v2_core_v1" and its stamp under "pol_v2_core_v1_ts".
std::string CacheKey(std::string_view key) { return std::string(QVPolicySync::CachePrefix) + std::string(key); }
std::string StampKey(std::string_view key) { return CacheKey(key) + std::string(QVPolicySync::StampSuffix); }

}  // namespace

void QVPolicySync::RestoreFromCache() {
  log_.clear();
  for (const PolicyKind& kind : PolicyKinds) {
    const std::string json = Read(ReadCache, "cache", CacheKey(kind.Key));
    if (json.empty()) continue;
    // Stamped with its first commit, so that restoring never lengthens a record's life.
    const DateTime committed = ParseStamp(Read(ReadCache, "cache", StampKey(kind.Key)));
    // Text older than 48 hours still commits, but under its old stamp, so the shipped defaults
    // rule and HasExpired reports it.
    const ApplyResult result = store_.Apply(kind.Make(), json, committed);
    log_.push_back("restore " + result.PolicyKey + " -> " + std::string(Name(result.Outcome)));
  }
  if (const std::string json = Read(ReadCache, "cache", CacheKey(KillSwitch::Key)); !json.empty())
    store_.ApplyKillSwitch(json);
}

void QVPolicySync::ApplyFromRemote(DateTime now_utc) {
  log_.clear();
  for (const PolicyKind& kind : PolicyKinds) {
    const std::string key(kind.Key), json = Read(ReadRemote, "remote", key);
    // Empty text is passed on too, so that the log shows the key as ignored; the earlier record
    // stands.
    const ApplyResult result = store_.Apply(kind.Make(), json, now_utc);
    log_.push_back("remote " + key + " -> " + std::string(Name(result.Outcome)) +
                   (result.Reason.empty() ? "" : " (" + result.Reason + ")"));
    if (!result.Committed()) continue;
    Write(CacheKey(key), json);
    Write(StampKey(key), FormatInstant(now_utc));
  }
  const std::string json = Read(ReadRemote, "remote", std::string(KillSwitch::Key));
  if (json.empty()) return;
  const ApplyResult result = store_.ApplyKillSwitch(json);
  // Cached without a stamp, since the kill switch does not age.
  if (result.Committed()) Write(CacheKey(KillSwitch::Key), json);
  log_.push_back("remote killswitch_v1 -> " + std::string(Name(result.Outcome)));
}

DateTime QVPolicySync::ParseStamp(std::string_view text) { return ParseInstant(text).value_or(DateTime{}); }

std::string QVPolicySync::Read(const ReadText& read, std::string_view source, const std::string& key) {
  try {
    // An unset callback and an absent value both read as empty text, just as a failed read does.
    return read ? read(key).value_or("") : "";
  } catch (const std::exception& error) {
    log_.push_back(std::string(source) + " read failed " + key + ": " + error.what());
    return "";
  }
}

void QVPolicySync::Write(const std::string& key, const std::string& text) {
  try {
    if (WriteCache) WriteCache(key, text);
  } catch (const std::exception& error) {
    log_.push_back("cache write failed " + key + ": " + error.what());
  }
}

}  // namespace QV::Policy
