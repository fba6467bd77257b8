/*
 * Turns the remote ad rates, a JSON text, and the player's situation into a limit for
 * interstitials, and gives the delay before a failed load is tried again. Limit follows the remote
 * curve chosen for the player's day of life, or the built-in tables when there is none. Most
 * results then pass through Adjusted, which raises the limit for players who have just begun or
 * rarely failed. A result of 0 asks for no further wait and AdRates::Never rules an ad out. Text
 * that can't be parsed leads to the built-in tables and default delays.
 */
#include "ads/rules/ad_rates.h"

#include <algorithm>
#include <array>
#include <climits>
#include <cmath>
#include <nlohmann/json.hpp>
#include <numbers>
#include <span>

#include "base/numbers.h"

namespace QV::Policy {
namespace {

using nlohmann::json;
using Input = AdRates::Input;

constexpr int kLargest = 1'000'000;  // of a remote number
constexpr int kLowestAdjusted = 4;
constexpr int kWithoutACurve = 5;  // the remote one can't be followed

// Only text values are found: "7" in quotes is read, a bare 7 counts as missing.
std::optional<std::string> TextIn(const json& object, std::string_view node, std::string_view field) {
  if (!object.is_object()) return std::nullopt;
  const auto member = object.find(node);
  if (member == object.end() || !member->is_object()) return std::nullopt;
  const auto value = member->find(field);
  if (value == member->end() || !value->is_string()) return std::nullopt;
  return value->get<std::string>();
}

// Holds a reference to the parsed object, so it must not outlive it. A missing or unreadable
// number becomes the fallback, and either is kept within a million of zero.
struct Curve {
  const json& object;
  std::string node;
  int Number(std::string_view field, int fallback) const {
    const auto text = TextIn(object, node, field);
    return std::clamp(text ? ParseInt(*text).value_or(fallback) : fallback, -kLargest, kLargest);
  }
};

// The curve for the day of life; none: the built-in one.
std::optional<Curve> Choose(const json& object, int day_user) {
  // The day's own state wins, even when it says "use_local". Without one the default decides:
  // "use_this" reads the fields of the default node, and another state reads those of the day,
  // where missing fields take their fallbacks.
  const std::string day = Text(day_user);
  auto state = TextIn(object, day, "state");
  if (state) return *state == "use_local" ? std::nullopt : std::optional(Curve{object, day});
  state = TextIn(object, "default", "state");
  if (!state || *state == "use_local") return std::nullopt;
  return Curve{object, *state == "use_this" ? "default" : day};
}

// A limit of 8 in round 5, after 60 seconds, with half the dots, 4 fails and no skips becomes 8 +
// 3 = 11. With 3 fails it would be 108, which keeps ads away for a long time.
int Adjusted(int limit, const Input& in) {
  if (in.FirstAttemptToday || in.RoundsPlayed <= 2) limit += 100;
  if (in.SessionSeconds < 15) limit += 5;
  if (in.DotCompletionRatio > 0.85f) limit += 1;
  limit += in.FailCount <= 3 ? 100 : in.FailCount <= 6 ? 3 : in.FailCount <= 15 ? 2 : 1;
  if (in.LevelsSkipped >= 1) limit -= 1;
  return std::max(limit, kLowestAdjusted);
}

// A value for each stretch of levels since the day began.
int ByLevelSteps(const Curve& curve, const Input& in, const std::array<int, 5>& rates) {
  constexpr std::array<int, 4> kSteps{5, 8, 10, 12};
  std::size_t step = 0;
  // Steps count from AdPhasingStart and stop at the first one not reached. With a start of 20 and
  // level 28, the defaults 5 and 8 are reached and 10 is not, so the third rate applies.
  while (step < 4 &&
         in.CurrentLevel >= in.AdPhasingStart + curve.Number("inc_" + Text(static_cast<int>(step) + 1), kSteps[step]))
    ++step;
  return curve.Number("ad_rate_" + Text(static_cast<int>(step) + 1), rates[step]);
}

int AlongTheSession(const Curve& curve, int kind, int rounds) {
  const auto start = static_cast<float>(curve.Number("start_rate", 40));
  const auto end = static_cast<float>(curve.Number("end_rate", 10));
  const auto ramp = static_cast<float>(curve.Number("ramp_rate", 40));
  const auto t = static_cast<float>(rounds);
  // This one swings around the middle: with the defaults, round 20 gives 10 and round 60 gives 40.
  if (kind == 4)
    return RoundHalfEven((start + end) / 2 + (end - start) / 2 * std::sin(std::numbers::pi_v<float> * t / ramp));
  // With the defaults, kind 1 is halfway in round 20 and gives 25; kind 2 reaches the end rate of
  // 10 in round 39. Kind 3 doesn't use the ramp.
  const float x = kind == 1 ? t / ramp : kind == 3 ? 1 - std::exp(-0.05f * t) : std::log10(t + 1) / std::log10(ramp);
  return RoundHalfEven(start + (end - start) * std::clamp(x, 0.f, 1.f));
}

int ByAdFreeTime(const Curve& curve, const Input& in) {
  const int before = curve.Number("time_before", 0);
  const bool too_soon = before >= 1 && in.AdFreeSeconds < before;
  if (too_soon || in.FirstAttemptToday || in.RoundsPlayed < 3 || in.FailCount <= 2 ||
      in.AdsThisSession > curve.Number("ad_cap", 20))
    return AdRates::Never;
  // With the defaults, 60 seconds without ads are still too few and 61 give 0. A larger
  // time_before makes that moment come earlier, but it is also a minimum of its own.
  return in.AdFreeSeconds + before > curve.Number("time_limit", 60) ? 0 : AdRates::Never;
}

int ByCurve(const Curve& curve, const Input& in, AdRates::Draw draw) {
  switch (const int kind = curve.Number("curve", 8)) {
    case 1:
    case 2:
    case 3:
    case 4:
      // A ramp of 0 would divide by zero, and the logarithm of 1 is zero too. The limit returned
      // here isn't adjusted.
      if (kind != 3 && curve.Number("ramp_rate", 40) <= 1) return kWithoutACurve;
      return Adjusted(AlongTheSession(curve, kind, in.RoundsPlayed), in);
    case 5:
      return Adjusted(ByLevelSteps(curve, in, {50, 40, 20, 10, 8}), in);
    case 6:
      return draw(curve.Number("rand_min", 0), curve.Number("rand_max", 0)) == 2 ? 0 : AdRates::Never;
    case 7:
      return in.AdsThisSession > curve.Number("ad_cap", 0) ? AdRates::Never
                                                           : Adjusted(curve.Number("fixed_rate", 0), in);
    case 8:
      return ByAdFreeTime(curve, in);
    case 9:
      if (in.AdsThisSession > curve.Number("ad_cap", 20)) return AdRates::Never;
      // Here the steps give seconds without ads, not a number of breaks. Until they have passed,
      // the last limit is adjusted and used.
      return in.AdFreeSeconds > ByLevelSteps(curve, in, {120, 100, 90, 40, 30}) ? 0 : Adjusted(in.LastLimit, in);
    default:
      return Adjusted(8, in);
  }
}

struct LevelRate {
  int below, limit;
};
// A row covers levels below its first number, so level 27 already takes 60. The row with INT_MAX
// makes sure the search in Early finds one.
constexpr LevelRate kFirstDay[] = {{27, 70}, {32, 60}, {36, 48}, {40, 38}, {50, 20}, {INT_MAX, 12}};
constexpr LevelRate kSecondDay[] = {{35, 32}, {45, 26}, {55, 10}, {65, 8}, {INT_MAX, 4}};

// On the first day, level 30 in round 5 with 2 fails and few dots gives 60 + 3 = 63. Between 6 and
// 15 fails nothing is added.
int Early(std::span<const LevelRate> rates, const Input& in) {
  int limit = std::ranges::find_if(rates, [&](const LevelRate& r) { return in.CurrentLevel < r.below; })->limit;
  if (in.FirstAttemptToday || in.RoundsPlayed <= 3) limit += 100;
  if (in.DotCompletionRatio > 0.825f) limit += 1;
  return limit + (in.FailCount <= 5 ? 3 : in.FailCount >= 16 ? 1 : 0);
}

int BuiltIn(const Input& in) {
  if (in.FirstSession || in.TotalPlayDates <= 1) return Early(kFirstDay, in);
  if (in.SecondDay || in.TotalPlayDates == 2) return Early(kSecondDay, in);
  return Adjusted(in.TotalPlayDates >= 3002 && in.DayUser > 3000 ? 5 : 8, in);
}

// With false as the last argument a bad text throws nothing; it gives a value that is no object,
// in which TextIn finds nothing.
json Parsed(std::string_view text) { return json::parse(text, nullptr, false); }

}  // namespace

int AdRates::Limit(std::string_view config, const Input& input, Draw draw) {
  const json object = Parsed(config);
  const auto curve = Choose(object, input.DayUser);
  return curve ? ByCurve(*curve, input, draw) : BuiltIn(input);
}

int AdRates::RetrySeconds(std::string_view config, std::string_view cooldown, int failures) {
  const json object = Parsed(config);
  const Curve limits{object, "cooldown"};
  // The delay doubles with each failure: 2, 4, 8, 16, then 30 instead of 32. Holding the exponent
  // at 16 keeps the shift in range. A minimum above the maximum still gives a usable delay, and
  // the result is at least one second.
  const int least = limits.Number(std::string(cooldown) + "_min", 2),
            most = limits.Number(std::string(cooldown) + "_max", 30), delay = 1 << std::clamp(failures, 0, 16);
  return std::max(delay < least ? least : std::min(delay, most), 1);
}

std::optional<std::string> AdRates::Field(std::string_view json, std::string_view node, std::string_view field) {
  return TextIn(Parsed(json), node, field);
}

}  // namespace QV::Policy
