#include "social/play_rank.h"

#include <exception>
#include <typeinfo>

#include "engine/guard.h"
#include "platform/games.h"
#include "platform/services.h"

namespace QV {

void QVPlayRank::Load_Current_Player_Score(const std::string& leaderboard_id,
                                           const std::function<void(const platform::OwnScore&)>& done) {
  try {
    platform::Services::Get().games->ReadOwnScore(leaderboard_id, done);
  } catch (const std::exception& e) {
    done({.rank = -1, .score = -1, .note = "jni " + engine::TypeName(typeid(e).name()) + ": " + e.what()});
  }
}

}  // namespace QV
