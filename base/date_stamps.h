#pragma once
#include <string>
#include <string_view>

#include "base/dates.h"

namespace QV::Policy {

// The stored text forms of moments and days.
struct DateStamps {
  enum class StampForm { None, Canonical, LegacyInvariant, LegacyCulture };
  struct Reading {
    StampForm Form = StampForm::None;
    DateTime Moment;  // "never" when nothing could be read
  };

  static std::string Format(DateTime moment);  // "05_03_2024 17_04_09"
  static std::string Day(DateTime moment);     // "05_03_2024"
  static Reading TryParse(std::string_view raw);
  static bool NeedsRewrite(StampForm form);
  // A stored install day as "2024-03-05"; empty when it is no day stamp.
  static std::string InstallDateForWire(std::string_view raw);
};

}  // namespace QV::Policy
