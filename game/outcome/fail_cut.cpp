// The end of a failed attempt: where the game goes next, and the cards that the failed board shows before.
#include <algorithm>

#include "ads/advertising_manager.h"
#include "base/numbers.h"
#include "core/audio_manager.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/secure_prefs.h"
#include "core/vibration_manager.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/outcome/continue_offer.h"
#include "game/outcome/fail_staging.h"
#include "game/outcome/game_hud.h"
#include "game/outcome/rounds_run.h"
#include "game/outcome/rules/fail_cinematic.h"
#include "game/outcome/rules/fail_routing.h"
#include "game/outcome/zoom_to_dot.h"
#include "game/rules/core_feel.h"
#include "journal/journey_funnel.h"
#include "policy/rules/policy_decisions.h"
#include "policy/rules/wall_policies.h"
#include "progress/daily_challenge_state.h"
#include "progress/fail_adapt.h"
#include "progress/own_level.h"
#include "progress/rules/medals.h"
#include "remote/experiment_arms.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using engine::Guard;
using Policy::AutoRestartL30, Policy::Text;
using Route = AutoRestartL30::Route;

// Ends a failed attempt and decides which scene follows. Fail_Cut_Now is what the scheduled cut
// calls; it hands over to Leave_Failed_Board, which settles the attempt's flags, picks a route
// from the level and the mode, and banks the fail before going back into the game. Declining an
// offer can bring the same cut forward, and leaving early banks the fail without it. The wall
// words and the time card's move belong to the board before the cut, and the fail's staging calls
// them while that cut is still being worked out.
constexpr int kDirectThrough = 15, kGatedThrough = 0;  // outside simple mode
constexpr float kCutAfterFailedDecline = 0.35f;
// A new best must beat the old one by more than this share of the dots: after 0.70, 0.705 is no
// record but 0.75 is.
constexpr float kNewBest = 0.01f;
constexpr float kTimeOutCardFocusY = 820, kTimeOutCardFocusScale = 1.6f, kUsualHeight = 2778;

}  // namespace

void FailStaging::Fail_Cut_Now() {
  // Cleared before any return, because -1 is how the other methods tell that no cut is pending.
  fail_cut_id = -1;
  QVFailAdapt::Fail_Cut();
  if (!qvP || outcome->leaving || outcome->continue_offer->watching_continue_ad) return;
  // If leaving the board breaks, the menu is loaded, so the player isn't left on a failed board.
  if (!Guard("DotGameManager.Fail_Cut_Now", [this] { Leave_Failed_Board(); })) qvP->LoadNextSceneAsync("Menu");
}

void FailStaging::Leave_Failed_Board() {
  if (game->zoom_to_dot) game->zoom_to_dot->set_enabled(false);
  QVDailyChallengeState::Bank_Daily_Try(qvP);
  // An own level keeps its level_failed mark, which the banking below looks for. A round keeps its
  // marks too; other attempts lose them, so they aren't banked as a failed level.
  if (qvP->On_Own_Level())
    Log_Fail_Usage();
  else if (qvP->Whose_Attempt() != Whose::Round)
    qvP->level_failed = qvP->level_passed = false;
  if (!outcome->showing_end_of_game_share) engine::CancelAll();
  // Goes before the routing and uses the retry up, so one granted retry reloads the game once.
  if (qvP->Whose_Attempt() == Whose::JumpAhead && std::exchange(jump_retry, false))
    return qvP->LoadNextSceneAsync("Game");

  const auto& feel = game->Core_Feel();
  const int direct = feel.Simple ? feel.Policy.fail_direct_reload_max_level : kDirectThrough;
  const int gated = feel.Simple ? feel.Policy.fail_gated_reload_max_level : kGatedThrough;
  // The limit is tested first, so up to the gated level the arm is not asked for: with a limit of
  // 20, level 18 gives false at once. Outside simple mode the limit is 0.
  const bool l30 = qvP->current_level > gated && Auto_Restart_L30_On();
  switch (AutoRestartL30::FailRoute(qvP->current_level, qvP->replay_mode, qvP->jj_plus_mode, l30, direct, gated)) {
    case Route::Game:
      // Both ways back into the game bank the fail first, while level_failed still tells of it.
      Bank_Fail_Before_Game_Reload();
      return qvP->LoadNextSceneAsync("Game");
    case Route::GameThroughInterstitialGate:
      Bank_Fail_Before_Game_Reload();
      return Restart_Through_Interstitial_Gate();
    case Route::Dudi:
      return qvP->rounds_v2_run ? outcome->rounds->Rounds_Round_Over(false) : qvP->LoadNextSceneAsync("Dudi");
    case Route::Menu:
      return qvP->LoadNextSceneAsync("Menu");  // which banks the fail
  }
}

// Asking draws the install's arm: only where it decides.
bool FailStaging::Auto_Restart_L30_On() {
  // Without preferences, or if the check breaks, the answer is no and the route is chosen without
  // the experiment.
  return qvP && Guard("DotGameManager.Auto_Restart_L30_On", false, [this] {
           return AutoRestartL30::ArmMatters(qvP->current_level, qvP->replay_mode, qvP->jj_plus_mode) &&
                  QVExperiments::Treatment_On(qvP, "autorestart717");
         });
}

void FailStaging::Bank_Fail_Before_Game_Reload() {
  if (!qvP) return;
  Guard("DotGameManager.Bank_Fail_Before_Game_Reload", [this] {
    QVDailyChallengeState::Bank_Daily_Try(qvP);
    if (qvP->level_failed) QVOwnLevel::Bank_Level_Fail(qvP);
  });
}

// For a player who leaves while the cut is still pending and so before it could bank the fail.
// With an offer or its ad open nothing is banked, as the attempt may yet go on.
void FailStaging::Bank_When_Left() {
  const auto& offer = *outcome->continue_offer;
  if (fail_cut_id == -1 || offer.continue_offer_pending || offer.watching_continue_ad) return;
  Bank_Fail_Before_Game_Reload();
  // Saved at once, since the usual way through the cut may not come any more.
  ZSecurePrefs::Save();
}

void FailStaging::Restart_Through_Interstitial_Gate() {
  QVTestLog::Line("AUTORESTART", "gated restart level=" + Text(qvP->current_level) + " fails=" + Text(qvP->fail_count));
  QVAdvertisingManager::Enter_Game(qvP);
}

void FailStaging::Log_Fail_Usage() {
  // Guarded on its own, so that trouble with the analytics can't stop the way out of the board.
  Guard("DotGameManager.Log_Fail_Usage", [this] {
    if (!qvP->qv_firebase_manager) return;
    auto& client = *qvP->qv_firebase_manager;
    const int level = qvP->current_level;
    if (qvP->first_session) client.LogFirebaseAnalyticsEventValue("first_session_level_fail", "level", level);
    if (qvP->day_session[1]) client.LogFirebaseAnalyticsEventValue("d1_session_level_fail", "level", level);
    client.LogFirebaseAnalyticsEventPair("level_failed", "level", Text(level), "arc",
                                         Text(Policy::MedalArc::ArcIndexFor(level)));
  });
}

void FailStaging::Decline_Cuts_Now(bool declined) {
  if (!qvP || outcome->leaving) return;
  const bool calm = Guard("DotGameManager.Decline_Cuts_Now", [&] {
    if (!Policy::FailHold::DeclineCutsNow(&game->Core_Feel(), declined, fail_cut_id != -1,
                                          outcome->continue_offer->watching_continue_ad))
      return;
    // Read before the new schedule overwrites the due time. With 1.4 seconds left, 1.40 is logged
    // and the cut is set to 0.
    const double dropped = std::max(fail_cut_due_at - engine::Time::now(), 0.0);
    QVTestLog::Line("FAIL_DECLINE", "level=" + Text(qvP->current_level) + " cut=now, " + Policy::Fixed(dropped, 2) +
                                        "s of hold dropped");
    Schedule_Fail_Cut(0);
  });
  if (!calm) outcome->Never_Hang(kCutAfterFailedDecline);
}

void FailStaging::Show_Wall_Mode_Feedback(bool close_shot) {
  if (!qvP->On_Own_Level()) return;
  Guard("DotGameManager.Show_Wall_Mode_Feedback", [&] {
    const auto* wall = QVPolicyBridge::WallFor(qvP);
    const int level = qvP->current_level;
    if (!wall || !Policy::PolicyDecisions::IsInWallMode(wall, level, qvP->fail_count)) return;
    // The exchange stores this level and compares the one before. Coming from 40, a fail on 42
    // clears the best ratio and reports the wall as entered; the next fail on 42 keeps both as
    // they are.
    if (std::exchange(qvP->wall_best_ratio_level, level) != level) {
      qvP->wall_best_ratio = 0;
      QVJourneyFunnel::Wall_Entered(qvP, level);
      if (game->Core_Feel().WallEntryPulse) qvP->qv_vibration_manager->Heavy_Vibrate();
    }
    if (!wall->show_attempt_counter) return;
    const bool best = qvP->dot_completion_ratio > qvP->wall_best_ratio + kNewBest;
    // Stored and reported before the return for classic labels, so a best counts even where no
    // words tell of it.
    if (best) {
      qvP->wall_best_ratio = qvP->dot_completion_ratio;
      QVJourneyFunnel::Note_Action(qvP, "best:" + Text(level));
    }
    if (game->Core_Feel().ClassicLabels) return;
    // These words replace the verdict said just before. A fail_count of 3 reads TRY 4.
    if (!best) return game->hud->Say_On_Hub(close_shot ? "SO CLOSE" : "TRY " + Text(qvP->fail_count + 1), 3.4f);
    game->hud->Say_On_Hub("BEST YET", 3.1f);
    qvP->qv_vibration_manager->Medium_Vibrate();
    const auto audio = qvP->qv_audio_manager;
    audio->Play_Dot_Landed(0.7f);
    After(0.1f, [audio] { audio->Play_Dot_Landed(1); });
  });
}

void FailStaging::Focus_Time_Out_Card(float delay, float travel) {
  Guard("DotGameManager.Focus_Time_Out_Card", [&] {
    const auto card = game->hud->time_card.ref();
    const auto rect = card->find<engine::Rect>();
    if (!rect) return;
    // The home is noted once and the card put back there before each move, so a second focus
    // doesn't start from a card already moved and enlarged.
    if (!game->hud->time_card_home) game->hud->time_card_home = {rect->position(), card->scale()};
    game->hud->Restore_Time_Card_Home();
    const auto home = *game->hud->time_card_home;
    // The taller the canvas, the nearer to 820: at 2778 units it is 820 itself, while at 1389 a
    // card at home on 400 goes halfway, to 610.
    const float focus = engine::Mix(home.at.y, kTimeOutCardFocusY, engine::Screen::canvas().y / kUsualHeight);
    // Cancels the parent's own offset: under a parent at 120 the card goes to -120, which adds up
    // to 0.
    const float middle = -card->parent()->position().x;
    engine::Tween::Value(card, 0, 1, travel,
                         [=](float t) {
                           rect->set_position(engine::Mix(home.at, engine::Vec2{middle, focus}, t));
                           card->set_scale(home.scale * engine::Mix(1, kTimeOutCardFocusScale, t));
                         })
        .Delay(delay)
        .Ease(engine::Ease::OutBack);
  });
}

}  // namespace QV
