// The older flow of the rounds mode: every round starts and ends here, and the player goes on with a touch.
#include "base/numbers.h"
#include "core/audio_manager.h"
#include "core/preferences.h"
#include "core/theme.h"
#include "core/vibration_manager.h"
#include "engine/engine.h"
#include "game/outcome/plus_manager.h"
#include "game/player_settings.h"
#include "remote/firebase_manager.h"
#include "social/google_play_services.h"

namespace QV {
namespace {

using Policy::Text;

constexpr int kLives = 5;
constexpr float kWord = 0.2f, kLetter = 0.075f;
constexpr float kRuleSeconds = 3, kLivesSeconds = 4, kHeartsAfter = 0.8f;
constexpr float kRoundSeconds = 1.5f, kLivesToldSeconds = 2.5f;

}  // namespace

// A run that had ended in this visit begins anew.
void PlusManager::Play_Classic() {
  qvP->rounds_v2_run = false;
  qvP->jj_plus_new_level = true;
  if (qvP->plus_lives_left < 1) {
    qvP->plus_lives_left = kLives;
    qvP->plus_current_score = 0;
  }
  if (qvP->plus_current_score == 0) qvP->rounds_best_at_start = qvP->plus_top_score;
  if (QVPlayerSettings::Knows_Rounds()) return Next_Classic_Round(0);
  Show_Overlay(Theme::kActivated, Theme::kOnColour);
  Tell("pass as many rounds as you can!", 0.1f, kLetter);
  After(kRuleSeconds, [this] {
    QVPlayerSettings::Note_Rounds_Told();
    Tell("you get " + Text(qvP->plus_lives_left) + (qvP->plus_lives_left == 1 ? " life" : " lives"), kWord, kLetter);
    Show_Hearts(qvP->plus_lives_left, kLives, kHeartsAfter);
  });
  Next_Classic_Round(kRuleSeconds + kLivesSeconds);
}

void PlusManager::Next_Classic_Round(float after) {
  After(after, [this] {
    Show_Overlay(Theme::kActivated, Theme::kOnColour);
    Tell("round " + Text(qvP->plus_current_score + 1) + " starts now", kWord, kLetter);
    After(kRoundSeconds, [this] { Load_Game(); });
  });
}

// Counts the round that the player comes from.
void PlusManager::Set_Game_Result_View() {
  if (qvP->level_failed) {
    qvP->plus_lives_left -= 1;
    Show_Overlay(Theme::kFailed, Theme::kOnColour);
    Tell("round " + Text(qvP->plus_current_score + 1) + " failed", kWord, kLetter);
    round_choice->set_active(true);
  } else if (qvP->level_passed) {
    qvP->plus_current_score += 1;
    Show_Green_Overlay();
    Tell("round " + Text(qvP->plus_current_score) + " passed", kWord, kLetter);
    tap_hint->object().set_active(true);
    classic_pass_told = true;
  }
}

void PlusManager::Fail_View_Pressed(bool new_level) {
  qvP->jj_plus_new_level = new_level;
  qvP->Menu_Tap();
  round_choice->set_active(false);
  Tell(Text(qvP->plus_lives_left) + (qvP->plus_lives_left == 1 ? " life left" : " lives left"), kWord, kLetter);
  Show_Hearts(qvP->plus_lives_left, kLives, kHeartsAfter);
  qvP->qv_firebase_manager->LogFirebaseAnalyticsEvent("jj_plus_fail_view_pressed", "jj_plus_fail_view_pressed");
  After(kLivesToldSeconds, [this] { Lives_Told(); });
}

void PlusManager::Lives_Told() {
  if (qvP->plus_lives_left > 0) return Next_Classic_Round(0);
  const bool best = qvP->plus_current_score > qvP->rounds_best_at_start;
  if (const auto haptics = qvP->qv_vibration_manager) best ? haptics->Medium_Vibrate() : haptics->Light_Vibrate();
  if (best) {
    if (qvP->qv_audio_manager) qvP->qv_audio_manager->Play_Success_Sound();
    if (const auto games = qvP->qv_google_play_services)
      games->PostScoreToLeaderboardAndroid(qvP->plus_top_score, games->leaderboard_id_2);
  }
  Go_Home();
}

}  // namespace QV
