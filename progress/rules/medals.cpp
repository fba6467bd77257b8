/*
 * Maps levels to medals and builds the texts, row states and stored dates around them. ArcIndexFor
 * is the base: names, counts and the next medal all follow from its index, which addresses Names
 * and Boundaries alike, so the two arrays must stay in step. Looking ahead goes through NextIndex,
 * which stops at medals the last level cannot reach, while the dates travel as text between Parse
 * and Serialize.
 */
#include "progress/rules/medals.h"

#include <algorithm>

#include "base/numbers.h"
#include "progress/rules/challenge_links.h"

namespace QV::Policy {
namespace {

constexpr int kLastCurrentLevel = 501;  // passing the last level, 500, makes it the current one
constexpr std::size_t kLabelLimit = 17, kHeldLimit = 19;
constexpr std::string_view kStamp = "dd_MM_yyyy";

// The ladder index of the next medal that can still be reached, −1 for none.
int NextIndex(int level) {
  // With no medal held the index is −1, so the next is 0 without a special case. At level 500 the
  // next boundary is 550, above 501, and the answer is −1 although the ladder goes on.
  const int next = MedalArc::ArcIndexFor(level) + 1;
  return next < MedalArc::Count && MedalArc::Reachable(MedalArc::Boundaries[next]) ? next : -1;
}

std::string UpperName(int medal_level) { return Upper(MedalArc::NameFor(medal_level)); }

}  // namespace

int MedalArc::ArcIndexFor(int level) {
  // Finds the first boundary above the level and steps back one: level 30 stops at 50, index 2,
  // and yields 1. This needs Boundaries in rising order.
  return static_cast<int>(std::ranges::upper_bound(Boundaries, level) - std::begin(Boundaries)) - 1;
}

std::string_view MedalArc::NameFor(int level) {
  const int index = ArcIndexFor(level);
  return index < 0 ? std::string_view() : Names[index];
}

int MedalArc::EarnedCount(int level) { return ArcIndexFor(level) + 1; }

int MedalArc::ArcWonByPassing(int level) {
  for (int i = 0; i < Count; ++i)
    if (Boundaries[i] - 1 == level) return i;
  return -1;
}

std::string_view MedalArc::NextNameFor(int level) {
  const int next = NextIndex(level);
  return next < 0 ? std::string_view() : Names[next];
}

int MedalArc::NextBoundaryFor(int level) {
  const int next = NextIndex(level);
  return next < 0 ? 0 : Boundaries[next];
}

bool MedalArc::Reachable(int boundary) { return boundary <= kLastCurrentLevel; }

// Gives 19, as 500 is the nineteenth boundary and 550 lies beyond 501.
int MedalArc::ReachableCount() { return EarnedCount(kLastCurrentLevel); }

bool MedalArc::EveryRungHasABoundary(std::span<const int> medal_tiers) {
  return std::ranges::all_of(medal_tiers, [](int tier) { return std::ranges::binary_search(Boundaries, tier); });
}

bool MedalLabel::Fits(std::string_view text) { return !text.empty() && Characters(text) <= kLabelLimit; }

bool MedalLabel::IsFirstRung(int medal_level) { return medal_level == MedalArc::Boundaries[0]; }

std::string MedalLabel::Held(int medal_level, int shown_level) {
  if (IsFirstRung(medal_level)) return "MEDAL AT L" + Text(shown_level);
  const std::string name = UpperName(medal_level), named = name + " AT " + Text(shown_level);
  // The name is dropped rather than cut when the text would be too long. The first rung never gets
  // here and reads "MEDAL AT L15".
  return !name.empty() && named.size() <= kHeldLimit ? named : "MEDAL AT " + Text(shown_level);
}

std::string MedalLabel::Earned(int medal_level) {
  const std::string name = UpperName(medal_level), named = name + "!";
  return !name.empty() && Fits(named) ? named : "NEW MEDAL!";
}

std::string MedalLabel::EarnedOnPass(int medal_level) {
  return IsFirstRung(medal_level) ? "FIRST MEDAL!" : Earned(medal_level);
}

std::string MedalLabel::Countdown(int levels_remaining, int next_medal_level) {
  const std::string name = UpperName(next_medal_level), start = Text(levels_remaining) + " TO ";
  // Two levels before Bronze this reads "2 TO BRONZE"; before the first medal it is "2 TO MEDAL".
  return !IsFirstRung(next_medal_level) && !name.empty() && Fits(start + name) ? start + name : start + "MEDAL";
}

std::string_view ArcScreen::RowStateFor(int arc_index, int current_level) {
  if (arc_index < 0 || arc_index >= MedalArc::Count) return "locked";
  const int held = MedalArc::ArcIndexFor(current_level);
  // Before the first medal held is −1, and the max makes row 0 the current one, so the screen
  // always has a current row.
  if (arc_index == std::max(held, 0)) return "current";
  return arc_index < held ? "earned" : "locked";
}

bool ArcScreen::MayOpenLevel(int level, int current_level, int last_level) {
  return ChallengeLink::RouteFor(level, current_level, last_level) == "replay";
}

std::map<int, std::string> MedalDates::Parse(std::string_view raw) {
  std::map<int, std::string> dates;
  for (const std::string& piece : Split(raw, '|')) {
    const auto parts = Split(piece, ':');
    // A malformed piece is skipped and the rest kept, so it disappears once the map is serialized
    // again. If a level occurs twice, the later piece wins.
    if (parts.size() != 2 || !TryParseStamp(parts[1])) continue;
    if (const auto level = ParseInt(parts[0])) dates[*level] = parts[1];
  }
  return dates;
}

std::string MedalDates::Serialize(const std::map<int, std::string>& dates) {
  std::string text;
  for (const auto& [level, stamp] : dates) text += (text.empty() ? "" : "|") + Text(level) + ":" + stamp;
  return text;
}

std::optional<DateTime> MedalDates::TryParseStamp(std::string_view stamp) { return ParseDate(stamp, kStamp); }

std::string MedalDates::Stamp(DateTime date) { return FormatDate(date, kStamp); }

std::string MedalDates::DisplayFor(std::string_view stamp) {
  const auto date = TryParseStamp(stamp);
  return date ? FormatDate(*date, "d MMM yyyy") : "";
}

int MedalDates::ReachedDay(int boundary, std::span<const int> level_by_day) {
  if (boundary < 1) return -1;
  bool climb_seen = false;
  for (std::size_t day = 0; day < level_by_day.size(); ++day) {
    // A level below 1 marks a day without data, which proves nothing about the climb.
    if (level_by_day[day] < 1) continue;
    // The day is known only if an earlier day showed a lower level, or if it is the first day. For
    // boundary 30, {12, 0, 31} gives 2, but {0, 31} gives −1 because the medal may date from the
    // gap.
    if (level_by_day[day] >= boundary) return day == 0 || climb_seen ? static_cast<int>(day) : -1;
    climb_seen = true;
  }
  return -1;
}

}  // namespace QV::Policy
