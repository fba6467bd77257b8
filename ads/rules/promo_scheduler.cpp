/*
 * Chooses which of the game's own promotions to show, if one is due, and the hour of the daily
 * reminder. SelectPromo checks the budget, scores each candidate with ScoreFor and keeps the
 * highest score. A score is zero unless the level window, lifetime cap, pass or fail gate and
 * cooldown all let the entry through; after that it multiplies dismissal backoff, lateness and
 * weight. The weight comes from the entry itself or, for names in the value table, from
 * DecisionAlgorithms. No state is written here, so the caller has to update the counters after a
 * show.
 */
#include "ads/rules/promo_scheduler.h"

#include <algorithm>

#include "policy/rules/kill_switch.h"
#include "policy/rules/retention_policies.h"

namespace QV::Policy {
namespace {

// What showing a promotion is worth, before and after some days of play.
constexpr struct {
  std::string_view name;
  int days;  // from this many days played the later value holds
  int before, after;
} kValues[] = {{"reminders", 4, 55, 25}, {"share", 2, 15, 40}, {"rate", 3, 10, 45},
               {"plus", 0, 15, 15},      {"zoom", 0, 20, 20},  {"colors", 0, 20, 20}};

}  // namespace

bool PromoScheduler::BypassAllows(int dismissals) { return dismissals < 6; }

bool PromoScheduler::BudgetAllows(const PromoPolicy* policy, const PromoBudgetState* state) {
  // Without a policy or a state there is nothing to measure against, so the budget counts as open.
  if (!policy || !state) return true;
  // A cap below 1 means no cap, not a ban.
  const auto below = [](int shown, int cap) { return cap < 1 || shown < cap; };
  return state->attempts_since_last_promo >= policy->budget_min_attempts_between &&
         below(state->shown_this_session, policy->budget_max_per_session) &&
         below(state->shown_today, policy->budget_max_per_day);
}

int PromoScheduler::EffectiveMinLevel(const PromoEntry* entry) {
  if (!entry) return 0;
  // The level floor of 50 for "plus" holds even if the entry asks for less; a higher entry value
  // still wins.
  return entry->name == "plus" ? std::max(50, entry->min_level) : entry->min_level;
}

bool PromoScheduler::IsInLifecycleWindow(const PromoEntry* entry, int current_level, int days_played) {
  if (!entry || current_level < EffectiveMinLevel(entry)) return false;
  // The comparison is strict: a minimum of 3 lets the entry in from 4 days played.
  if (entry->min_days_played >= 1 && days_played <= entry->min_days_played) return false;
  return entry->max_level < 1 || current_level <= entry->max_level;
}

float PromoScheduler::ScoreFor(const PromoPolicy* policy, const PromoCandidate& candidate, const PromoMoment& now) {
  if (!policy || !candidate.eligible) return 0;
  const PromoEntry* entry = policy->Find(candidate.name);
  // A null entry fails the window test too, so entry can be dereferenced from here on.
  if (!IsInLifecycleWindow(entry, now.current_level, now.days_played)) return 0;
  if (entry->max_shows_lifetime > 0 && candidate.shows_lifetime >= entry->max_shows_lifetime) return 0;
  // Any pool other than "positive" is treated as one for failed levels.
  if (policy->pass_fail_gate && !(entry->pool == "positive" ? now.level_passed : now.level_failed)) return 0;
  // A cooldown of zero or less switches the entry off, which also keeps the division below away
  // from zero.
  if (entry->cooldown <= 0 || candidate.counter < entry->cooldown) return 0;

  float backoff = 1;
  // Each dismissal divides by the entry's factor, or by 2 if that is 1 or less, and counting stops
  // at six. Three dismissals at factor 2 leave 0.125.
  for (int i = 0; i < std::min(candidate.dismissals, 6); ++i)
    backoff /= entry->dismiss_backoff > 1 ? entry->dismiss_backoff : 2;
  const float due = static_cast<float>(candidate.counter) / static_cast<float>(entry->cooldown);
  // Lateness counts at most double: counter 15 on cooldown 5 gives 2, not 3. With backoff 0.125
  // and weight 0.4 the score is 0.1.
  return backoff * std::min(due, 2.f) * WeightFor(entry, now.kill_switch, now.context);
}

float PromoScheduler::WeightFor(const PromoEntry* entry, const KillSwitch* kill_switch, const PlayerContext* context) {
  if (!entry) return 0;
  if (!context || !DecisionAlgorithms::RanksPromo(entry->name)) return entry->weight;
  const auto choice = DecisionAlgorithms::PromoValue(kill_switch, *context, entry->name);
  // Has to be tested before Eligible, which is false here too; otherwise the kill switch would
  // silence the promotion instead of restoring its own weight.
  if (choice.Basis == "killswitched") return entry->weight;
  return choice.Eligible ? static_cast<float>(choice.Value) / 100 : 0;
}

std::string PromoScheduler::SelectPromo(const PromoPolicy* policy, const PromoBudgetState* state,
                                        std::span<const PromoCandidate> candidates, const PromoMoment& now) {
  if (!policy || !policy->enabled || !BudgetAllows(policy, state)) return "";
  float best = 0;
  std::string name;
  for (const PromoCandidate& candidate : candidates) {
    const float score = ScoreFor(policy, candidate, now);
    // Ties go to the earlier candidate, and a zero score cannot win because best starts at 0.
    if (score <= best) continue;
    best = score;
    name = candidate.name;
  }
  return name;
}

bool DecisionAlgorithms::RanksPromo(std::string_view name) {
  return std::any_of(std::begin(kValues), std::end(kValues), [&](const auto& row) { return row.name == name; });
}

DecisionAlgorithms::Choice DecisionAlgorithms::PromoValue(const KillSwitch* kill_switch, const PlayerContext& context,
                                                          std::string_view name) {
  if (kill_switch && !kill_switch->Allows(KillSwitch::AlgoPromoSelect)) return No("killswitched");
  // "share" is worth 15 at one day played and 40 from two. Personal history changes only the
  // basis, not the value.
  for (const auto& row : kValues)
    if (row.name == name)
      return {true, context.DaysPlayed < row.days ? row.before : row.after,
              context.HasPersonalHistory ? "measured" : "cold_start"};
  return No("not_eligible");
}

DecisionAlgorithms::Choice DecisionAlgorithms::ReminderHour(const KillSwitch* kill_switch,
                                                            const PlayerContext& /*context*/, int observed_peak_hour,
                                                            int stamped_hour) {
  if (kill_switch && !kill_switch->Allows(KillSwitch::AlgoReminderHour)) return {true, stamped_hour, "killswitched"};
  if (observed_peak_hour < 0 || observed_peak_hour > 23) return {true, stamped_hour, "cold_start"};
  const bool awake = observed_peak_hour >= 5 && observed_peak_hour <= 22;
  // Peaks from 5 to 22 are kept; a peak at 2 or 23 becomes 20.
  return {true, awake ? observed_peak_hour : 20, "measured"};
}

DecisionAlgorithms::Choice DecisionAlgorithms::No(std::string_view basis) { return {false, 0, std::string(basis)}; }
int DecisionAlgorithms::Clamp100(int value) { return std::clamp(value, 0, 100); }

}  // namespace QV::Policy
