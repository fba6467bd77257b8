#pragma once
#include <climits>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "policy/rules/shipped.h"

namespace QV::Policy {

// What validating one payload found.
class PolicyValidation {
 public:
  std::vector<std::string> Notes;

  // Both answer the value within its bounds and note it when it had to move.
  int Clamp(std::string_view key, std::string_view field, int value, int min, int max);
  float Clamp(std::string_view key, std::string_view field, float value, float min, float max);
  template <class... Parts>
  void Note(const Parts&... parts) {
    Notes.push_back((std::string() + ... + std::string(parts)));
  }
  // The record as a whole is refused; checking may go on.
  void Reject(std::string_view key, std::string_view field, std::optional<std::string_view> value);

  bool Rejected() const { return reject_reason_.has_value(); }
  const std::string& RejectReason() const { return *reject_reason_; }

 private:
  std::optional<std::string> reject_reason_;
};

enum class ApplyOutcome { Committed, IgnoredEmpty, RejectedMalformed, RejectedSchema, RejectedInvalid };
std::string_view Name(ApplyOutcome outcome);

// What applying one payload did.
struct ApplyResult {
  ApplyOutcome Outcome = ApplyOutcome::Committed;
  std::string PolicyKey;
  std::string PolicyId;  // of the record now in force; empty for the kill switch
  std::string Reason;    // empty when committed
  std::vector<std::string> Notes;

  bool Committed() const { return Outcome == ApplyOutcome::Committed; }
};

struct JsonRecord;
struct PromoEntry;

// Walks the fields of a record in declared order. One walk reads them, one writes them, one clamps them; a bound may
// be a field walked before, which then is clamped already.
class FieldVisitor {
 public:
  virtual ~FieldVisitor() = default;
  virtual void Field(std::string_view key, bool& value) = 0;
  virtual void Field(std::string_view key, int& value, int min = INT_MIN, int max = INT_MAX) = 0;
  virtual void Field(std::string_view key, float& value, float min, float max) = 0;
  virtual void Field(std::string_view key, std::string& value) = 0;
  virtual void Field(std::string_view key, std::vector<int>& value) = 0;
  virtual void Field(std::string_view key, std::vector<PromoEntry>& value) = 0;
  virtual void Field(std::string_view key, JsonRecord& value) = 0;
};

bool IsJsonObject(std::string_view text);  // one with something in it

// A JSON object of remote configuration: its public fields are the keys.
struct JsonRecord {
  virtual ~JsonRecord() = default;

  // Keys that are present overwrite their fields. Answers the kind of error when the text is no such object; the
  // record is half read then and to be dropped.
  std::optional<std::string> Read(std::string_view json);
  std::string Json() const;  // every field

  virtual void Fields(FieldVisitor& visitor) = 0;  // the one list of fields and bounds
};

// As built a policy record holds the shipped defaults, so the game runs without any remote configuration.
struct PolicyBase : JsonRecord {
  int schema_version = 1;
  std::string policy_id = "local-default";
  bool enabled = true;

  virtual std::string_view Key() const = 0;
  void Validate(PolicyValidation& validation);

  void Fields(FieldVisitor& visitor) override;

 protected:
  virtual void Repair(PolicyValidation&) {}  // what bounds alone can't say, after the clamps
};

// The record while it is switched on, else none.
template <class Policy>
const Policy* IfEnabled(const Policy* policy) {
  return policy && policy->enabled ? policy : nullptr;
}

}  // namespace QV::Policy
