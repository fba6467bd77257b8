/*
 * Players climb a ladder that skips levels but see numbers without gaps. DisplayLevel turns a
 * level into the shown number by counting the ladder levels before it, LevelDisplayedAs searches
 * for the way back, and DisplayText applies the number to a label. On decides whether all this is
 * active, and its answer is handed to RestCardDue and Day2Push as phoenix_on. Sets looks up the
 * table of step settings separately.
 */
#include "progress/rules/phoenix.h"

#include <algorithm>

#include "base/numbers.h"
#include "policy/rules/core_policy.h"

namespace QV::Policy {
namespace {

// The rows leave out Step::set, so it stays false until Sets marks a row it has found.
struct Row {
  int level;
  DerozedArodiv::Step step;
};
constexpr int kOwn = -1;

// clang-format off
const Row kSteps[] = {
    //      play  dots  blank speed
    {1,  {kOwn,    3, kOwn, 15}},
    {2,  {kOwn,    3,    3, 20}},
    {3,  {kOwn,    4,    4, 30}},
    {7,  {  19, kOwn, kOwn, 45}},
    {9,  {  26, kOwn, kOwn, 50}},
    {12, {  24, kOwn, kOwn, 50}},
    {17, {  21, kOwn, kOwn, kOwn}},
    {19, {  71,    7, kOwn, 60}},
    {21, { 310, kOwn, kOwn, kOwn}},
    {24, { 426,    8, kOwn, kOwn}},
    {26, { 710,    8, kOwn, kOwn}},
    {28, {kOwn,   13,    5, 65}},
    {30, {kOwn,   14,    5, 70}},
    {32, { 618,   15, kOwn, kOwn}},
};
// clang-format on

}  // namespace

bool DerozedArodiv::On(const CorePolicy* core_or_none, std::string_view stored_arm, bool core_switched_off,
                       bool simple_mode_active, std::string_view override_value, bool override_allowed) {
  const CorePolicy& core = OrShipped(core_or_none);
  // These switches come before the override, so a tester's "on" can't bring the feature back when
  // one of them is against it.
  if (core_switched_off || !simple_mode_active || !core.enabled || !core.phoenix_enabled) return false;
  const std::string_view forced = override_allowed ? PhoenixOverride::Normalise(override_value) : "";
  // An empty override leaves the choice to the stored arm; anything else but "on" turns the
  // feature off.
  return forced.empty() ? stored_arm == "phoenix" : forced == "on";
}

const std::vector<int>& DerozedArodiv::Ladder() {
  static const std::vector<int> ladder{1, 2, 3, 5, 7, 9, 12, 15, 17, 19, 21, 24, 26, 28, 30};
  return ladder;
}

int DerozedArodiv::LevelsPlayedBefore(int level) { return MidnightThunder::LevelsPassed(&Ladder(), level); }
int DerozedArodiv::DisplayLevel(int level) { return level < 1 ? level : LevelsPlayedBefore(level) + 1; }

// The search climbs as long as the next level shows no higher number, so it ends on the last level
// that shares one: 4 and 5 both show 4, and 5 is returned. It needs DisplayLevel to rise in the
// end, or it would not stop.
int DerozedArodiv::LevelDisplayedAs(int shown) {
  int level = shown;
  while (DisplayLevel(level + 1) <= shown) ++level;
  return level;
}

std::string DerozedArodiv::DisplayText(std::string_view text) {
  constexpr std::string_view kLevel = "LEVEL ";
  if (!text.starts_with(kLevel)) return std::string(text);
  const std::string_view rest = text.substr(kLevel.size());
  // When the rest is all digits, the search gives npos, and the minimum turns that into the full
  // length.
  const std::size_t digits = std::min(rest.find_first_not_of("0123456789"), rest.size());
  const auto level = ParseInt(rest.substr(0, digits));
  if (!level) return std::string(text);
  return std::string(kLevel).append(Text(DisplayLevel(*level))).append(rest.substr(digits));
}

DerozedArodiv::Step DerozedArodiv::Sets(int level) {
  const auto row = std::ranges::find(kSteps, level, &Row::level);
  // A level without a row keeps set as false: 4 gives a play level of 4, while 36 gives -1.
  if (row == std::end(kSteps)) return {level >= 1 && level <= 35 ? level : kOwn};
  Step step = row->step;
  step.set = true;
  if (step.play_level == kOwn) step.play_level = level;
  return step;
}

bool DerozedArodiv::RestCardDue(const PhoenixCore* core, bool phoenix_on, int level, int fails_on_level,
                                bool install_day, bool shown_today) {
  // A limit of zero or less turns the card off.
  const int fails_due = OrShipped(core).phoenix_rest_fails;
  return phoenix_on && install_day && !shown_today && level == kWall && fails_due > 0 && fails_on_level >= fails_due;
}

std::string DerozedArodiv::Day2Body(int shown_level) { return "Level " + Text(shown_level) + " is waiting for you."; }

}  // namespace QV::Policy
