/*
 * Turns telemetry states into the fixed texts and numbers of codes.h, and keeps the small stored
 * values behind them. The functions hold no state: callers pass in the stored value and get back
 * the new one to store. The two counter lists share one JSON writer.
 */
#include "journal/rules/codes.h"

#include <vector>

#include "base/numbers.h"

namespace QV::Policy {
namespace {

constexpr int kMostTaps = 1'000'000;
constexpr std::size_t kLevelsRemembered = 64;

std::string CountersJson(std::span<const std::string_view> names, std::span<const int> values, int most) {
  std::string json = "{";
  for (std::size_t i = 0; i < std::min(names.size(), values.size()); ++i) {
    // Counters at zero or below are left out: tap counts 2, 0, 5 give {"daily":2,"stats":5}, and
    // no taps at all give {}.
    if (values[i] <= 0) continue;
    if (json.size() > 1) json += ',';
    json.append("\"").append(names[i]).append("\":").append(Text(std::min(values[i], most)));
  }
  return json + "}";
}

std::vector<int> LevelsOf(std::string_view stored, std::string_view today) {
  std::vector<int> levels;
  const auto bar = stored.find('|');
  // Levels noted on another day do not count, so the list starts afresh each day.
  if (bar == stored.npos || stored.substr(0, bar) != today) return levels;
  for (const std::string& part : Split(stored.substr(bar + 1), ','))
    if (const auto level = ParseInt(part)) levels.push_back(*level);
  return levels;
}

}  // namespace

std::string EventNames::OfferShown(std::string_view offer) { return "offer_" + std::string(offer) + "_shown"; }
std::string EventNames::OfferTaken(std::string_view offer) { return "offer_" + std::string(offer) + "_taken"; }

std::string EventNames::DayUser(int day_of_life) {
  // The first limit not below the day wins, so the list must stay ascending: day 15 gives
  // "jj_21_day_user".
  for (const int last : {1, 3, 7, 10, 14, 21, 30, 60, 90, 120, 180})
    if (day_of_life <= last) return "jj_" + Text(last) + "_day_user";
  return "";
}

std::string_view ConfigFetch::ResultCode(std::string_view last_fetch_status, std::string_view failure_reason) {
  if (last_fetch_status == "Success") return "success";
  if (last_fetch_status == "Pending") return "pending";
  if (last_fetch_status != "Failure") return "unknown";
  return failure_reason == "Throttled" ? "throttled" : "error";
}

std::string_view ConfigFetch::SourceCode(std::int64_t fetch_time_before, std::int64_t fetch_time_after) {
  return fetch_time_after > fetch_time_before ? "network" : "cache";
}

int AdNoFill::ValueFor(std::string_view code) {
  const auto place = std::ranges::find(ReasonCodes, code);
  // The place is shifted by one to keep 0 for unknown codes: "consumed" is third and gives 3.
  return place == ReasonCodes.end() ? 0 : static_cast<int>(place - ReasonCodes.begin()) + 1;
}

// Clamped before adding, so the sum cannot overflow and stops at kMostTaps; a negative stored
// value counts as 0 and becomes 1.
int MoreMenu::Increment(int stored) { return std::clamp(stored, 0, kMostTaps - 1) + 1; }
std::string MoreMenu::Json(std::span<const int> counts) { return CountersJson(Features, counts, kMostTaps); }

// Keeps the highest level, not a sum: 12 stored and 9 credited stay 12.
int LevelCredit::Raise(int stored, int credited) { return std::max({0, stored, credited}); }
std::string LevelCredit::Json(std::span<const int> values) { return CountersJson(Sources, values, INT32_MAX); }

ShownThrottle::Answer ShownThrottle::OncePerLevelPerDay(std::string_view stored, int level, std::string_view today) {
  // Without a date nothing can be throttled, so the offer is due and the stored text stays as it
  // was.
  if (today.empty()) return {true, std::string(stored)};
  std::vector<int> levels = LevelsOf(stored, today);
  if (std::ranges::find(levels, level) != levels.end()) return {false, std::string(stored)};
  levels.push_back(level);
  // Drops the oldest levels beyond 64, which keeps the text short; a dropped level may be due
  // again the same day.
  if (levels.size() > kLevelsRemembered) levels.erase(levels.begin(), levels.end() - kLevelsRemembered);
  return {true, std::string(today) + "|" + Join(levels, ",")};
}

}  // namespace QV::Policy
