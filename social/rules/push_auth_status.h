#pragma once
#include <array>
#include <string_view>

namespace QV::Policy {

// What the system says about the permission to notify.
struct PushAuthStatus {
  static constexpr std::array<std::string_view, 6> All{"authorized",  "denied",    "not_determined",
                                                       "provisional", "ephemeral", "unknown"};
  static constexpr bool IsGranted(std::string_view code) { return code == "authorized" || code == "provisional"; }
};

}  // namespace QV::Policy
