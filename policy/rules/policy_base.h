#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace QV::Policy {

// What validating one payload found.
class PolicyValidation {
 public:
  std::vector<std::string> Notes;

  // Both answer the value within its bounds and note it when it had to move.
  int Clamp(std::string_view key, std::string_view field, int value, int min, int max);
  float Clamp(std::string_view key, std::string_view field, float value, float min, float max);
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

struct PolicyTable;

// One record of remote configuration: its public fields are the keys of one JSON object. As built it holds the
// shipped defaults, so the game runs without any remote configuration.
struct PolicyBase {
  int schema_version = 1;
  std::string policy_id = "local-default";
  bool enabled = true;

  virtual ~PolicyBase() = default;

  std::string_view Key() const;
  // Keys that are present overwrite their fields. Answers what kind of error the text has, or nothing; after an error
  // the record is half read and to be dropped.
  std::optional<std::string> Read(std::string_view json);
  std::string Json() const;  // every field, in declared order
  void Validate(PolicyValidation& validation);

  virtual const PolicyTable& Table() const = 0;  // the record's fields with their bounds
};

}  // namespace QV::Policy
