#include "social/google_play_services.h"

#include "core/preferences.h"

namespace QV {

void QVGooglePlayServices::OnEnable() {
  Check_QVP();
  qvP->qv_google_play_services = this;
}

void QVGooglePlayServices::OnStart() { Setup(); }

void QVGooglePlayServices::Setup() {
  Check_QVP();
  qvP->game_services_ready = true;  // the attempt is over, whatever came of it
}

void QVGooglePlayServices::PostScoreToLeaderboardAndroid(std::int64_t /*score*/, std::string_view /*board*/) {}
void QVGooglePlayServices::PostScoreToLeaderboardAndroid2(std::int64_t /*score*/, std::string_view /*board*/) {}
void QVGooglePlayServices::PostScoreToLeaderboardAndroid3(std::int64_t /*score*/, std::string_view /*board*/) {}

void QVGooglePlayServices::ShowLeaderboard() {}
void QVGooglePlayServices::ShowLeaderboardXP() {}
void QVGooglePlayServices::ShowLeaderboardPlus() {}
void QVGooglePlayServices::Get_User_Rank() {}
void QVGooglePlayServices::Apply_Rank(int /*rank*/) {}

void QVGooglePlayServices::Earn_Achievement() {}
void QVGooglePlayServices::Award_Reached_Achievements() {}
void QVGooglePlayServices::Show_Achievements_UI() {}

void QVGooglePlayServices::Get_User_Score() {}

}  // namespace QV
