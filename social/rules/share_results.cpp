#include "social/rules/share_results.h"

#include <algorithm>

#include "base/numbers.h"

namespace QV::Policy {

std::string_view ShareDestination::Code(const std::optional<std::string>& raw_target) {
  const std::string target = Lower(Trim(raw_target.value_or("")));
  if (target.empty() || target == "(null)" || target == "null") return "unknown";
  const auto code = std::ranges::find_if(All, [&](std::string_view app) { return target.find(app) != target.npos; });
  return code < std::end(All) - 2 ? *code : "other";
}

std::string_view ShareNotValidatedReason::Classify(const std::optional<std::string>& raw_target) {
  const std::string_view target = raw_target ? Trim(*raw_target) : "";
  return target.empty() || target == "(null)" || target == "null" ? "cancelled" : "unconfirmed";
}

}  // namespace QV::Policy
