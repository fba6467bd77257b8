/*
 * Leads from a finished level to the next attempt, with at most one interruption. End_Level_Skip
 * records the result and then tries a push prompt, an ad and a card of the game's own, in that
 * order; the first that shows ends the search. The next attempt starts through Reload_Scene, or
 * through reload_game_after_view when a view has to close first. If nothing shows, a new player
 * who failed may get a short countdown before the reload.
 */
#include "game/outcome/skip_road.h"

#include <vector>

#include "ads/advertising_manager.h"
#include "core/alert_view_manager.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/theme.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/outcome/fail_staging.h"
#include "game/outcome/game_hud.h"
#include "game/outcome/highlight_overlap.h"
#include "game/outcome/retry_view.h"
#include "policy/rules/policy_decisions.h"
#include "policy/rules/retention_policies.h"
#include "progress/interruptions.h"
#include "progress/midnight.h"
#include "remote/policy_bridge.h"
#include "social/google_play_services.h"
#include "social/own_promos.h"
#include "social/push.h"
#include "social/share_record.h"

namespace QV {
namespace {

using Policy::PolicyDecisions;

constexpr int kPausedLevels = 5;  // a new player's first fails are given a moment

}  // namespace

void SkipRoad::End_Level_Skip() {
  End_Level_Data();
  QVInterruptions::Record_Level_End();
  if (qvP->qv_push && qvP->qv_push->Maybe_Soft_Prompt_iOS()) {
    // The flag leaves the reload to the closing of the prompt, so neither ad nor card may follow
    // here.
    qvP->reload_game_after_view = true;
    return;
  }
  const auto ads = qvP->qv_advertising_manager;
  if (!ads) return Return_Promo_View();
  if (!ads->banner_ad_load_started) ads->Load_Banners();
  // The answer can come after this part is gone, so the lambda holds its own Ref and tests it
  // before use.
  const auto answered = [self = Ref<SkipRoad>(*this)](AdAnswer answer) {
    // Only an ad that wasn't shown makes room for a card; any other answer goes straight to the
    // reload.
    if (self) answer == AdAnswer::Not_Shown ? self->Return_Promo_View() : self->Reload_Scene();
  };
  ads->Show_Rewarded(AdPurpose::In_Passing, answered, true);
  // Cleared after the request, so code that Show_Rewarded runs at once still sees the old value.
  qvP->first_attempt_today = false;
}

// A pass has been booked when it happened.
void SkipRoad::End_Level_Data() {
  // Reload_Scene makes this call again, because it can also be entered without End_Level_Skip. One
  // finished level may therefore pass through it twice.
  outcome->fail->Bank_Fail_Before_Game_Reload();
  if (!qvP->level_passed || !qvP->On_Own_Level() || !qvP->qv_google_play_services) return;
  auto& games = *qvP->qv_google_play_services;
  games.PostScoreToLeaderboardAndroid(qvP->current_level, games.leaderboard_id);
}

void SkipRoad::Reload_Scene() {
  outcome->fail->Bank_Fail_Before_Game_Reload();
  qvP->LoadNextSceneAsync("Game");
}

// --- a card of our own, whose close begins the next attempt

void SkipRoad::Return_Promo_View() {
  const bool shown = engine::Guard("DotGameManager.Return_Promo_View", false, [this] {
    const std::string name = Promo_Due();
    if (name.empty()) return false;
    // Set before the card opens, so that even a card closed at once leads on to the reload. It is
    // taken back below if no card stands.
    qvP->reload_game_after_view = true;
    QVPromos::Open(qvP, name);
    const bool stands = qvP->qv_alert_view_manager->External_Card_Showing();
    // The medal is noted only once the card is really up; medal_asked_about is above 0 only if
    // Asks_To_Share_A_Medal chose it.
    if (stands && medal_asked_about > 0)
      QVShares::Note_Tier(PolicyDecisions::MedalTierIndex(qvP->Medal_Tiers(), medal_asked_about));
    return stands;
  });
  if (shown) return;
  qvP->reload_game_after_view = false;
  Retry_Pause_Due() ? Pause_Before_Retry() : Reload_Scene();
}

std::string SkipRoad::Promo_Due() {
  const auto* policy = QVPolicyBridge::PromoFor(qvP);
  if (!policy || !policy->enabled) return {};
  std::vector<Policy::PromoCandidate> pool;
  // The order matters: the code below reaches into the pool by index, and 2 is "reminders".
  for (const char* name : {"share", "rate", "reminders", "colors", "plus"})
    pool.push_back(QVPromos::Candidate(qvP, name));
  if (qvP->first_session)
    for (std::size_t i = 2; i < pool.size(); ++i) pool[i].eligible = false;
  if (qvP->level_passed) {
    // After a pass, reminders and then a medal come before the general choice. If Bypasses refuses
    // one of them, the answer is no card at all, not the next candidate.
    if (pool[2].eligible && QVPromos::Is_Reminders_Level(qvP))
      return QVPromos::Bypasses("reminders") ? "reminders" : "";
    if (qvP->played_today && Asks_To_Share_A_Medal()) return QVPromos::Bypasses("share") ? "share" : "";
  }
  return QVPromos::Choose(qvP, pool);
}

// More than a question: a yes also stores the level, which Return_Promo_View reads once the card
// is up.
bool SkipRoad::Asks_To_Share_A_Medal() {
  const int level = QVMidnight::Level_Just_Passed(qvP), fails = qvP->fail_count_final;
  const bool wall = PolicyDecisions::IsInWallMode(QVPolicyBridge::WallFor(qvP), level, fails);
  const bool rate = QVPromos::May_Ask_For_Rating(qvP, level, fails, wall);
  const bool share = QVPromos::May_Ask_For_Share(qvP, level) && !QVPromos::Auto_Share_Suppressed(qvP);
  // Passes won at the first try are left out, and sharing must win over asking for a rating.
  if (QVPromos::First_Try_Beat(qvP) || QVPromos::Preferred_Ask(qvP, rate, share) != "share") return false;
  medal_asked_about = level;
  return true;
}

// --- or a moment to breathe

bool SkipRoad::Retry_Pause_Due() const {
  return qvP->first_session && qvP->current_level <= kPausedLevels && qvP->level_failed && qvP->On_Own_Level() &&
         !outcome->leaving;
}

void SkipRoad::Pause_Before_Retry() {
  // Set first, since Retry_Pause_Due then refuses a second pause.
  outcome->leaving = true;
  game->highlight_overlap->Hide();
  // The view's own counter sets the delay, so the reload comes when the countdown ends.
  const int seconds = Build_Retry_View(game->hud->object(), Theme::kOnColour).counter;
  outcome->After_The_End(static_cast<float>(seconds), [this] { Reload_Scene(); });
}

}  // namespace QV
