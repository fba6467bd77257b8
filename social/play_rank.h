#pragma once
#include <functional>
#include <string>

namespace platform {
struct OwnScore;
}

namespace QV {

struct QVPlayRank {
  // The player's own entry on a board, all-time and public. Answers also when the service can't be asked.
  static void Load_Current_Player_Score(const std::string& leaderboard_id,
                                        const std::function<void(const platform::OwnScore&)>& done);
};

}  // namespace QV
