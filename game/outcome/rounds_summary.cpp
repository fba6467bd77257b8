// What a rounds run came to, and one more life for a rewarded ad.
#include <algorithm>

#include "ads/advertising_manager.h"
#include "base/numbers.h"
#include "core/audio_manager.h"
#include "core/button_press.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/theme.h"
#include "core/vibration_manager.h"
#include "core/widgets.h"
#include "engine/engine.h"
#include "game/outcome/plus_manager.h"
#include "game/outcome/rules/rounds.h"
#include "journal/journey_funnel.h"
#include "policy/rules/core/rounds.h"
#include "remote/firebase_manager.h"
#include "social/google_play_services.h"

namespace QV {
namespace {

using engine::Guard;
using Policy::Rounds, Policy::Text;

constexpr float kUsualHold = 4.5f;
constexpr float kVerdictAfter = 0.4f;  // the ball comes home through its place
constexpr engine::Vec2 kRevive{820, 150};
constexpr float kReviveY = -470, kReviveAfter = 0.9f, kReviveSeconds = 0.35f, kReviveWords = 64, kReviveInner = 740;

}  // namespace

void PlusManager::Show_Run_Summary() {
  const bool shown = Guard("PlusManager.Show_Run_Summary", [this] {
    const int score = qvP->plus_current_score;
    const bool best = score >= 1 && score > qvP->rounds_best_at_start;
    showing_summary = true;
    best ? Show_Green_Overlay() : Show_Overlay(Theme::kFailed, Theme::kOnColour);
    summary->set_active(true);
    cancel->set_active(false);
    pre_game_views->find<engine::Button>()->key = engine::Key::Back;  // the cross has it elsewhere
    tap_hint->object().set_active(true);
    summary_number->set_text(Text(score));
    summary_word->set_text(score == 1 ? "ROUND" : "ROUNDS");
    Run(Animate_Text_Label(verdict.ref(), best ? "NEW BEST!" : "BEST " + Text(qvP->plus_top_score), 0.2f, 0.06f,
                           kVerdictAfter));
    if (const auto haptics = qvP->qv_vibration_manager) best ? haptics->Medium_Vibrate() : haptics->Light_Vibrate();
    if (best) {
      if (qvP->qv_audio_manager) qvP->qv_audio_manager->Play_Success_Sound();
      if (const auto games = qvP->qv_google_play_services)
        games->PostScoreToLeaderboardAndroid(score, games->leaderboard_id_2);
    }
    if (qvP->qv_firebase_manager)
      qvP->qv_firebase_manager->LogFirebaseAnalyticsEventValue("jj_plus_run_end", "score", score);
    Close_Summary_In(Offer_Revive() ? std::clamp(Rounds_Policy().rounds_revive_hold_seconds, 3.0f, 30.0f) : kUsualHold);
  });
  if (!shown) Summary_Done();
}

void PlusManager::Close_Summary_In(float seconds) {
  engine::Cancel(summary_timer_id);
  summary_timer_id = After(seconds, [this] {
    if (showing_summary) Summary_Done();
  });
}

void PlusManager::Summary_Done() {
  Guard("PlusManager.Summary_Done", [this] {
    engine::Cancel(std::exchange(summary_timer_id, -1));
    showing_summary = revive_pending = qvP->rounds_run_over = false;
    Clear_Revive_Button();
    Go_Home();
  });
}

// --- one more life

bool PlusManager::Offer_Revive() {
  return Guard("PlusManager.Offer_Revive", false, [this] {
    if (qvP->plus_lives_left > 0) return false;  // who leaves a run has lost nothing that an ad could bring back
    const auto ads = qvP->qv_advertising_manager;
    if (!Rounds::ReviveOffered(&Rounds_Policy(), qvP->rounds_revives_used, ads && ads->Return_Rewarded_Loaded()))
      return false;
    engine::Object& button = engine::Object::Make("Rounds_Revive", summary.ref());
    button.add<engine::Rect>(engine::Vec2{0, kReviveY * Squeeze()}, kRevive);
    auto& pill = button.add<engine::Image>();
    pill.colour = words_colour;
    pill.corner = Theme::kRound;
    pill.outline = Theme::kOutline;
    engine::Object& label = engine::Object::Make("Label", button);
    label.add<engine::Rect>(engine::Vec2{}, engine::Vec2{kReviveInner, kRevive.y});
    auto& words = label.add<engine::Text>();
    words.style = Theme::Style(Theme::Type::Button);
    words.style.size = kReviveWords;
    words.colour = words_colour;
    words.set_text("WATCH AD  ·  +1 LIFE");
    auto& press = button.add<engine::Button>();
    press.on_click = [this] { Watch_Ad_To_Revive(); };
    press.costs = true;
    button.add<AnimateButtonPressStates>();
    button.set_scale(0);
    engine::Tween::Scale(button, 1, kReviveSeconds).Delay(kReviveAfter).Ease(engine::Ease::OutBack).Then([this] {
      QVJourneyFunnel::Offer_Shown(qvP, "rounds_revive");
    });
    revive_button = button;
    return revive_pending = true;
  });
}

void PlusManager::Clear_Revive_Button() { engine::Destroy(std::exchange(revive_button, {})); }

// From here on the summary waits for the ad, not for the clock.
void PlusManager::Watch_Ad_To_Revive() {
  if (!revive_pending) return;
  qvP->Menu_Tap();
  engine::Cancel(std::exchange(summary_timer_id, -1));
  Clear_Revive_Button();
  qvP->qv_advertising_manager->Show_Rewarded(AdPurpose::Rounds_Revive,
                                             [self = Ref<PlusManager>(*this)](AdAnswer answer) {
                                               if (self) self->Revive_Answered(answer == AdAnswer::Rewarded);
                                             });
}

void PlusManager::Revive_Answered(bool rewarded) {
  if (!std::exchange(revive_pending, false)) return engine::Log("PlusManager - revive NOT granted: no offer pending.");
  if (!rewarded) return Close_Summary_In(kUsualHold);
  if (!Guard("PlusManager.Grant_Rounds_Revive", [this] { Grant_Rounds_Revive(); })) Summary_Done();
}

// The run goes on after the last round that it passed.
void PlusManager::Grant_Rounds_Revive() {
  showing_summary = qvP->rounds_run_over = false;
  qvP->rounds_revives_used += 1;
  qvP->plus_lives_left = Rounds::ReviveLives(&Rounds_Policy());
  qvP->rounds_life_pending = qvP->jj_plus_new_level = true;
  QVJourneyFunnel::Offer_Taken(qvP, "rounds_revive");
  Load_Game();
}

}  // namespace QV
