/*
 * Shows the player's figures on one card, with buttons to share them or go on to the calendar.
 * Make reads the preferences while it builds the card: the rank part is added only where XP is
 * visible, and Numbers gathers the rest for StatsCard::Compose, which returns it as one text.
 * Nothing here refreshes the figures while the card is open. Both buttons ignore a press that
 * Tap_Counts turns down.
 */
#include "menu/views/stats_view.h"

#include <algorithm>

#include "base/numbers.h"
#include "core/alert_view_manager.h"
#include "core/card.h"
#include "core/install.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "engine/deferred.h"
#include "journal/journey_funnel.h"
#include "platform/services.h"
#include "platform/share_sheet.h"
#include "policy/rules/policy_decisions.h"
#include "progress/days.h"
#include "progress/midnight.h"
#include "progress/phoenix.h"
#include "progress/rules/stats_card.h"
#include "progress/rules/streak_rewards.h"
#include "progress/xp.h"
#include "remote/policy_bridge.h"
#include "social/own_promos.h"
#include "social/share_manager.h"

namespace QV {
namespace {

using engine::Align, engine::Vec2;
using Ink = Widgets::Ink;
using Policy::PolicyDecisions, Policy::StreakTarget;
using Theme::Type;

constexpr float kStatsRest = 80, kStatsWide = 956, kBar = 24, kRankRoom = 150, kRankUp = 36, kNextDown = 58,
                kStatsOutSeconds = 0.4f;

// Gives the share of the way from this rank's threshold to the next. With thresholds 100 and 300,
// 150 XP gives 50 / 200 = 0.25. The highest rank has no next threshold, so it returns a full bar
// before the lookup could read past the end. The clamp keeps the share between 0 and 1.
float Rank_Progress(int xp) {
  const int rank = PolicyDecisions::XpRank(xp);
  const auto& from = PolicyDecisions::XpRankThresholds;
  if (rank + 1 >= static_cast<int>(from.size())) return 1;
  const auto at = static_cast<std::size_t>(rank);
  return std::clamp(static_cast<float>(xp - from[at]) / static_cast<float>(from[at + 1] - from[at]), 0.0f, 1.0f);
}

std::string Next_Rank(int xp, int left) {
  const int top = static_cast<int>(PolicyDecisions::XpRankNames.size()) - 1;
  // Capped at the last name, so the index stays within the list at the highest rank, where there
  // is no next one.
  const auto next = static_cast<std::size_t>(std::min(PolicyDecisions::XpRank(xp) + 1, top));
  return left < 1 ? "Highest rank reached"
                  : Policy::Grouped(left) + " to " + std::string(PolicyDecisions::XpRankNames[next]);
}

// Once the player has met ranks: which one, and how far to the next.
void Add_Rank(Card& card, QVPreferences& state) {
  const int xp = state.skill_rating;
  const Widgets on = card.on().Under(card.Picture("Rank", {kStatsWide, kRankRoom}));
  const auto words = [&](std::string_view name, const std::string& text, Vec2 at, Type type, Align align, float alpha) {
    auto& label = on.Words(name, text, at, type, Ink::Ink, alpha);
    label.style.align = align;
  };
  // The labels sit at x -478 and 478, the two ends of the 956 wide bar, and are aligned to those
  // ends, so longer text grows towards the middle.
  words("Rank_Name", Policy::Upper(QVXp::Rank_Name(state)), {-kStatsWide / 2, kRankUp}, Type::Row, Align::Left, 1);
  words("Xp", Policy::Grouped(xp) + " XP", {kStatsWide / 2, kRankUp}, Type::Row, Align::Right, 1);
  words("Next_Rank", Next_Rank(xp, QVXp::To_Next_Rank(state)), {kStatsWide / 2, -kNextDown}, Type::Caption,
        Align::Right, Theme::kSecondText);
  on.Plate("Track", {0, -kBar / 2}, {kStatsWide, kBar}, Ink::Ink, Theme::kTrack);
  // Lies exactly over the track, with the same place and size; the track shows wherever the blue
  // fill from the left has not reached.
  auto& bar = on.Plate("Bar", {0, -kBar / 2}, {kStatsWide, kBar}, Ink::Blue);
  bar.fill = engine::Image::Fill::FromLeft;
  bar.amount = Rank_Progress(xp);
}

std::string Numbers(const Ref<QVPreferences>& state) {
  const auto* streak = QVPolicyBridge::StreakFor(state);
  const bool zoom = QVPromos::Unlocked("zoom");
  const auto started = Policy::ParseDate(QVInstall::Date(), "dd_MM_yyyy");
  // Levels go through Shown_Level, so that the list uses the numbers the player sees. The longest
  // streak is the larger of the stored and the running one: stored 12 and running 15 give 15. An
  // install date that does not parse leaves StartedOn empty.
  return Policy::StatsCard::Compose(
      {.RewardTarget = std::string(StreakTarget::TargetFor(streak, state->play_streak, zoom)),
       .RewardDays = StreakTarget::DaysRemaining(streak, state->play_streak, zoom),
       .NextMedalLevel = QVPhoenix::Shown_Level(state, state->Next_Medal_Level()),
       .WorldRank = state->user_current_rank,
       .LevelsPassed = QVMidnight::Levels_Passed(state),
       .FirstTryPasses = state->first_try_passes,
       .DotsShot = state->dots_shot,
       .DotsLanded = state->dots_landed,
       .LevelFails = state->levels_failed,
       .MostFailedLevel = QVPhoenix::Shown_Level(state, state->most_failed_level),
       .CurrentStreak = state->play_streak,
       .LongestStreak = std::max(state->longest_streak, state->play_streak),
       .DaysPlayed = QVDays::Get_Total_Play_Dates(state),
       .StartedOn = started ? Policy::FormatDate(*started, "d MMM yyyy") : ""});
}

}  // namespace

Ref<engine::Object> QVStatsView::Make() {
  return Make_Card_View<QVStatsView>("Stats_View", kStatsRest, [](QVStatsView& view, Card& card) {
    view.Check_QVP();
    QVPreferences& state = *view.qvP;
    card.Title("Stats");
    if (PolicyDecisions::XpIsVisible(QVPolicyBridge::XpFor(view.qvP), QVJourneyFunnel::Max_Level(view.qvP),
                                     QVDays::Get_Total_Play_Dates(state)))
      Add_Rank(card, state);
    else
      card.Picture("Air", {kStatsWide, 0});  // the list needs some below the title
    auto& words = card.Words(Numbers(view.qvP));
    words.style.align = Align::Left;
    words.style.size = Theme::Style(Type::Row).size;
    words.style.line_height = 1.5f;
    words.colour.a = 1;  // its tags say what is quieter
    if (platform::Services::Get().share_sheet->Exists() && !QVMidnight::On(view.qvP))
      card.Choice("Share_Stats", "Share", [&view] { view.Share_Stats(); }).costs = true;
    card.Choice("Calendar", "Calendar", [&view] { view.View_Days(); });
  });
}

void QVStatsView::Share_Stats() {
  if (!Tap_Counts()) return;
  qvP->Menu_Tap();
  const auto& share = qvP->qv_share_manager;
  if (!share) return;
  share->Log_Share_Event("stats_tap", "from=MenuManager.Share_Stats");
  share->Prefetch_Link_Preview();
  share->Screenshot_Success_Share();
}

void QVStatsView::View_Days() {
  if (!Tap_Counts()) return;
  qvP->Menu_Tap();
  // The callback holds the alert view manager itself and not this view, so it does not need the
  // view to be alive when it runs.
  Give_Way_To([cards = qvP->qv_alert_view_manager] { cards->Show_Calendar_View(); }, 2, kStatsOutSeconds);
}

}  // namespace QV
