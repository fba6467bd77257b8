#include "social/own_promos.h"

#include <algorithm>

#include "ads/rules/allocator.h"
#include "base/date_stamps.h"
#include "core/alert_view_manager.h"
#include "core/preferences.h"
#include "core/stored.h"
#include "core/today.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "journal/journey_funnel.h"
#include "platform/review.h"
#include "platform/services.h"
#include "platform/share_sheet.h"
#include "policy/rules/core/reminders.h"
#include "policy/rules/policy_decisions.h"
#include "policy/rules/retention_policies.h"
#include "policy/rules/simple_surfaces.h"
#include "progress/days.h"
#include "progress/interruptions.h"
#include "progress/journey_day_state.h"
#include "progress/player_context.h"
#include "progress/rules/engagement.h"
#include "remote/experiment_arms.h"
#include "remote/policy_bridge.h"
#include "social/notification_manager.h"
#include "social/rating_record.h"
#include "social/share_record.h"

namespace QV {
namespace {

using State = QVPromos::State;
using Policy::PromoScheduler;

constexpr int kReminderLevels[] = {12,  40,  86,  101, 114, 175, 225, 275, 330, 360, 390, 420,
                                   450, 480, 510, 540, 570, 600, 640, 710, 820, 930, 1043};
constexpr Stored<std::string> kShownToday{"daily_promo_any"};  // "03_06_2026|2", the day first
constexpr StoredEach<std::string> kRemoteCard{"", "_promo"};   // by day

const Policy::SharePolicy& Share_Policy(State state) { return Policy::OrShipped(QVPolicyBridge::ShareFor(state)); }
bool Can_Rate() { return platform::Services::Get().review->Exists(); }
bool Can_Share() { return platform::Services::Get().share_sheet->Exists(); }

bool Rate_Eligible(State state) {
  const int since = QVRating::Days_Since_Last_Ask();
  return Can_Rate() && !state->user_rated && !state->prompt_rate && state->played_today &&
         state->last_rate_level != state->current_level &&
         (since < 0 || since >= Share_Policy(state).rate_min_days_between_asks);
}

bool Share_Eligible(State state) {
  return Can_Share() && state->played_today && state->share_prompt_counter < Share_Policy(state).share_max_asks &&
         state->last_share_level != state->current_level && !QVPromos::Auto_Share_Suppressed(state);
}

bool Reminders_Eligible(State state) {
  return state->played_today && !(state->device_push_state && state->daily_reminders_state) &&
         QVNotificationManager::Reminders_Card_Allowed(state);
}

bool Colors_Eligible(State state) {
  return !QVPromos::Unlocked("colors") && !state->prompt_colors_view && state->custom_dot_color.empty() &&
         state->custom_background_color.empty();
}

bool Zoom_Eligible(State state) {
  return !QVPromos::Unlocked("zoom") && !state->prompt_zoom && !state->first_session && state->played_today;
}

bool Plus_Eligible(State state) { return !state->prompt_jj_plus && state->played_today; }

void Open_Rate(QVPreferences& state, PromoShare&&) {
  state.qv_alert_view_manager->Show_Rate_View();
  state.qv_alert_view_manager->When_Seen([&state] { QVRating::Note_Ask(state); });
}

void Open_Share(QVPreferences& state, PromoShare&& share) {
  state.qv_alert_view_manager->Show_Share_View(share.surface, std::move(share.moment), std::move(share.opener));
  state.qv_alert_view_manager->When_Seen([&state] {
    state.last_share_level = state.current_level;
    state.share_prompt_counter += 1;
  });
}

struct Promo {
  std::string_view name;
  int QVPreferences::*arrivals;  // since it was last shown
  bool QVPreferences::*prompted;
  std::string_view shown;  // the key of what its card unlocks: "true" once it did, or once it was won
  bool (*eligible)(State);
  void (*open)(QVPreferences&, PromoShare&&);
};
using P = QVPreferences;
constexpr Promo kPromos[] = {
    {"rate", &P::promo_rate_counter, &P::prompt_rate, "", Rate_Eligible, Open_Rate},
    {"share", &P::promo_share_counter, &P::prompt_share_jj, "", Share_Eligible, Open_Share},
    {"reminders", &P::promo_reminders_counter, &P::promo_reminders, "", Reminders_Eligible,
     [](P& state, PromoShare&&) { state.qv_alert_view_manager->Show_Reminders_View(); }},
    {"colors", &P::promo_custom_colors_counter, &P::prompt_colors_view, "promo_custom_color_shown", Colors_Eligible,
     [](P& state, PromoShare&&) {
       state.qv_alert_view_manager->Show_Custom_Color_View("Colors Unlocked!", "Continue", true);
       state.prompt_menu = false;
     }},
    {"zoom", &P::promo_custom_zoom_counter, &P::prompt_zoom, "promo_custom_zoom_shown", Zoom_Eligible,
     [](P& state, PromoShare&&) {
       state.qv_alert_view_manager->Show_Custom_Zoom_View("Zoom Unlocked!", "Keep Zoom");
       state.prompt_menu = false;
     }},
    {"plus", &P::promo_jj_plus_counter, &P::prompt_jj_plus, "promo_jj_plus_shown", Plus_Eligible,
     [](P& state, PromoShare&&) { state.qv_alert_view_manager->Show_Jj_Plus_View(); }},
};

const Promo* Find(std::string_view name) {
  const auto* promo = std::ranges::find(kPromos, name, &Promo::name);
  return promo == std::end(kPromos) ? nullptr : promo;
}

void Note_Shown(State state, const Promo& promo) {
  state->promo_break_up = 0;
  kShownToday.Set(Play_Date() + "|" + Policy::Text(QVPromos::Shown_Today() + 1));
  QVJourneyFunnel::Promo_Shown(state, promo.name);
  state->Keep(promo.arrivals, 0);
  if (!promo.shown.empty()) QVPromos::Unlock(promo.name);
  (*state).*promo.prompted = true;
  ZSecurePrefs::Save();
  state->Debug("QVPromos - shown: " + std::string(promo.name));
}

}  // namespace

// --- which one is due

Policy::PromoCandidate QVPromos::Candidate(State state, std::string_view name) {
  const Promo& promo = *Find(name);
  const bool rate = name == "rate";
  return {.name = std::string(name),
          .counter = (*state).*promo.arrivals,
          .eligible = promo.eligible(state),
          .dismissals = QVJourneyFunnel::Promo_Dismissals(name),
          .shows_lifetime = rate ? QVRating::Asks_Made(Share_Policy(state).rate_ask_window_days)
                                 : QVJourneyFunnel::Promo_Shows(name)};
}

int QVPromos::Shown_Today() {
  const auto parts = Policy::Split(kShownToday.Get(), '|');
  return parts.size() == 2 && parts[0] == Play_Date() ? Policy::ParseInt(parts[1]).value_or(0) : 0;
}

std::string QVPromos::Choose(State state, std::span<const Policy::PromoCandidate> pool) {
  const auto* policy = QVPolicyBridge::PromoFor(state);
  const Policy::PromoBudgetState budget{.attempts_since_last_promo = state->promo_break_up,
                                        .shown_this_session = QVJourneyFunnel::Promos_This_Session,
                                        .shown_today = Shown_Today()};
  if (!PromoScheduler::BudgetAllows(policy, &budget)) return {};
  const Policy::PlayerContext context = Player_Context(state);
  return PromoScheduler::SelectPromo(policy, &budget, pool,
                                     {.level_passed = state->level_passed,
                                      .level_failed = state->level_failed,
                                      .current_level = state->current_level,
                                      .days_played = QVDays::Get_Total_Play_Dates(state),
                                      .kill_switch = QVPolicyBridge::KillSwitchFor(state),
                                      .context = &context});
}

bool QVPromos::Bypasses(std::string_view name) {
  return PromoScheduler::BypassAllows(QVJourneyFunnel::Promo_Dismissals(name));
}

bool QVPromos::Is_Reminders_Level(State state) {
  const auto& tuned = Policy::OrShipped(QVPolicyBridge::CoreFor<Policy::RemindersCore>(state)).reminders_card_levels;
  const auto among = [&](const auto& levels) { return std::ranges::count(levels, state->current_level) > 0; };
  return QVExperiments::Simple_Mode(state) && !tuned.empty() ? among(tuned) : among(kReminderLevels);
}

void QVPromos::Open(State state, std::string_view name, PromoShare share) {
  const Promo* promo = Find(name);
  if (!promo) return state->Debug("QVPromos - Open unknown: " + std::string(name));
  promo->open(*state, std::move(share));
  state->qv_alert_view_manager->When_Seen([state, promo] { Note_Shown(state, *promo); });
}

void QVPromos::Count_Arrival(QVPreferences& state) {
  for (const Promo& promo : kPromos) state.*promo.arrivals += 1;
  state.promo_break_up += 1;
}

void QVPromos::Keep_Counts(const QVPreferences& state) {
  for (const Promo& promo : kPromos) state.Keep(promo.arrivals);
}

bool QVPromos::Remote_Card_Shown_Today() { return kRemoteCard.Has(Today()); }

void QVPromos::Note_Remote_Card() {
  kRemoteCard.Set(Today(), "consumed");
  kRemoteCard.Forget(Policy::DateStamps::Day(Days_Ago(1)));
  ZSecurePrefs::Save();
}

bool QVPromos::Unlocked(std::string_view name) { return Stored<std::string>(Find(name)->shown).Has(); }

void QVPromos::Unlock(std::string_view name) {
  Stored<std::string>(Find(name)->shown).Set("true");
  ZSecurePrefs::Save();
}

// --- after a pass

bool QVPromos::May_Ask_For_Rating(State state, int level, int fails, bool wall) {
  const auto* share = QVPolicyBridge::ShareFor(state);
  if (!share || !Can_Rate() || state->user_rated) return false;
  const bool available =
      Policy::PolicyDecisions::ShouldOfferRating(share, {.LevelJustPassed = level,
                                                         .Fails = fails,
                                                         .ClearedAWall = wall,
                                                         .IsInstallDay = state->first_session,
                                                         .DaysPlayed = QVDays::Get_Total_Play_Dates(state),
                                                         .AsksSoFar = QVRating::Asks_Made(share->rate_ask_window_days),
                                                         .LastAskLevel = state->last_rate_level,
                                                         .DaysSinceLastAsk = QVRating::Days_Since_Last_Ask()});
  if (!available && state->last_rate_level == state->current_level)
    QVInterruptions::Record_Rate_Ask_Blocked(state, "same_level");
  return available;
}

bool QVPromos::May_Ask_For_Share(State state, int level) {
  return Can_Share() &&
         Policy::PolicyDecisions::ShouldOfferMedalShare(QVPolicyBridge::ShareFor(state), state->Medal_Tiers(), level,
                                                        {.AlreadyShared = state->user_has_shared,
                                                         .IsInstallDay = state->first_session,
                                                         .SoFar = state->share_prompt_counter,
                                                         .LastTier = QVShares::Last_Tier()});
}

bool QVPromos::Auto_Share_Suppressed(State state) {
  return engine::Guard("QVPromos.Auto_Share_Suppressed", false, [&] {
    return Policy::SimpleSurfaces::Suppressed("auto_share_prompt", QVExperiments::Simple_Mode(state),
                                              QVPolicyBridge::CoreFor<Policy::SurfacesCore>(state),
                                              QVJourneyDayState::Days_Played_Index(state));
  });
}

bool QVPromos::First_Try_Beat(State state) {
  const auto* streak = QVPolicyBridge::StreakFor(state);
  if (!Policy::FirstTryBeat::ShouldMark(streak && streak->first_try_beat_enabled, state->level_passed,
                                        std::max(state->fail_count_final - 1, 0)))
    return false;
  QVInterruptions::Record_Suppression(
      Policy::Allocator::Select(Policy::FirstTryBeat::RegisteredMoment, {}, Ask_Limits(state)).Reason);
  return true;
}

std::string QVPromos::Preferred_Ask(State state, bool rate, bool share) {
  const auto winner = Policy::PolicyDecisions::PreferredAskVia159Explained(rate, share, Ask_Limits(state));
  if (winner.HasWinner) return std::string(winner.Key);
  QVInterruptions::Record_Suppression(winner.Reason);
  return {};
}

}  // namespace QV
