#pragma once
#include <string>
#include <string_view>

namespace QV::Policy {

// What the card says to who has passed every level.
struct Completion {
  static std::string Body(int last_level, std::string_view top_medal, int dots_landed, int first_try_passes,
                          int hardest_level, int hardest_tries);
  static int HardestLinkLevel(int hardest_level, int last_level);  // that can be replayed; 0 for none
  static std::string ReplayLevelLabel(int level);
};

}  // namespace QV::Policy
