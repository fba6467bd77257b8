#pragma once
#include <string_view>

namespace QV::Policy {

struct NewLevelsDetection {
  bool Announce = false;
  bool Stamp = false;
  int StampTo = 0;
  std::string_view Reason;
  bool operator==(const NewLevelsDetection&) const = default;
};

// Whether an update brought levels that the player was waiting for: only who had reached the old end is told.
struct NewLevels {
  static NewLevelsDetection Detect(int last_level_seen, int last_level, int current_level);
  static constexpr int LevelsAdded(int last_level_seen, int last_level) {
    return last_level_seen > 0 && last_level_seen < last_level ? last_level - last_level_seen : 0;
  }
  static constexpr bool ShouldShowNow(bool pending) { return pending; }
};

}  // namespace QV::Policy
