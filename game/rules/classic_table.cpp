/*
 * Looks up what a classic level is made of: its patch, its card and the acts that change it during
 * play. The tables are constant and searched by level number, and results point into them, so
 * callers hold no copies. Only the patch on trial can change while the program runs.
 */
#include <algorithm>
#include <iterator>

#include "game/rules/classic_level.h"

namespace QV::Policy {
namespace {

struct Row {
  int level;
  ClassicPatch patch;
};

constinit const Row kByHand[] = {
#include "game/rules/classic_by_hand.inc"
};
constinit const Row kDesigned[] = {
#include "game/rules/classic_table.inc"
};

constexpr LevelCard Instruction(std::string_view text) { return {text, 0, false}; }
constexpr LevelCard QuickInstruction(std::string_view text) { return {text, 1, false}; }
constexpr LevelCard EarlyMilestone(std::string_view text) { return {text, 4, true}; }
constexpr LevelCard MiddleMilestone(std::string_view text) { return {text, 2, true}; }
constexpr LevelCard LateMilestone(std::string_view text) { return {text, 0, true}; }

struct Card {
  int level;
  LevelCard card;
};

constexpr Card kCards[] = {
#include "game/rules/classic_cards.inc"
};

// What the game has taught comes back, one lesson after another, and stays.
constinit const ClassicAct kActs[] = {
    {1033, 9, {.directionChangeTap = true}, {"TAPS CHANGE DIRECTION!", 3}},
    {1033, 6, {.slowTimeTap = true, .slowDownRatio = 1.5f}, {"TAPS CHANGE SPEED!", 3}},
    {1033, 3, {.expandBlanks = true, .expandVary = 0.8f}, {"DOTS CHANGE SIZE!", 3}},
};

// The tables stand in level order.
template <class Entry, std::size_t N>
const Entry* Find(const Entry (&entries)[N], int level) {
  // A binary search: an entry out of level order can be missed without notice, and of two with the
  // same level the first is found.
  const auto found = std::ranges::lower_bound(entries, level, {}, &Entry::level);
  return found != std::end(entries) && found->level == level ? found : nullptr;
}

}  // namespace

// The patch on trial wins for every level, then a row made by hand, then the designed one. A level
// in both tables thus gets only its handmade row; the two are not merged.
const ClassicPatch* ClassicTable::RowOf(int level) {
  if (on_trial) return &*on_trial;
  if (const ClassicPatch* row = ByHand(level)) return row;
  const Row* row = Find(kDesigned, level);
  return row ? &row->patch : nullptr;
}

const ClassicPatch* ClassicTable::ByHand(int level) {
  const Row* row = Find(kByHand, level);
  return row ? &row->patch : nullptr;
}

const LevelCard* ClassicTable::CardOf(int level) {
  const Card* card = Find(kCards, level);
  return card ? &card->card : nullptr;
}

std::span<const ClassicAct> ClassicTable::ActsOf(int level) {
  // The two bounds enclose all acts of the level: three for 1033, an empty span for a level
  // without acts.
  return {std::ranges::lower_bound(kActs, level, {}, &ClassicAct::level),
          std::ranges::upper_bound(kActs, level, {}, &ClassicAct::level)};
}

}  // namespace QV::Policy
