#include "menu/jump_ahead.h"

#include "base/numbers.h"
#include "core/alert_view_manager.h"
#include "core/preferences.h"
#include "engine/guard.h"
#include "menu/arrival_cards.h"
#include "menu/ball.h"
#include "menu/daily_entry.h"
#include "menu/medals.h"
#include "menu/menu_manager.h"
#include "menu/pass_screen.h"
#include "menu/play.h"
#include "menu/replay.h"
#include "menu/settings.h"
#include "progress/jump_ahead.h"
#include "progress/phoenix.h"
#include "progress/rules/jump_ahead.h"
#include "progress/rules/launch_cards.h"
#include "remote/policy_bridge.h"

namespace QV {

constexpr float kOfferAfter = 0.9f;

void JumpAheadEntry::Prepare_Offer() {
  CancelTimer("Offer_Jump_Ahead_Timed");
  jump_offer_pending = QVJumpAhead::Arrival_Due(qvP);
  if (jump_offer_pending) Once("Offer_Jump_Ahead_Timed", kOfferAfter, [this] { Offer_Jump_Ahead_Timed(); });
}

void JumpAheadEntry::Offer_Jump_Ahead_Timed() {
  menu->cards->Ask_Then([this] { Offer_Jump_Ahead_If_Due(); });
}

// Once an arrival: after a moment, or when the player is about to go on.
bool JumpAheadEntry::Offer_Jump_Ahead_If_Due() {
  CancelTimer("Offer_Jump_Ahead_Timed");
  if (!std::exchange(jump_offer_pending, false)) return false;
  return QVJumpAhead::Maybe_Offer(qvP,
                                  [this] { return menu->cards->Claim_Launch_Card(Policy::LaunchCards::JumpAhead); });
}

void JumpAheadEntry::Start_Jump_Ahead() {
  engine::Guard("MenuManager.Start_Jump_Ahead", [this] {
    QVJumpAhead::Taken(qvP);
    qvP->Choose_Attempt(Whose::JumpAhead,
                        Policy::JumpAhead::ChallengeLevel(QVPolicyBridge::CoreFor<Policy::JumpAheadCore>(qvP)));
    menu->settings->Fast_Close_Settings();
    menu->play->Play_Pressed(false);
  });
}

void JumpAheadEntry::Exit_Jump_Ahead() {
  engine::Guard("MenuManager.Exit_Jump_Ahead", [this] {
    const std::string line = QVJumpAhead::Take_Hand_Back_Line(qvP);
    menu->daily->Exit_Daily_Mode();
    menu->ball->Print_On_Ball(*menu->pass_screen->level_hero, Policy::Text(QVPhoenix::Shown_Own_Level(qvP)));
    if (!line.empty()) menu->cards->Tell(line);
    menu->medals->Let_Skipped_Ceremony_Come();
  });
}

}  // namespace QV
