/*
 * Builds the moments that share cards show, decides which of them deserve a card, and turns them
 * into text and back. The For... factories raise most numbers to sensible minimums, so the card
 * texts needn't handle zero levels or days there. WhatShareSends chooses between the latest
 * moment, a near miss and plain progress. Encode and TryDecode must agree on the order of the
 * numbers.
 */
#include <algorithm>
#include <limits>

#include "base/numbers.h"
#include "policy/rules/core/sharing.h"
#include "progress/rules/medals.h"
#include "progress/rules/share_cards.h"

namespace QV::Policy {
namespace {

using Moment = ShareCards::Moment;

constexpr int kFirstWall = 31;
// TryDecode accepts these kinds alone, so the text of an anniversary is not read back.
constexpr std::string_view kStoredKinds[] = {"level", "medal", "streak", "progress", "close"};

}  // namespace

// A pass that wins a medal becomes a medal moment: its level changes to the medal's boundary,
// while tries, days and minutes are kept.
Moment ShareCards::ForPass(int level_passed, int tries, int days, int minutes) {
  const int medal = MedalArc::ArcWonByPassing(level_passed);
  Moment moment{.Kind = "level", .Level = level_passed, .Tries = tries, .Days = days, .Minutes = std::max(0, minutes)};
  if (medal < 0) return moment;
  moment.Kind = "medal";
  moment.Level = MedalArc::Boundaries[medal];
  moment.Medal = medal;
  return moment;
}

Moment ShareCards::ForMedal(int current_level) {
  const int medal = MedalArc::ArcIndexFor(current_level);
  if (medal < 0) return ForProgress(current_level);
  return {.Kind = "medal", .Level = MedalArc::Boundaries[medal], .Medal = medal};
}

Moment ShareCards::ForProgress(int current_level) { return {.Kind = "progress", .Level = std::max(1, current_level)}; }

Moment ShareCards::ForStreak(int days) { return {.Kind = "streak", .Streak = std::max(1, days)}; }

Moment ShareCards::ForAnniversary(int years, int medal_arc, int current_level) {
  return {.Kind = "anniversary",
          .Level = std::max(1, current_level),
          .Medal = std::max(-1, medal_arc),
          .Streak = std::max(1, years)};
}

Moment ShareCards::ForNearMiss(int level, int tries, int left) {
  return {.Kind = "close", .Level = std::max(1, level), .Tries = std::max(0, tries), .Left = std::max(1, left)};
}

// A pass that wins a medal counts however few tries it took; other passes need the minimum number
// of tries.
bool ShareCards::Notable(const SharingCore* core, int level_passed, int tries) {
  const SharingCore& policy = OrShipped(core);
  return level_passed >= 1 && policy.share_cards &&
         (MedalArc::ArcWonByPassing(level_passed) >= 0 || tries >= policy.share_card_min_tries);
}

bool ShareCards::NearMiss(const SharingCore* core, int left) {
  const SharingCore& policy = OrShipped(core);
  return policy.share_cards && policy.share_card_near_miss && left > 0 && left <= policy.share_card_near_miss_left;
}

// The level must match exactly, so a player who is already past it is not invited later.
bool ShareCards::FirstWallInviteDue(const SharingCore* core, int level_passed, bool invited_before) {
  const SharingCore& policy = OrShipped(core);
  return policy.share_cards && policy.share_card_first_wall_invite && level_passed == kFirstWall && !invited_before;
}

// A medal moment carries its boundary as the level, so equal levels mean the same medal.
bool ShareCards::ClaimsJustEarned(const Moment& moment, bool fresh, const std::optional<Moment>& latest) {
  return fresh && latest && moment.Kind == "medal" && latest->Kind == "medal" && latest->Level == moment.Level;
}

// A near miss is sent while it is still the last thing that happened: a miss on level 12 at try 4
// counts while the player is on 12 with 4 fails, and a fifth fail makes it stale. A fresh latest
// moment goes before it, an older one does not.
Moment ShareCards::WhatShareSends(bool fresh, const std::optional<Moment>& latest,
                                  const std::optional<Moment>& near_miss, int current_level, int fails_on_level) {
  const bool just_missed = near_miss && near_miss->Kind == "close" && near_miss->Level == current_level &&
                           fails_on_level > 0 && near_miss->Tries == fails_on_level;
  if (just_missed && !(fresh && latest)) return *near_miss;
  return latest ? *latest : ForProgress(current_level);
}

int ShareCards::MinutesBetween(DateTime first_attempt, DateTime now) {
  const double minutes = now.SecondsSince(first_attempt) / 60;
  // A clock set back gives 0, the value for not measured. Any other span counts as at least 1, so
  // a very quick pass still shows a time.
  if (minutes < 0) return 0;
  constexpr int kMost = std::numeric_limits<int>::max();
  // The limit is checked before rounding, since a larger double would not fit an int.
  return minutes >= kMost ? kMost : std::max(1, RoundHalfEven(minutes));
}

// Counts both end days: the same day gives 1, and 23:59 to 00:01 gives 2.
int ShareCards::DaysOn(DateTime first_attempt, DateTime now) {
  return static_cast<int>(std::max<std::int64_t>(1, now.DayNumber() - first_attempt.DayNumber() + 1));
}

std::string ShareCards::Encode(const Moment& moment) {
  const std::vector<int> numbers{moment.Level,  moment.Tries, moment.Days,   moment.Medal,
                                 moment.Streak, moment.Left,  moment.Minutes};
  return (moment.Kind.empty() ? "progress" : moment.Kind) + "|" + Join(numbers, "|");
}

std::optional<Moment> ShareCards::TryDecode(std::string_view text) {
  const auto pieces = Split(text, '|');
  // The kind and five to seven numbers. With six pieces the text ends at the streak, and left and
  // minutes stay 0.
  if (pieces.size() < 6 || pieces.size() > 8) return {};
  if (std::ranges::find(kStoredKinds, pieces[0]) == std::end(kStoredKinds)) return {};

  int numbers[7] = {};  // left and minutes came later: older texts end before them
  for (std::size_t i = 1; i < pieces.size(); ++i) {
    const auto number = ParseInt(pieces[i]);
    if (!number) return {};
    numbers[i - 1] = *number;
  }
  const auto [level, tries, days, medal, streak, left, minutes] = numbers;
  // The values are assigned by position, so the fields of Moment must keep this order; swapping
  // two ints would still compile.
  return Moment{pieces[0], level, tries, days, medal, streak, left, std::max(0, minutes)};
}

}  // namespace QV::Policy
