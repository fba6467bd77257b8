#pragma once
#include <array>
#include <string>
#include <string_view>

namespace QV::Policy {

// What the store remembers of the link that led to the install: "utm_source=in_app_share&l=12", maybe escaped as a
// whole.
struct InstallReferrer {
  struct Source {
    static constexpr std::array<std::string_view, 4> All{"our_share", "play_organic", "other_campaign", "none"};
  };

  static bool IsSource(std::string_view value);
  static std::string ForProfile(std::string_view stored);  // empty for what is no source
  static std::string ValueOf(std::string_view referrer, std::string_view key);
  static std::string PercentDecode(std::string_view text);
  static std::string_view ClassifySource(std::string_view referrer);
  static int ChallengeLevelFrom(std::string_view referrer);  // 0: none
};

}  // namespace QV::Policy
