#pragma once
#include <string_view>

namespace QV::Policy {

// The permission to notify as the device's switch tells it.
struct PushDeviceState {
  // stored: "on", "off", …; a switch that is off was denied only when the player had been asked.
  static std::string_view Code(std::string_view stored, int times_asked) {
    if (stored == "on") return "authorized";
    if (stored == "off") return times_asked > 0 ? "denied" : "not_determined";
    return stored == "denied" ? "denied" : stored == "not_determined" ? "not_determined" : "unknown";
  }
  static bool IsConclusive(std::string_view code) { return !code.empty() && code != "unknown"; }
};

}  // namespace QV::Policy
