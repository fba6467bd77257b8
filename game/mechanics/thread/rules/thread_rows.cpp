/*
 * Assembles a Thread level from two sources joined by its number: a plan that gives name, layout,
 * start and rating, and a placed row that gives the parts. Row looks the number up among the rows
 * made by hand, then among the designed ones, and Made merges the two and adds the cards. The
 * remaining functions are shapes from which rows can be put together; they return plain lists of
 * parts.
 */
#include "game/mechanics/thread/rules/thread_rows.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>
#include <stdexcept>

#include "base/numbers.h"

namespace QV::Policy {
namespace {

using Plan = ThreadLadderRows::Plan;
using Placed = ThreadLadderRows::Placed;
using Part = ThreadLadder::Part;

// PlanOf finds a plan by its place, so the rows must run in order of number from 1 without a gap.
constexpr Plan kPlan[] = {
#include "game/mechanics/thread/rules/thread_plan.inc"
};

struct Lesson {
  int level;
  std::string_view twist, card;
};
// Level 1 has a card but introduces no twist, hence the empty string.
constexpr Lesson kLessons[] = {{1, "", "NEVER CROSS YOUR THREAD"},
                               {3, ThreadLadder::Twists[0], "NEW! SLIDING PEGS"},
                               {5, ThreadLadder::Twists[1], "NEW! ORBITING PEGS"},
                               {7, ThreadLadder::Twists[2], "NEW! BLINKING PEGS"},
                               {9, ThreadLadder::Twists[3], "NEW! REACH EVERY RED DOT"},
                               {17, ThreadLadder::Twists[4], "NEW! TURNING BARS"},
                               {23, ThreadLadder::Twists[5], "NEW! THE RED DOT MOVES"},
                               {27, ThreadLadder::Twists[6], "NEW! BREATHING RINGS"}};

// Layouts that are not listed start at 2.2.
double StartY(std::string_view layout) {
  constexpr std::pair<std::string_view, double> kStarts[] = {
      {"fortress", 2.25}, {"keeps", 2.25}, {"loom", 2.3}, {"gauntlet", 2.45}, {"maze", 2.55}};
  const auto found = std::ranges::find(kStarts, layout, &std::pair<std::string_view, double>::first);
  return found == std::end(kStarts) ? 2.2 : found->second;
}

// The rows read as if they were written inside both.
struct Tables : ThreadLadder, ThreadLadderRows {
  using Part = ThreadLadder::Part;
  // Inheriting from both structs lets the included rows call Peg or Wall without a prefix. Parts
  // are held in vectors, so the rows are built at run time and not as constexpr like the plan.
  static std::vector<Placed> ByHand() {
    return {
#include "game/mechanics/thread/rules/thread_by_hand.inc"
    };
  }
  static std::vector<Placed> Designed() {
    return {
#include "game/mechanics/thread/rules/thread_table.inc"
    };
  }
};

// Built on the first call and never changed afterwards, so pointers that Find returns into it stay
// valid.
const std::vector<Placed>& Hand() {
  static const std::vector<Placed> rows = Tables::ByHand();
  return rows;
}

const Placed* Find(const std::vector<Placed>& rows, int n) {
  const auto found = std::ranges::find(rows, n, &Placed::number);
  return found == rows.end() ? nullptr : &*found;
}

}  // namespace

// There is no range check; Row comes here only once a placed row with that number has been found.
const Plan& ThreadLadderRows::PlanOf(int n) { return kPlan[n - 1]; }

ThreadLadder::Level ThreadLadderRows::Row(int n) {
  static const std::vector<Placed> designed = Tables::Designed();
  // A row made by hand takes the place of a designed one with the same number.
  const Placed* placed = Find(Hand(), n);
  if (!placed) placed = Find(designed, n);
  if (!placed) throw std::out_of_range("no such level: " + Text(n));
  return Made(PlanOf(n), *placed);
}

ThreadLadder::Level ThreadLadderRows::Made(const Plan& plan, const Placed& placed) {
  ThreadLadder::Level l;
  l.Number = plan.number;
  l.Name = plan.name;
  if (std::ranges::count(ThreadLadder::Peaks, l.Number)) {
    // Levels 50 and 100 are the super bosses among the peaks.
    l.Card = l.Number % 50 == 0 ? "SUPER BOSS!" : "BOSS LEVEL!";
    l.CardIsMilestone = true;
  }
  // Runs after the peaks, so on a shared number the lesson's text would replace the boss card.
  if (const auto lesson = std::ranges::find(kLessons, l.Number, &Lesson::level); lesson != std::end(kLessons)) {
    l.Card = lesson->card;
    l.Twist = lesson->twist;
  }
  l.Note = std::string(plan.layout) + ": " + std::string(placed.idea);
  // Level 12 with 7 tries is noted as seed 120007.
  if (plan.layout != "box")
    l.Note +=
        ", the thread a wall (h " + Fixed(placed.hardness, 2) + ", seed " + Text(l.Number * 10000 + placed.tries) + ")";
  l.Rating = plan.rating;
  l.StartX = plan.start_x;
  l.StartY = StartY(plan.layout);
  l.TrailWall = true;
  l.Parts = placed.parts;
  return l;
}

// The pegs stand 0.64 apart from -1.92 to 1.92, which leaves 0.30 between neighbours, too little
// for a player 0.42 wide. Where one is missing, 0.94 is open. gap has to match one of the seven
// places to within 0.01, such as 0.64 or -1.28, or the wall stays closed.
std::vector<Part> ThreadLadderRows::Wall(double y, double gap) {
  std::vector<Part> pegs;
  for (int i = -3; i <= 3; ++i)
    if (const double x = i * 0.64; std::abs(x - gap) > 0.01) pegs.push_back(ThreadLadder::Peg(x, y));
  return pegs;
}

std::vector<Part> ThreadLadderRows::Corridor(double width) {
  constexpr double kTop = 1.95, kStep = 0.5833, kBorder = 1.92;
  // Adding the radius of a peg makes width the clear space between the edges. A width of 1 puts
  // the columns at -0.67 and 0.67.
  const double x = width / 2 + 0.17;
  std::vector<Part> pegs;
  for (const double side : {-x, x})
    for (int i = 0; i < 10; ++i) pegs.push_back(ThreadLadder::Peg(side, kTop - i * kStep));
  // These pegs close the strips between the columns and the borders; the corridor itself stays
  // open at the top.
  for (const double at : {-kBorder, -(kBorder + x) / 2, (kBorder + x) / 2, kBorder})
    pegs.push_back(ThreadLadder::Peg(at, kTop));
  return pegs;
}

// Both ends get a peg: 5 pegs stand at shares 0, 0.25, 0.5, 0.75 and 1. count must be at least 2,
// since the share divides by count - 1.
std::vector<Part> ThreadLadderRows::Fence(int count, double x, double y, double to_x, double to_y) {
  std::vector<Part> pegs;
  for (int i = 0; i < count; ++i) {
    const double share = double(i) / (count - 1);
    pegs.push_back(ThreadLadder::Peg(x + (to_x - x) * share, y + (to_y - y) * share));
  }
  return pegs;
}

std::vector<Part> ThreadLadderRows::Dial(double x, double y, double radius) {
  constexpr int kPegs = 24;
  constexpr double kOpen = 30 * std::numbers::pi / 180, kStep = (2 * std::numbers::pi - kOpen) / (kPegs - 1);
  std::vector<Part> pegs;
  for (int i = 0; i < kPegs; ++i) {
    // Angles run clockwise from twelve, hence sine for x and cosine for y. The first peg stands at
    // 15 degrees and the last at 345, with 30 left open between them.
    const double from_twelve = kOpen / 2 + i * kStep;
    pegs.push_back(ThreadLadder::Peg(x + radius * std::sin(from_twelve), y + radius * std::cos(from_twelve)));
  }
  return pegs;
}

std::vector<Part> ThreadLadderRows::Both(std::vector<Part> pegs) {
  // Taken before the loop, because the list grows while it is read. Mirrors are plain pegs made
  // from X and Y alone, so motion is not carried over, and a peg at x = 0 would be doubled.
  const std::size_t count = pegs.size();
  for (std::size_t i = 0; i < count; ++i) pegs.push_back(ThreadLadder::Peg(-pegs[i].X, pegs[i].Y));
  return pegs;
}

std::vector<Part> ThreadLadderRows::Run(int count, double x, double y, double step, double period, double on,
                                        double phase, int sign) {
  std::vector<Part> blinks;
  for (int i = 0; i < count; ++i) {
    // Each blink is 1 / count of a cycle ahead of the one before, or behind it when sign is -1.
    // Four blinks from phase 0 get 0, 0.25, 0.5, 0.75, or 0, 0.75, 0.5, 0.25; the floor below
    // wraps the negative ones.
    const double own = phase + sign * double(i) / count;
    blinks.push_back(ThreadLadder::Blink(x + i * step, y, period, on, own - std::floor(own)));
  }
  return blinks;
}

// Each entry names its height first and then the places along it, the other way round from Peg.
std::vector<Part> ThreadLadderRows::Rows(std::initializer_list<std::pair<double, std::initializer_list<double>>> rows) {
  std::vector<Part> pegs;
  for (const auto& [y, xs] : rows)
    for (const double x : xs) pegs.push_back(ThreadLadder::Peg(x, y));
  return pegs;
}

}  // namespace QV::Policy
