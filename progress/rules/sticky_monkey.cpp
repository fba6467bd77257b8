/*
 * Judges how stuck a player is on a level and decides which help and which texts follow. Score
 * adds five weighted terms, State turns the sum into one of four ordered states, and the later
 * checks take that state as a word and compare it through Rank. A short history of numbers is kept
 * as comma-separated text, with Median to sum it up. StuckRoute chooses the way out offered to a
 * stuck player, and StuckLevel picks an earlier level for a given day.
 */
#include "progress/rules/sticky_monkey.h"

#include <algorithm>

#include "base/numbers.h"
#include "policy/rules/core/sticky.h"
#include "policy/rules/policy_decisions.h"

namespace QV::Policy {
namespace {

// Positions in States, which must stay ordered from mildest to worst, since the checks below
// compare ranks with >=. Rank 0 is the state before these.
constexpr int kWorking = 1, kStuck = 2, kStale = 3;
// Limits each term of the score to 1.5 times its weight, so one extreme number can't decide the
// state alone.
constexpr float kTermCap = 1.5f;

// How often the effort exceeds what is usual for this player, or the floor.
float Ratio(float effort, float floor, float multiple, float typical) {
  // With a floor of 10, a multiple of 2 and a typical 8, usual is 16: an effort of 20 gives 1.25,
  // and 40 is cut from 2.5 to 1.5.
  const float usual = std::max(floor, multiple * std::max(0.f, typical));
  return usual > 0 ? StickyMonkey::Clamp(effort / usual, kTermCap) : 0;
}

// The best is held to the total, so 14 of 12 reads as 12 of 12.
std::string Of(int best, int total, const char* between) { return Text(std::min(best, total)) + between + Text(total); }

}  // namespace

// An unknown word ranks 0, like the mildest state, and so unlocks no help.
int StickyMonkey::Rank(std::string_view state) {
  const auto found = std::find(States.begin(), States.end(), state);
  return found == States.end() ? 0 : static_cast<int>(found - States.begin());
}

std::string StickyMonkey::FromRank(int rank) { return std::string(States[std::clamp(rank, 0, kStale)]); }

// The last permitted day is included, and a negative day of life is refused.
bool StickyMonkey::Eligible(const StickyCore* core, bool treatment, bool midnight_thunder, int day_of_life) {
  const StickyCore& record = OrShipped(core);
  return day_of_life >= 0 && record.sticky_enabled && treatment && !midnight_thunder &&
         day_of_life <= record.sticky_max_day_of_life;
}

float StickyMonkey::Clamp(float x, float cap) { return x > 0 ? std::min(x, cap) : 0; }

float StickyMonkey::Score(const StickyCore* core, const Input& input) {
  const StickyCore& record = OrShipped(core);
  const float fails = Ratio(static_cast<float>(input.FailsOnLevel), record.sticky_fails_floor,
                            record.sticky_fails_typical_multiple, input.TypicalFails);
  const float time = Ratio(input.ActiveSecondsOnLevel, record.sticky_time_floor_seconds,
                           record.sticky_time_typical_multiple, input.TypicalSeconds);
  // The first day on a level adds nothing, the second adds 1, and later days the full cap.
  const float days = input.PlayDaysOnLevel < 2 ? 0 : input.PlayDaysOnLevel == 2 ? 1 : kTermCap;
  // The first session is free and each further one adds a half: 3 sessions give 1, and from 4 on
  // the cap holds.
  const float sessions = Clamp(static_cast<float>(input.SessionsOnLevel - 1) * 0.5f, kTermCap);
  // Measures the fails since the player's best result. A setting below 1 turns the term off and
  // avoids a division by zero.
  const float plateau =
      record.sticky_plateau_fails >= 1
          ? Clamp(static_cast<float>(input.FailsSinceBest) / static_cast<float>(record.sticky_plateau_fails), kTermCap)
          : 0;
  return fails * record.sticky_w_fails + time * record.sticky_w_time + days * record.sticky_w_days +
         sessions * record.sticky_w_sessions + plateau * record.sticky_w_plateau;
}

std::string StickyMonkey::State(const StickyCore* core, const Input& input) {
  // On the first day of play the state stays the mildest, however high the effort.
  if (input.PlayDaysOnLevel < 2) return FromRank(0);
  const StickyCore& record = OrShipped(core);
  const float score = Score(core, input);
  int rank = score >= record.sticky_stale_score     ? kStale
             : score >= record.sticky_stuck_score   ? kStuck
             : score >= record.sticky_working_score ? kWorking
                                                    : 0;
  if (input.PlayDaysOnLevel == 2) rank = std::min(rank, kStuck);  // nobody is stale before the third day
  // Few fails since the best result mean the player is still getting further, so both stuck and
  // stale drop back to working. This must come after the rank is settled.
  if (rank >= kStuck && input.FailsSinceBest < record.sticky_improving_fails) rank = kWorking;
  return FromRank(rank);
}

// Either enough fails or enough time will do.
bool StickyMonkey::EffortToday(const StickyCore* core, const Input& input) {
  const StickyCore& record = OrShipped(core);
  return input.FailsToday >= record.sticky_today_min_fails ||
         input.ActiveSecondsToday >= record.sticky_today_min_seconds;
}

bool StickyMonkey::ShowsBest(const StickyCore* core, std::string_view state) {
  return OrShipped(core).sticky_best_label && Rank(state) >= kWorking;
}

// The number of last shots a state earns: none below stuck, and a negative setting counts as none.
int StickyMonkey::LastShotBudget(const StickyCore* core, std::string_view state) {
  const StickyCore& record = OrShipped(core);
  if (!record.sticky_last_shot || Rank(state) < kStuck) return 0;
  return std::max(0, Rank(state) == kStale ? record.sticky_last_shots_stale : record.sticky_last_shots_stuck);
}

bool StickyMonkey::LastShotAllowed(const StickyCore* core, std::string_view state, const LastShot& shot) {
  const StickyCore& record = OrShipped(core);
  // When the setting asks for it, the free shot waits until the paid one has been offered today;
  // if no paid one is available, it doesn't wait.
  const bool paid_comes_first = record.sticky_last_shot_paid_first && shot.PaidAvailable && !shot.PaidOfferedToday;
  const int budget = LastShotBudget(core, state);
  return shot.EffortToday && budget > 0 && shot.UsedToday < budget && shot.DotsLeft >= 1 &&
         shot.DotsLeft <= record.sticky_last_shot_max_dots_left &&
         shot.Progress >= record.sticky_last_shot_min_progress && !paid_comes_first;
}

bool StickyMonkey::SkipOfferDue(const StickyCore* core, std::string_view state, bool effort_today, bool offered_today) {
  return OrShipped(core).sticky_skip_offer && effort_today && !offered_today && Rank(state) >= kStuck;
}

bool StickyMonkey::ExtraContinue(const StickyCore* core, std::string_view state) {
  return OrShipped(core).sticky_extra_continue && Rank(state) == kStale;
}

// Takes the worst state reached on the level, so a player who had improved before the win still
// gets the moment.
bool StickyMonkey::BeatenWallMoment(const StickyCore* core, std::string_view peak_state_on_level) {
  return OrShipped(core).sticky_beaten_moment && Rank(peak_state_on_level) >= kStuck;
}

std::string StickyMonkey::BestLabel(int best_dots, int total_dots) {
  return best_dots < 1 || total_dots < 1 ? "" : "BEST " + Of(best_dots, total_dots, "/");
}

std::string StickyMonkey::MenuLine(const StickyCore* core, std::string_view state, bool effort_today, int best_dots,
                                   int total_dots) {
  if (!OrShipped(core).sticky_menu_line || Rank(state) < kWorking || best_dots < 1 || total_dots < 1) return "";
  // The promise of tomorrow is for stuck players who have made their effort today: "Your best: 14
  // of 20. Finish it tomorrow." Others get the first sentence alone.
  const bool tomorrow = Rank(state) >= kStuck && effort_today;
  return "Your best: " + Of(best_dots, total_dots, " of ") + "." + (tomorrow ? " Finish it tomorrow." : "");
}

std::string StickyMonkey::BeatenLabel(int play_days_on_level) {
  return play_days_on_level < 2 ? "BEATEN." : Text(play_days_on_level) + " DAYS. BEATEN.";
}

// Gives as much as is known: nothing without a level, and just the waiting sentence without a best
// result.
std::string StickyMonkey::ReminderBody(int level, int best_dots, int total_dots) {
  if (level < 1) return "";
  const std::string waiting = "Level " + Text(level) + " is waiting";
  if (best_dots < 1 || total_dots < 1) return waiting + ".";
  return waiting + " - your best is " + Of(best_dots, total_dots, " of ") + ".";
}

// Sorts a copy, so the caller's values keep their order. An even count averages the middle two: 2,
// 4, 8 and 10 give 6.
float StickyMonkey::Median(std::span<const float> values) {
  if (values.empty()) return 0;
  std::vector<float> sorted(values.begin(), values.end());
  std::sort(sorted.begin(), sorted.end());
  const std::size_t middle = sorted.size() / 2;
  return sorted.size() % 2 == 1 ? sorted[middle] : (sorted[middle - 1] + sorted[middle]) / 2;
}

// Entries that are negative or can't be read are skipped, and the rest of the list still counts.
std::vector<float> StickyMonkey::ParseRecent(std::string_view csv) {
  std::vector<float> values;
  for (const std::string& item : Split(csv, ','))
    if (const auto value = ParseFloat(item); value && *value >= 0) values.push_back(*value);
  return values;
}

// The newest value stands last and the oldest drop out: adding 2 to "3,5,8" with keep 3 gives
// "5,8,2".
std::string StickyMonkey::AppendRecent(std::string_view csv, float value, int keep) {
  std::vector<float> values = ParseRecent(csv);
  values.push_back(std::max(0.f, value));
  // Keep is raised to 1 before the cast, because a negative number would become a huge unsigned
  // one.
  const std::size_t kept = std::min(values.size(), static_cast<std::size_t>(std::max(1, keep)));
  std::vector<std::string> texts;
  for (std::size_t i = values.size() - kept; i < values.size(); ++i) texts.push_back(AtMost(values[i], 2));
  return Join(texts, ",");
}

// The order decides: a run in progress or an earlier offer today rules out everything, and a
// clearable level goes before the daily. ClearableAfterDays below 1 turns the clearable route off.
std::string StuckRoute::For(const WallPolicy* wall, const Player& player) {
  if (player.CurrentLevel < MinLevel || player.RunInProgress || player.AlreadyOfferedToday) return "none";
  if (player.ClearableAfterDays >= 1 && player.DaysOnThisLevel >= player.ClearableAfterDays &&
      StuckLevel::Exists(player.CurrentLevel))
    return "clearable";
  const bool stuck = IsStuck(wall, player.CurrentLevel, player.FailCount, player.DaysOnThisLevel);
  return player.DailyAvailable && stuck ? "daily" : "none";
}

// Enough days on the level are sufficient by themselves; before that, the wall policy decides from
// the fails.
bool StuckRoute::IsStuck(const WallPolicy* wall, int current_level, int fail_count, int days_on_this_level) {
  return days_on_this_level >= MinDaysOnLevel || PolicyDecisions::IsInWallMode(wall, current_level, fail_count);
}

bool StuckRoute::DailyAvailableFor(bool reachable, bool engaged_today) { return reachable && !engaged_today; }

// 60 % of the level, rounded up.
int StuckLevel::BandFloor(int current_level) { return std::max(StuckRoute::MinLevel, (6 * current_level + 9) / 10); }
int StuckLevel::BandCeiling(int current_level) { return current_level - 1; }

// The same level and day give the same answer. If the floor for level 50 is 30, the band is 30 to
// 49; day 100 hashes to 1350, the remainder by 20 is 10, and the result is 40. The next day adds 7
// to the hash and gives 47.
int StuckLevel::For(int current_level, std::int64_t utc_day_number) {
  const int floor = BandFloor(current_level);
  // An empty band gives 0 for no level, and leaving here keeps the divisor below at 1 or more.
  if (BandCeiling(current_level) < floor) return 0;
  // Unsigned arithmetic, so large values wrap in a defined way.
  const auto hash = 13u * static_cast<std::uint32_t>(current_level) + 7u * static_cast<std::uint32_t>(utc_day_number);
  return floor + static_cast<int>((hash & 0x7fffffffu) % static_cast<std::uint32_t>(current_level - floor));
}

// Whether the band is empty depends on the level alone, so any day would serve here.
bool StuckLevel::Exists(int current_level) { return For(current_level, 0) > 0; }

}  // namespace QV::Policy
