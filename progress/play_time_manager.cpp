#include "progress/play_time_manager.h"

#include "core/preferences.h"
#include "engine/time.h"

namespace QV {
namespace {

constexpr double kIdleSeconds = 500;  // in the menu
constexpr int kIdleMinLevel = 201, kIdleMinPlayDates = 8;

}  // namespace

void QVPlayTimeManager::OnStart() {
  totalPlayTime = qvP->totalPlayTime;
  totalPlayedTime2 = qvP->totalPlayedTime2;
  ad_free_game_time = qvP->adFreeTime;
  started_ = true;
}

void QVPlayTimeManager::OnFrame() {
  const double seconds = engine::Time::delta();
  for (double* clock : {&totalPlayTime, &totalPlayedTime2, &sessionStartTime, &time_between_app_open_ads})
    *clock += seconds;
  if (qvP->last_scene == 2) {
    game_play_time += seconds;
    if (!isPaused) ad_free_game_time += seconds;
  }
  Count_Idle_Menu(seconds);
}

void QVPlayTimeManager::Count_Idle_Menu(double seconds) {
  const bool counts = qvP->last_scene == 1 && !qvP->first_session && qvP->total_play_dates >= kIdleMinPlayDates;
  idle_menu_time = counts ? idle_menu_time + seconds : 0;
  if (idle_menu_time < kIdleSeconds) return;
  idle_menu_time = 0;
  if (qvP->current_level >= kIdleMinLevel) Idle_In_Menu(*qvP);
}

void QVPlayTimeManager::SavePlayTime() {
  if (!started_ || !qvP) return;
  qvP->Keep(&QVPreferences::totalPlayTime, totalPlayTime);
  qvP->Keep(&QVPreferences::totalPlayedTime2, totalPlayedTime2);
  qvP->Keep(&QVPreferences::adFreeTime, ad_free_game_time);
  qvP->Keep(&QVPreferences::skill_rating);
}

void QVPlayTimeManager::OnPause(bool paused) {
  isPaused = paused;
  if (paused) SavePlayTime();
}

}  // namespace QV
