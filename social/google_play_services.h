#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "core/component.h"

namespace QV {

// The platform's games service: leaderboards, achievements and a restore from the best score. Nobody is signed in while
// there is no service; posts and screens then do nothing.
class QVGooglePlayServices final : public QVComponent {
 public:
  // Boards, by the service's ids. A post to an empty one does nothing.
  std::string leaderboard_id;    // levels
  std::string leaderboard_id_2;  // rounds
  std::string leaderboard_id_3;  // XP
  std::string leaderboard_id_4;  // streak
  int user_score_rank = 0;

  void Setup();  // signs the player in

  void PostScoreToLeaderboardAndroid(std::int64_t score, std::string_view board);   // levels and rounds
  void PostScoreToLeaderboardAndroid2(std::int64_t score, std::string_view board);  // XP: one post at a time
  void PostScoreToLeaderboardAndroid3(std::int64_t score, std::string_view board);  // streak

  void ShowLeaderboard();
  void ShowLeaderboardXP();
  void ShowLeaderboardPlus();
  void Get_User_Rank();
  void Apply_Rank(int rank);

  void Earn_Achievement();  // of exactly the current level
  void Award_Reached_Achievements();
  void Show_Achievements_UI();

  void Get_User_Score();  // restores the progress that the best score proves

 protected:
  void OnEnable() override;
  void OnStart() override;
};

}  // namespace QV
