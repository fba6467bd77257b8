#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace QV::Policy {

// The app that a share went to, from what the phone calls it.
struct ShareDestination {
  static constexpr std::string_view All[] = {"message", "twitter", "facebook", "instagram", "whatsapp",
                                             "discord", "mail",    "linkedin", "other",     "unknown"};
  static std::string_view Code(const std::optional<std::string>& raw_target);
};

struct ShareNotValidatedReason {
  static constexpr std::string_view All[] = {"cancelled", "unconfirmed", "unknown"};
  static std::string_view Classify(const std::optional<std::string>& raw_target);
};

}  // namespace QV::Policy
