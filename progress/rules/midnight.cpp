/*
 * Decides whether the Midnight experience is on and walks its shortened ladder of levels. A ladder
 * is parsed from text and accepted only if ValidLadder agrees; the walking methods then take it by
 * pointer, where null means plain counting. Above level 30 they count one by one again. The rest
 * are small rules for buttons, menus, free skips and a tester's override.
 */
#include "progress/rules/midnight.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "policy/rules/core_policy.h"
#include "progress/rules/medals.h"

namespace QV::Policy {
namespace {

constexpr int kLastRung = 30;

}  // namespace

bool MidnightThunder::On(const CorePolicy* core_or_none, std::string_view stored_arm, bool core_switched_off,
                         bool simple_mode_active, std::string_view override_value, bool override_allowed) {
  const CorePolicy& core = OrShipped(core_or_none);
  // These switches come before the override, so a tester's "on" cannot revive the mode while one
  // of them has it off.
  if (core_switched_off || !simple_mode_active || !core.enabled || !core.midnight_active) return false;
  const std::string_view forced = override_allowed ? MidnightOverride::Normalise(override_value) : "";
  // An override that is not allowed, or is neither "on" nor "off", is empty here and leaves the
  // choice to the stored arm.
  return forced.empty() ? stored_arm == "thunder" : forced == "on";
}

std::optional<MidnightThunder::Ladder> MidnightThunder::ParseLadder(std::string_view text) {
  Ladder ladder;
  for (const std::string& item : Split(text, ',')) {
    const auto level = ParseInt(item);
    // One item that is no number rejects the whole ladder, so no level goes missing unnoticed.
    if (!level) return std::nullopt;
    ladder.push_back(*level);
  }
  return ValidLadder(ladder) ? std::optional(std::move(ladder)) : std::nullopt;
}

// Strictly rising from 1 to 30, with every medal level on the way.
bool MidnightThunder::ValidLadder(const Ladder& ladder) {
  // The order matters: the size test protects front() and back() from an empty ladder, and the
  // rising test, which also rejects duplicates, must hold before the binary search. The medal
  // levels required are 15 and 30.
  return ladder.size() > 1 && ladder.front() == 1 && ladder.back() == kLastRung &&
         std::ranges::adjacent_find(ladder, std::greater_equal()) == ladder.end() &&
         std::ranges::all_of(MedalArc::Boundaries,
                             [&](int medal) { return medal > kLastRung || std::ranges::binary_search(ladder, medal); });
}

int MidnightThunder::NextLevel(const Ladder* ladder, int passed) {
  if (!ladder || passed >= kLastRung) return passed + 1;
  // On 1,2,3,5 passing 3 leads to 5, and so does passing 4, which is not a rung.
  const auto next = std::ranges::upper_bound(*ladder, passed);
  return next == ladder->end() ? passed + 1 : *next;
}

int MidnightThunder::PreviousLevel(const Ladder* ladder, int current) {
  if (!ladder || current > kLastRung + 1) return current - 1;
  // From 5 on 1,2,3,5 this goes back to 3. Level 31 lies past the last rung, so stepping back from
  // the end gives 30; level 1 has no rung before it and yields 0.
  const auto here = std::ranges::lower_bound(*ladder, current);
  return here == ladder->begin() ? current - 1 : *std::prev(here);
}

int MidnightThunder::LevelsPassed(const Ladder* ladder, int current) {
  const int below = std::max(0, current - 1);
  if (!ladder) return below;
  const auto played = std::ranges::upper_bound(*ladder, below) - ladder->begin();
  // Adds the levels beyond 30 to the rungs played. On 1,2,3,5 and onwards, current level 6 gives 0
  // + 4 = 4; at level 33 it is 2 plus all the rungs.
  return below - std::min(below, kLastRung) + static_cast<int>(played);
}

bool MidnightThunder::NavShows(std::string_view element, bool level_passed) {
  return element == "menu" || element == "play" || (element == "leaders" && level_passed);
}

float MidnightThunder::PlayButtonWidth(float authored, bool midnight_on, bool play_alone) {
  return midnight_on && play_alone ? std::round(authored * 1.55f) : authored;
}

float MidnightThunder::PlayButtonHeight(float authored, bool midnight_on, bool play_alone) {
  return midnight_on && play_alone ? std::round(authored * 1.15f) : authored;
}

bool MidnightThunder::MoreMenuShows(std::string_view feature) { return feature != "rate" && feature != "share"; }

bool MidnightThunder::FreeSkipDue(int threshold, int fails_on_level, int level, int last_granted_level) {
  // A threshold of 0 or less turns free skips off. Comparing with the last granted level prevents
  // a second grant in a row for the same level.
  return threshold > 0 && fails_on_level >= threshold && level != last_granted_level;
}

float MidnightThunder::FailSeconds(const MidnightCore* core) { return OrShipped(core).midnight_fail_seconds; }
float MidnightThunder::PassSeconds(const MidnightCore* core) { return OrShipped(core).midnight_pass_seconds; }

std::string_view MidnightOverride::Normalise(std::string_view value) {
  // The view returned still points into the caller's text, so it must not outlive it.
  return value == "on" || value == "off" ? value : "";
}

std::string_view MidnightOverride::Label(std::string_view value) {
  return value == "on" ? "ON (forced)" : value == "off" ? "OFF (forced)" : "ASSIGNED";
}

}  // namespace QV::Policy
