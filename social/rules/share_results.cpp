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

std::string ShareDayEvent(int days_since_install) {
  for (const int last : {1, 3, 7, 10, 14, 21, 30, 60, 90, 120, 180})
    if (days_since_install <= last) return "jj_" + Text(last) + "_day_user_share";
  return "";
}

}  // namespace QV::Policy
