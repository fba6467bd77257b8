/*
 * These rules decide when the game asks for a share, and keep the counts and lists that limit the
 * asking. PassShare judges a single pass; TenureShare::Decide goes through its refusals in a fixed
 * order and then looks for a due anniversary or streak milestone. Nothing is recorded here:
 * callers pass in what was asked before, and WithAsked gives them the list to store after an ask.
 */
#include "progress/rules/share_asks.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "policy/rules/core/sharing.h"
#include "policy/rules/experiments.h"
#include "progress/rules/share_texts.h"

namespace QV::Policy {
namespace {

constexpr int kMostTaps = 1'000'000;

DateTime AddYears(DateTime date, int years) {  // 29 February becomes 28 February
  const int year = date.Year() + years;
  // The day is cut to the length of the target month, since a common year has no 29 February.
  return DateTime::Of(year, date.Month(), std::min(date.Day(), DaysInMonth(year, date.Month())));
}

}  // namespace

std::string_view ShareAsk::Key(int surface) {
  // The order must follow the surface numbers, which start at 1: Streak is 5 and reads the fifth
  // key.
  static constexpr std::string_view kKeys[] = {"menu_card", "pass_button", "ceremony",
                                               "prompt",    "streak",      "anniversary"};
  return IsSurface(surface) ? kKeys[surface - 1] : std::string_view();
}

// The limit is applied before adding, so even the largest int can't overflow. A negative count
// becomes 1, and a million stays a million.
int ShareAsk::Increment(int stored) { return std::min(std::max(stored, 0), kMostTaps - 1) + 1; }

std::string ShareAsk::TapsJson(std::span<const int> counts_in_surface_order) {
  std::string json;
  for (int surface : All) {
    const std::size_t place = surface - 1;
    // The counts may be fewer than the surfaces. Missing, zero and negative ones are left out: 0,
    // 3 gives {"pass_button":3}, and no taps give {}.
    if (place >= counts_in_surface_order.size() || counts_in_surface_order[place] <= 0) continue;
    if (!json.empty()) json += ',';
    json.append("\"").append(Key(surface)).append("\":") += Text(std::min(counts_in_surface_order[place], kMostTaps));
  }
  return "{" + json + "}";
}

bool PassShare::ShouldOffer(const SharingCore* core, const Pass& pass) {
  const SharingCore& policy = OrShipped(core);
  if (pass.ExcludedMode || !policy.share_cards) return false;
  // A forced pass skips the limits below, but not the excluded mode or the share_cards switch
  // above. The limits are themselves bounded: at least one attempt is asked for, and a negative
  // maximum of offers means none.
  return pass.Forced ||
         (pass.SimpleMode && policy.pass_share_enabled && pass.Attempts >= std::max(1, policy.pass_share_min_tries) &&
          !pass.OfferedToday && pass.OffersSoFar < std::max(0, policy.pass_share_max_offers));
}

float PassShare::ExtraSeconds(const SharingCore* core) {
  const float seconds = OrShipped(core).pass_share_extra_seconds;
  // NaN is caught first because clamp would let it through; an infinite value ends at 0 or 4.
  return std::isnan(seconds) ? OrShipped<SharingCore>(nullptr).pass_share_extra_seconds : std::clamp(seconds, 0.f, 4.f);
}

bool PassShare::MenuAskStandsDown(int pass_screen_offered_level, int level_just_passed) {
  // Zero stands for no offer, so it must not match a level of zero.
  return pass_screen_offered_level > 0 && pass_screen_offered_level == level_just_passed;
}

bool PassShare::HoldsCollapsible(const SharingCore* core, bool pass_share_tapped_this_visit) {
  return pass_share_tapped_this_visit && OrShipped(core).pass_share_plain_banner;
}

bool TenureShare::InMomentsArm(const SharingCore* core, std::string_view install_id) {
  const SharingCore& policy = OrShipped(core);
  // A player without an install id is not in the arm, so ArmFor reports "control".
  return policy.tenure_share_enabled && !install_id.empty() &&
         Experiments::InTreatment(Experiments::Bucket(install_id, "tenureshare718"), policy.tenure_share_percent);
}

std::string_view TenureShare::ArmFor(const SharingCore* core, std::string_view install_id) {
  return InMomentsArm(core, install_id) ? "moments" : "control";
}

TenureShare::Decision TenureShare::Decide(const SharingCore* core, const Player& player, DateTime today) {
  // A forced ask passes over the switch, the arm and all spacing. It shows an anniversary if a
  // full year has passed, otherwise the streak, counted as at least one day.
  if (player.Forced) {
    const int years = player.InstallDay ? YearsCompleted(*player.InstallDay, today) : 0;
    if (years > 0) return {ShareAsk::Anniversary, years, ""};
    return {ShareAsk::Streak, std::max(1, player.Streak), ""};
  }
  if (!OrShipped(core).tenure_share_enabled) return None("off");
  if (!player.InMomentsArm) return None("control");
  if (player.AskedToday) return None("asked_today");
  if (!SpacingAllows(core, player.LastAsk, today)) return None("spacing");
  // The anniversary is tried first, so it wins on a day when a milestone is due too.
  if (const int years = DueAnniversary(core, player.InstallDay, today, player.YearsAsked))
    return {ShareAsk::Anniversary, years, ""};
  if (const int days = DueStreakMilestone(core, player.Streak, player.StreakAsked)) return {ShareAsk::Streak, days, ""};
  return None("none_due");
}

int TenureShare::DueStreakMilestone(const SharingCore* core, int streak, std::span<const int> asked_milestones) {
  const SharingCore& policy = OrShipped(core);
  if (static_cast<int>(asked_milestones.size()) >= Cap(policy.tenure_share_streak_max_asks)) return 0;
  // Only the highest milestone reached counts, whatever the order of the list. With 7 and 30 and a
  // window of 3 days, a streak of 9 is still due for 7 and a streak of 10 is not. From 30 on, a
  // missed 7 is not made up for.
  int reached = 0;
  for (int days : policy.tenure_share_streak_days)
    if (days <= streak) reached = std::max(reached, days);
  return reached > 0 && streak - reached < Window(core) && !Contains(asked_milestones, reached) ? reached : 0;
}

int TenureShare::DueAnniversary(const SharingCore* core, std::optional<DateTime> install_day, DateTime today,
                                std::span<const int> asked_years) {
  if (!install_day) return 0;
  if (static_cast<int>(asked_years.size()) >= Cap(OrShipped(core).tenure_share_anniversary_max_asks)) return 0;
  const int years = YearsCompleted(*install_day, today);
  if (years < 1 || Contains(asked_years, years)) return 0;
  // The window opens on the anniversary itself: with 3 days it covers that day and the two after
  // it.
  return today.DayNumber() - AddYears(*install_day, years).DayNumber() < Window(core) ? years : 0;
}

bool TenureShare::SpacingAllows(const SharingCore* core, std::optional<DateTime> last_ask, DateTime today) {
  if (!last_ask) return true;
  const std::int64_t days = today.DayNumber() - last_ask->DayNumber();
  return days < 0 || days >= OrShipped(core).tenure_share_min_days_between;  // below 0: the clock went back
}

int TenureShare::YearsCompleted(DateTime install_day, DateTime today) {
  const int years = today.Year() - install_day.Year();
  // The year counts only once its anniversary has come. An install day in the future gives 0, not
  // a negative number.
  return std::max(0, AddYears(install_day, years) > today.Date() ? years - 1 : years);
}

// A cap of 0 stops the asks, since even an empty list has reached it.
int TenureShare::Cap(int value) { return std::clamp(value, 0, 50); }

int TenureShare::Window(const SharingCore* core) { return std::max(1, OrShipped(core).tenure_share_window_days); }

bool TenureShare::Contains(std::span<const int> values, int value) {
  return std::ranges::find(values, value) != values.end();
}

std::vector<int> TenureShare::ParseAsked(std::string_view csv) {
  std::vector<int> asked;
  for (const std::string& piece : Split(csv, ',')) {
    const std::string_view digits = Trim(piece);
    // Signs and other characters are refused before parsing, so "-7" and "+7" are skipped.
    if (digits.find_first_not_of("0123456789") != std::string_view::npos) continue;
    const auto value = ParseInt(digits);
    if (value && *value > 0 && !Contains(asked, *value)) asked.push_back(*value);
  }
  return asked;
}

std::string TenureShare::WithAsked(std::string_view csv, int value) {
  std::vector<int> asked = ParseAsked(csv);
  // The list is rebuilt from its valid entries, so adding 30 to "7,x,7" gives "7,30".
  if (value > 0 && !Contains(asked, value)) asked.push_back(value);
  return Join(asked, ",");
}

std::string TenureShare::Opener(int surface, int count) {
  if (surface == ShareAsk::Streak) return ShareText::StreakRun(count);
  return surface == ShareAsk::Anniversary ? ShareText::Anniversary(count) : "";
}

}  // namespace QV::Policy
