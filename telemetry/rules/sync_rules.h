#pragma once
#include <string>
#include <string_view>

// When the profile sync sends, and how it names the device.
namespace QV::Policy {

struct SyncRules {
  static constexpr int BackoffScheduleSeconds[] = {60, 120, 300, 900};

  static int BackoffSeconds(int consecutive_failures);
  static int SecondsBetweenSends(int day_of_life, int install_day_seconds, int normal_seconds);
  // Once a day at most, and not after a profile landed that day. Days are texts.
  static bool ShouldSendOnResume(std::string_view last_success, std::string_view last_attempt, std::string_view today);
};

struct BuildChannel {
  static std::string_view Resolve(bool is_editor, bool is_debug_build, bool is_ios, std::string_view install_mode);
};

struct DeviceCountry {
  static std::string Normalise(std::string_view raw);  // "DE"; empty when it is no country
};

struct DeviceLanguage {
  static std::string_view Code(std::string_view language);  // of its English name or its code; "other", "unknown"
};

}  // namespace QV::Policy
