#include "progress/play_time_manager.h"

#include "core/preferences.h"
#include "core/secure_prefs.h"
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
  ZSecurePrefs::SetFloat("TotalPlayTime", static_cast<float>(totalPlayTime));
  ZSecurePrefs::SetFloat("TotalPlayedTime2", static_cast<float>(totalPlayedTime2));
  ZSecurePrefs::SetFloat("AdFreeTime", static_cast<float>(ad_free_game_time));
  qvP->Keep(&QVPreferences::skill_rating);
  ZSecurePrefs::Save();
}

void QVPlayTimeManager::OnPause(bool paused) {
  isPaused = paused;
  if (paused) SavePlayTime();
}

}  // namespace QV
