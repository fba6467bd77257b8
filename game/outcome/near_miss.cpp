// What has just failed: marked on the board, and forgiven now and then.
#include "core/preferences.h"
#include "core/reliability.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/outcome/continue_offer.h"
#include "game/outcome/dot_light_dark_manager.h"
#include "game/outcome/fail_staging.h"
#include "game/outcome/highlight_overlap.h"
#include "journal/journey_funnel.h"
#include "policy/rules/policy_decisions.h"
#include "progress/midnight.h"
#include "progress/sticky_monkey.h"
#include "remote/policy_bridge.h"

namespace QV {

void FailStaging::Judge(const Failure& failure) {
  what = failure;
  const bool touched = what.shot && what.met;
  if (what.shot) Mark_Overlap();
  if (touched && !what.focus) what.focus = (what.shot->world_position() + what.met->world_position()) * 0.5f;
  if (what.focus) {
    if (!game->collision_focus) game->collision_focus = engine::Object::Make("Collision_Focus");
    game->collision_focus->set_world_position(*what.focus);
  }
  if (touched && game->classicMode()) Forgive();
}

void FailStaging::Mark_Overlap() {
  game->highlight_overlap->Mark(*what.shot, *(what.met ? what.met : what.shot), BoardColours::Of(*qvP).pale_ink);
  game->highlight_overlap->Start_Overlap_Flash();
}

void FailStaging::Forgive() {
  if (!qvP->On_Own_Level() || QVMidnight::On(qvP)) return;
  const float progress = game->Level_Progress();
  if (what.close && Policy::PolicyDecisions::ShouldForgiveNearMiss(
                        QVPolicyBridge::WallFor(qvP), qvP->current_level, forgiven_this_attempt,
                        QVJourneyFunnel::Forgiven_This_Session, qvP->fail_count, progress)) {
    if (ContinueOffer::Continue_Test_Mode()) {
      engine::Log(
          "DotGameManager - [TEST MODE] free forgiveness suppressed so the rewarded continue offer can be tested on "
          "this failure.");
    } else {
      forgiven_this_attempt += 1;
      QVJourneyFunnel::Forgiveness_Granted(qvP, qvP->current_level);
      Grant_Last_Shot();
    }
  }
  if (!forgiven_this_shot && !ContinueOffer::Continue_Test_Mode() &&
      QVStickyMonkey::Last_Shot(qvP, game->totalDots, progress,
                                outcome->continue_offer->Rewarded_Continue_Possible())) {
    Grant_Last_Shot();
    sticky_last_shot_this_shot = true;
  }
}

void FailStaging::Grant_Last_Shot() {
  game->retry_last_dot = forgiven_this_shot = game->highlight_overlap->forgiven = true;
  game->retry_dots_remaining = game->totalDots;
}

void FailStaging::Clear() {
  engine::Cancel(std::exchange(fail_cut_id, -1));
  fail_started_at = fail_cut_due_at = fail_cut_remaining = -1;
  fail_offer_shown = false;
  what = {};
}

}  // namespace QV
