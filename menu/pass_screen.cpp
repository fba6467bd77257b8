/*
 * Fills the lines shown with a result and settles how sharing is offered after a pass. A pass
 * worth sharing either opens its card through the menu's cards or lights and pulses the share
 * button; the invitation waits a moment and goes through the same cards.
 */
#include "menu/pass_screen.h"

#include "base/numbers.h"
#include "core/preferences.h"
#include "engine/engine.h"
#include "menu/arrival_cards.h"
#include "menu/ball.h"
#include "menu/buttons.h"
#include "menu/menu_manager.h"
#include "menu/rules/result_texts.h"
#include "menu/social_buttons.h"
#include "progress/daily_challenge_state.h"
#include "progress/midnight.h"
#include "progress/own_level.h"
#include "progress/phoenix.h"
#include "social/share_cards.h"
#include "social/share_manager.h"

namespace QV {
namespace {

using engine::Ease, engine::Guard, engine::Tween;
using Policy::ResultTexts, Policy::Text;

constexpr float kInvitationAfter = 1.2f;
constexpr float kSharePulseAfter = 0.9f, kSharePulseSeconds = 0.22f, kSharePulse = 1.08f;

}  // namespace

// A failed level of the player's own keeps the ball and its lines.
void PassScreen::Greet_Daily() {
  using Daily = QVDailyChallengeState;
  using Words = Policy::DailyChallenge::State;
  Logged("Greet_Daily", [this] {
    const std::string summary = Words::History::SummaryFor(Daily::Scorecard(Daily::Tracked_Days()));
    const std::string streak = Words::StreakFor(Daily::Read());
    // The line break is added only with a streak to follow it, so the card does not end in an
    // empty line.
    if (qvP->level_failed) return menu->cards->Tell(summary + (streak.empty() ? "" : "\n" + streak));
    level_passed_timestamp->set_text(summary);
    level_passed_counter->set_text(streak);
  });
}

// Shown again on a later day the pass still took as long as it did.
void PassScreen::Set_Passed_Timestamp_Str() {
  Logged("Set_Passed_Timestamp_Str", [this] {
    const auto pass = QVOwnLevel::Last_Pass(qvP);
    Set_Nav_Visible(level_passed_timestamp->object(), pass.has_value());
    level_passed_counter->set_text(ResultTexts::PassedOnAttempt(qvP->fail_count_final, pass.has_value()));
    // Without a recorded pass there is no time to tell: the first line is hidden and the counter
    // moves up into its place.
    if (!pass) return level_passed_counter->object().set_y(level_passed_timestamp->object().position().y);
    const int level = QVPhoenix::Shown_Level(qvP, QVMidnight::Level_Just_Passed(qvP));
    level_passed_timestamp->set_text(ResultTexts::PassedIn(level, pass->started, pass->passed));
  });
}

void PassScreen::Note_Share_Moment(int level_passed, int tries) {
  Guard("MenuManager.Note_Share_Moment", [&] {
    const bool requested = QVShareManager::Take_Pass_Share_Request(level_passed);
    const auto moment = QVShareCards::Note_Pass(qvP, level_passed, tries, requested);
    if (!moment) return;
    const auto& share = qvP->qv_share_manager;
    // A request without a share manager falls through to the badge and the pulse.
    if (requested && share) {
      pass_share_opening = true;
      Set_Nav_Visible(menu->social->share_promo_notif, false);
      // share and moment are captured by value, as the card may be opened after this method has
      // returned.
      return menu->cards->Ask_Then([share, moment = *moment] { share->Share_Card(moment, "pass_share"); });
    }
    Set_Nav_Visible(menu->social->share_promo_notif, true);
    Pulse_Share_Button();
  });
}

void PassScreen::Let_Invitation_Come() {
  if (!QVShareCards::Invitation(qvP) || !qvP->qv_share_manager) return;
  // The invitation is checked now, to start no needless timer, and again when its turn comes, as
  // it may have lapsed meanwhile. It is noted only if Share_Card reports success, so one that did
  // not open can come again.
  After(kInvitationAfter, [this] {
    menu->cards->Ask_Then([state = qvP] {
      const auto moment = QVShareCards::Invitation(state);
      if (moment && state->qv_share_manager->Share_Card(*moment, "first_wall_invite")) QVShareCards::Note_Invited();
    });
  });
}

void PassScreen::Pulse_Share_Button() {
  if (!menu->buttons->share_button || !menu->buttons->share_button->active()) return;
  // The scale at rest is kept and set again at the end, so that repeated pulses leave no drift.
  const engine::Vec3 rest = menu->buttons->share_button->scale();
  Tween::Scale(menu->buttons->share_button, rest * kSharePulse, kSharePulseSeconds)
      .Delay(kSharePulseAfter)
      .Ease(Ease::OutQuad)
      .PingPong(1)
      .Then([this, rest] { menu->buttons->share_button->set_scale(rest); });
}

}  // namespace QV
