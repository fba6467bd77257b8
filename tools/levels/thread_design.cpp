/*
 * Draws random boards to fit a level's plan and keeps the first one a simulated player gets
 * through. DesignThread asks a Designer for drafts, AsPlanned throws out those with wrong counts
 * of parts, and Passes plays the others step by step; a kept draft is then rated by ten more
 * players. The layouts append to one shared list and need not hit the planned counts themselves,
 * since a miss only costs a try. One generator feeds the drafts, so an added or removed draw
 * changes what comes after it. LineOf turns a finished row into the text of a table entry.
 */
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <deque>
#include <map>

#include "base/numbers.h"
#include "tests/player/thread_hand.h"
#include "tools/levels/features.h"
#include "tools/levels/thread.h"

namespace levels {
namespace {

using QV::Policy::SeededGenerator, QV::Policy::ThreadBoard, QV::Policy::ThreadLadder, QV::Policy::ThreadRun;
using Rows = QV::Policy::ThreadLadderRows;
using Kind = ThreadLadder::Kind;
using Part = ThreadLadder::Part;
using Point = ThreadBoard::Point;

// The border is three steps from the middle, so a wall has seven places from -1.92 to 1.92: six
// pegs and a gap.
constexpr double kWallStep = 0.64, kBorder = 1.92;
constexpr int kTries = 200;  // the notes have room for no more
constexpr double kPatience = 25;

class Designer {
 public:
  Designer(const Rows::Plan& plan, SeededGenerator& random) : plan(plan), random(random) {}

  // The row's idea points into this object's own string, which the next draft overwrites; whoever
  // keeps the row must copy the text first, as DesignThread does.
  Rows::Placed Draft() {
    parts.clear();
    idea.clear();
    if (plan.layout == "rows") Switchback();
    if (plan.layout == "gauntlet") Gauntlet();
    if (plan.layout == "maze") Maze();
    if (plan.layout == "loom") Loom();
    if (plan.layout == "wave") Wave();
    if (plan.layout == "fortress") Fortress();
    if (plan.layout == "keeps") Keeps();
    if (plan.layout == "chase") Chase();
    // Pegs go first while the others keep their order, because LineOf writes pegs as one list
    // ahead of the rest. The board that was tried and the written row then hold their parts in the
    // same order.
    std::ranges::stable_partition(parts, [](const Part& part) { return part.Kind == Kind::Peg; });
    return {plan.number, 0, 0, idea, parts};
  }

 private:
  double Some(double from, double to, int decimals = 2) {
    return Rounded(from + random.Unit() * (to - from), decimals);
  }
  int Within(int from, int to) { return from + random.Below(to - from + 1); }
  double Either(double value) { return random.Below(2) ? value : -value; }
  void Add(const Part& part) { parts.push_back(part); }
  void Add(const std::vector<Part>& more) { parts.insert(parts.end(), more.begin(), more.end()); }
  std::string Shown(double value) { return QV::Policy::AtMost(value, 2); }

  Part Door(Point at) { return ThreadLadder::Blink(at.x, at.y, Some(2.2, 3.2), Some(0.45, 0.7), Some(0, 0.98)); }
  Part Turnstile(Point at) {
    return ThreadLadder::Spoke(at.x, at.y, 0.46, 2, 0.4, Either(Some(60, 90, 0)), Within(25, 357));
  }
  Part Bar(double y) { return ThreadLadder::Spoke(0, y, 0, 2, 0.5, Either(Some(60, 85, 0)), Within(25, 357)); }

  // Walls with one gap each, never below the last one. A wall of more than six pegs closes in on its gap.
  void Switchback() {
    // Six pegs go to a wall, so `spare` is what remains: 32 pegs make five walls and leave 2. A
    // spare peg that finds no place leaves the count short, and AsPlanned rejects the draft.
    const int walls = plan.pegs > 30 ? 5 : 4;
    const double apart = walls == 5 ? Some(1.13, 1.18) : Some(1.3, 1.46);
    int spare = plan.pegs - 6 * walls, blinks = plan.blinks, spokes = plan.spokes;
    // No real gap is near 9, so the first wall is free of the distance rule below.
    double gap = 9, y = 1.55;
    for (int wall = 0; wall < walls; ++wall, y = Rounded(y - apart, 3)) {
      double next;
      // Neighbouring places are 0.64 apart, less than 0.7, so a gap lies at least two places from
      // the one above. The first wall also never opens at 0.
      do next = Rounded(Within(-3, 3) * kWallStep, 2);
      while (std::abs(next - gap) < 0.7 || (wall == 0 && next == 0));
      gap = next;
      auto pegs = Rows::Wall(y, gap);
      if (spare > 0 && std::abs(gap) < kBorder - 0.1) {  // one neighbour steps closer, and another fills its place
        --spare;
        // For a gap at 0 the peg at -0.64 moves to -0.48 and a new one stands at -0.88. For a gap
        // at -1.28 the new one would be at -2.16, outside the border, and is left out.
        for (Part& peg : pegs)
          if (std::abs(peg.X - (gap - kWallStep)) < 0.01) peg.X = Rounded(gap - 0.48, 2);
        if (gap - 0.88 > -kBorder) pegs.push_back(ThreadLadder::Peg(Rounded(gap - 0.88, 2), y));
      }
      Add(pegs);
      if (wall == 0) continue;
      if (spokes > 0 && std::abs(gap) < 1.3)
        --spokes, Add(Turnstile({gap, y}));
      else if (blinks > 0)
        --blinks, Add(Door({gap, y}));
    }
    // The loop has already moved `y` one wall too far, so `y + apart` is the last wall. Five walls
    // 1.18 apart end at -3.17; 0.95 lower would be -4.12, so -3.9 is used.
    const double below = std::max(-3.9, Rounded(y + apart - 0.95, 3));
    Add(plan.movers ? ThreadLadder::Mover(0, below, Some(0.9, 1.4), 0, Some(2.7, 3.7))
                    : ThreadLadder::Goal(Rounded(gap > 0 ? -1.2 : 1.2, 2), below));
    idea = "switchback, " + Shown(walls) + " walls " + Shown(apart) + " apart";
  }

  void Gauntlet() {
    // The spacing below divides by `things - 1`, so the plan must have at least two.
    const int things = plan.sliders + plan.spokes;
    const double width = plan.sliders ? Some(1.3, 1.5) : Some(1.75, 1.9);
    Add(Rows::Corridor(width));
    const double bottom = things == 4 ? -1.887 : things == 3 ? -1.55 : -0.875;
    for (int i = 0; i < things; ++i) {
      const double y = Rounded(1.15 + (bottom - 1.15) * i / (things - 1), 3);
      Add(plan.sliders ? ThreadLadder::Slider(0, y, Some(0.45, 0.55), 0, Some(2.2, 3.2), Some(0.1, 6.2)) : Bar(y));
    }
    Add(ThreadLadder::Goal(0, -3.92));
    idea = "gauntlet, " + Shown(things) + (plan.sliders ? " sliders" : " bars") + " in a corridor " + Shown(width) +
           " wide";
  }

  // Cells joined by a tree of openings, and some more where the plan has fewer pegs.
  void Maze() {
    // A tree of openings leaves 47 posts in 3 by 5 cells, 55 in 3 by 6 and 69 in 4 by 6, which is
    // the most pegs that size can supply. For 3 by 5: 77 points less 15 cell centres, the entrance
    // and 14 openings.
    const int columns = plan.pegs > 60 ? 4 : 3, rows = plan.pegs > 47 ? 6 : 5;
    // Sized so that the start lies over the middle of a column. Three columns have middles at 0
    // and one side out, four at 0.5 and 1.5 sides: a start at 1.2 over four gives 0.8. A start at
    // 0 would give cells of no size.
    const double side =
        Rounded(std::abs(plan.start_x) / (columns == 4 ? (std::abs(plan.start_x) > 1 ? 1.5 : 0.5) : 1), 2);
    const double left = -columns * side / 2, top = -0.81 + rows * side / 2;
    std::map<std::pair<int, int>, bool> posts;  // in half cells from the upper left corner
    for (int i = 0; i <= 2 * columns; ++i)
      for (int k = 0; k <= 2 * rows; ++k)
        if (i % 2 == 0 || k % 2 == 0) posts[{i, k}] = true;
    const int entrance = int(std::floor((plan.start_x - left) / side));
    posts.erase({2 * entrance + 1, 0});
    std::vector<std::pair<int, int>> walls, openings;
    // One odd and one even index is the middle of a wall: an even `i` parts cells side by side, an
    // odd `i` cells one above the other.
    for (int i = 1; i < 2 * columns; ++i)
      for (int k = 1; k < 2 * rows; ++k)
        if ((i + k) % 2 == 1) walls.push_back({i, k});
    for (std::size_t i = walls.size(); i > 1; --i) std::swap(walls[i - 1], walls[random.Below(int(i))]);
    // Cells with the same number are already connected. Walls are taken in shuffled order, and one
    // is opened only between two groups, which then merge. So this loop ends with exactly one way
    // between two cells.
    std::vector<int> group(columns * rows);
    for (int i = 0; i < columns * rows; ++i) group[i] = i;
    const auto cell = [&](int i, int k) { return k / 2 * columns + i / 2; };
    const auto open = [&](std::pair<int, int> wall) {
      posts.erase(wall);
      openings.push_back(wall);
    };
    for (const auto& wall : walls) {
      const auto [i, k] = wall;
      const int a = group[i % 2 ? cell(i, k - 1) : cell(i - 1, k)], b = group[i % 2 ? cell(i, k + 1) : cell(i + 1, k)];
      if (a == b) continue;
      for (int& one : group)
        if (one == a) one = b;
      open(wall);
    }
    // Further openings make loops until the count fits. Posts are never added back, so a plan with
    // more pegs than the tree leaves cannot be met.
    for (const auto& wall : walls)
      if (int(posts.size()) > plan.pegs && posts.count(wall)) open(wall);
    const auto at = [&](int i, int k) {
      return Point{Rounded(left + i * side / 2, 2), Rounded(top - k * side / 2, 2)};
    };
    for (const auto& [post, stands] : posts)
      Add(ThreadLadder::Peg(at(post.first, post.second).x, at(post.first, post.second).y));

    std::vector<std::pair<int, int>> cells;
    // The upper row of cells holds no red dot. The draw repeats until the cells differ, so `goals`
    // must not exceed `columns * (rows - 1)`, 12 for 3 by 5.
    while (int(cells.size()) < plan.goals) {
      const std::pair<int, int> one{2 * random.Below(columns) + 1, 2 * Within(1, rows - 1) + 1};
      if (std::ranges::find(cells, one) == cells.end()) cells.push_back(one);
    }
    for (const auto& one : cells) Add(ThreadLadder::Goal(at(one.first, one.second).x, at(one.first, one.second).y));
    for (std::size_t i = openings.size(); i > 1; --i) std::swap(openings[i - 1], openings[random.Below(int(i))]);
    if (plan.orbits) {
      const Point keep = at(cells[0].first, cells[0].second);
      Add(ThreadLadder::Orbit(keep.x, keep.y, 0.46, 3, 190, Either(Some(50, 80, 0)), Within(14, 355)));
    }
    int blinks = plan.blinks, sliders = plan.sliders;
    for (const auto& [i, k] : openings) {
      const Point door = at(i, k);
      if (sliders > 0 && i % 2 == 0)
        --sliders, Add(ThreadLadder::Slider(door.x, door.y, Rounded(side / 2, 2), 0, Some(2.2, 3.2), Some(0.1, 6)));
      else if (blinks > 0)
        --blinks, Add(Door(door));
    }
    idea = "maze, " + Shown(columns) + "×" + Shown(rows) + " cells of " + Shown(side);
  }

  // Red dots spread over the board, with a few short walls.
  void Loom() {
    // Holds the start and the red dots, not the pegs: walls keep clear of the former but may cross
    // each other.
    std::vector<Point> taken = {{plan.start_x, 2.3}};
    const auto free = [&](Point at, double apart) {
      return std::ranges::none_of(taken,
                                  [&](Point other) { return std::hypot(at.x - other.x, at.y - other.y) < apart; });
    };
    for (int g = 0; g < plan.goals;) {
      const Point at{Some(-1.6, 1.9), Some(-3.9, 1.3)};
      if (!free(at, 1.35)) continue;
      taken.push_back(at);
      Add(ThreadLadder::Goal(at.x, at.y));
      ++g;
    }
    int pegs = plan.pegs, blinks = plan.blinks;
    // Ten pegs come as walls of 4, 4 and 2; after them the doors come one by one, since `wall`
    // then has a single point. If the tries run out, AsPlanned sees the missing parts.
    for (int tries = 0; pegs + blinks > 0 && tries < 400; ++tries) {
      const Point at{Some(-1.6, 1.6), Some(-3.4, 1.2)};
      const int most = std::min(pegs, 4);
      const bool lies = random.Below(2);
      std::vector<Point> wall;
      for (int i = 0; i < std::max(1, most); ++i)
        wall.push_back({Rounded(at.x + (lies ? i * 0.6 : 0), 2), Rounded(at.y - (lies ? 0 : i * 0.6), 2)});
      if (wall.back().x > 2 || wall.back().y < -4 || std::ranges::any_of(wall, [&](Point p) { return !free(p, 0.95); }))
        continue;
      for (const Point& p : wall) {
        if (pegs > 0)
          --pegs, Add(ThreadLadder::Peg(p.x, p.y));
        else
          --blinks, Add(Door(p));
      }
    }
    idea = "loom, " + Shown(plan.goals) + " red dots";
  }

  // Walls whose open place wanders. `pegs` of a wall stand at its ends.
  bool WaveWall(double y, int pegs, int blinks) {
    const double step = pegs + blinks == 7 ? kWallStep : kWallStep / 2, length = (blinks - 1) * step;
    for (int tries = 0; tries < 30; ++tries) {
      const int left = Within(0, pegs), right = pegs - left;
      // The doors begin one or two half steps after the last peg on the left, at the border if
      // pegs stand only on the right, and centred without pegs.
      const double from = left ? -kBorder + Within(2 * left - 1, 2 * left) * 0.32 : right ? -kBorder : -length / 2;
      const double to = from + length;
      // With pegs on the right the last door must end 0.3 to 0.64 before the innermost of them.
      // Two pegs left, one right and four doors 0.64 apart: starting at -0.96 they end at 0.96,
      // too far off; starting at -0.64 they end at 1.28, which fits.
      if (to > kBorder + 0.01 ||
          (right ? to < kBorder - right * kWallStep - 0.01 || to > kBorder - (right - 1) * kWallStep - 0.3 : to < 1.7))
        continue;
      for (int i = 0; i < left; ++i) Add(ThreadLadder::Peg(Rounded(-kBorder + i * kWallStep, 2), y));
      for (int i = 0; i < right; ++i) Add(ThreadLadder::Peg(Rounded(kBorder - i * kWallStep, 2), y));
      Add(Rows::Run(blinks, Rounded(from, 2), y, step, Some(2.6, 3.3), Some(0.55, 0.7), 0, random.Below(2) ? 1 : -1));
      return true;
    }
    return false;
  }

  void Wave() {
    const int walls = (plan.pegs + plan.blinks) % 7 == 0 ? (plan.pegs + plan.blinks) / 7 : 2;
    for (int tries = 0; tries < 400; ++tries) {
      parts.clear();
      int pegs = plan.pegs, blinks = plan.blinks;
      bool stands = true;
      for (int wall = 0; wall < walls && stands; ++wall) {
        const bool last = wall == walls - 1;
        const int of_pegs = last ? pegs : Within(0, std::min(pegs, 5));
        const int of_blinks = last ? blinks : walls > 2 || plan.blinks == 7 ? 7 - of_pegs : Within(5, 12);
        pegs -= of_pegs;
        blinks -= of_blinks;
        stands = of_blinks > 1 && blinks >= 0 &&
                 WaveWall(Rounded(1.1 - wall * (walls == 2 ? 2.2 : 1.3), 2), of_pegs, of_blinks);
      }
      if (stands) break;
    }
    Add(ThreadLadder::Goal(0, -3.9));
    idea = "wave, " + Shown(walls) + " walls";
  }

  void Fortress() {
    const double gap = Rounded(Either(Within(1, 3) * kWallStep), 2), y = Some(0.95, 1.3);
    Add(Rows::Wall(y, gap));
    const Point keep{Either(0.4), Some(-1.55, -1.4)};
    if (plan.movers)
      Add(ThreadLadder::Mover(keep.x, keep.y, 0.3, 0, Some(2.6, 3.6)));
    else
      Add(ThreadLadder::Goal(keep.x, keep.y));
    const double speed = Either(Some(45, 80, 0));
    const double breath = plan.number > 60 ? Some(0.1, 0.15) : 0;
    Add(ThreadLadder::Orbit(keep.x, keep.y, Some(1, 1.05), 9, Within(255, 270), speed, Within(14, 355)));
    if (plan.orbits > 1)
      Add(ThreadLadder::Orbit(keep.x, keep.y, Some(1.65, 1.72), 15, Within(296, 301), speed, Within(14, 355), breath,
                              breath > 0 ? Some(3, 3.9) : 0));
    if (plan.blinks) Add(Door({gap, y}));
    if (plan.spokes) Add(Turnstile({gap, y}));
    idea = "fortress, " + Shown(plan.orbits) + (plan.orbits > 1 ? " rings" : " ring");
  }

  void Keeps() {
    const double radius = Some(0.86, 0.92);
    for (const auto& [x, y] : {std::pair(1.0, Some(-0.2, 0.1)), std::pair(-1.0, Some(-3.0, -2.7))}) {
      Add(ThreadLadder::Goal(x, y));
      Add(ThreadLadder::Orbit(x, y, radius, 8, Within(240, 268), Either(Some(45, 85, 0)), Within(14, 355)));
    }
    if (plan.sliders) Add(ThreadLadder::Slider(0, -1.4, Some(0.9, 1.5), 0, Some(2, 3.2), Some(0.1, 6)));
    idea = "two keeps";
  }

  void Chase() {
    const double gap = Rounded(Within(-2, 2) * kWallStep, 2), swing = Some(1.1, 1.4), period = Some(2.8, 3.3);
    Add(Rows::Wall(0.2, gap));
    Add(Rows::Wall(-2, Rounded(gap > 0 ? -kBorder : kBorder, 2)));
    Add(ThreadLadder::Mover(0, -0.9, swing, 0, period));
    // Shares swing and period with the red dot just added and runs 0.47 above or below it, so the
    // two travel together.
    Add(ThreadLadder::Slider(0, Rounded(-0.9 + Either(0.47), 2), swing, 0, period, 0.04));
    Add(ThreadLadder::Mover(Either(1), -3.25, Some(0.7, 0.9), 0, Some(2.6, 3.5)));
    if (plan.blinks) Add(Door({gap, 0.2}));
    idea = "chase, the red dot and its guard";
  }

  const Rows::Plan& plan;
  SeededGenerator& random;
  std::vector<Part> parts;
  std::string idea;
};

// Plays at 240 steps a second. The hand decides once a frame of four steps, and its drag is spread
// evenly over them. Only Hit and Finished end a run from the board's side; a stuck hand or 25
// seconds without either is a failure.
bool Passes(const ThreadBoard& board, player::ThreadHand& hand) {
  constexpr double kStep = 1 / 240.0;
  constexpr int kSteps = 4;  // a frame
  auto run = ThreadRun::Begin(board.Level);
  hand.Begin(board);
  for (double t = 0; t < kPatience && !hand.stuck();) {
    const auto drag = hand.Lead(run, t, kSteps * kStep);
    for (int i = 0; i < kSteps; ++i, t += kStep) {
      const auto event = run.Advance(board, t, kStep, drag.x / kSteps, drag.y / kSteps);
      if (event == ThreadRun::Event::Hit) return false;
      if (event == ThreadRun::Event::Finished) return true;
    }
  }
  return false;
}

bool AsPlanned(const Rows::Plan& plan, const std::vector<Part>& parts) {
  std::map<Kind, int> has;
  for (const Part& part : parts) ++has[part.Kind];
  // Movers are goals with a period, so the two are counted together.
  return has[Kind::Peg] == plan.pegs && has[Kind::Slider] == plan.sliders && has[Kind::Orbit] == plan.orbits &&
         has[Kind::Blink] == plan.blinks && has[Kind::Spoke] == plan.spokes &&
         has[Kind::Goal] == plan.goals + plan.movers;
}

// How many of ten ordinary players fail at once.
double Hardness(const ThreadBoard& board) {
  int failed = 0;
  for (unsigned player = 1; player <= 10; ++player) {
    player::ThreadHand hand({}, player);
    failed += !Passes(board, hand);
  }
  return failed / 10.0;
}

}  // namespace

std::vector<Rows::Placed> DesignThread(SeededGenerator& random) {
  // A deque never moves its elements when it grows at the end, so pointers into these strings stay
  // valid; a vector would break them. Static, because the returned rows outlive the call.
  static std::deque<std::string> ideas;  // the rows only point at them
  std::vector<Rows::Placed> rows;
  for (int n = 1; n <= ThreadLadder::kLevels; ++n) {
    if (Rows::ByHand(n)) continue;
    const auto& plan = Rows::PlanOf(n);
    Designer designer(plan, random);
    bool found = false;
    for (int tries = 0; tries < kTries && !found; ++tries) {
      Rows::Placed row = designer.Draft();
      if (!AsPlanned(plan, row.parts)) continue;
      row.idea = ideas.emplace_back(row.idea);
      row.tries = tries;
      const ThreadBoard board(Rows::Made(plan, row));
      player::ThreadHand hand(player::ThreadHand::Sure(), 1);
      // One hand plays the board twice and must get through both times.
      found = Passes(board, hand) && Passes(board, hand);
      if (!found) continue;
      row.hardness = Hardness(board);
      rows.push_back(row);
    }
    if (!found) std::printf("%d: no row found (%s)\n", n, plan.layout.data());
  }
  return rows;
}

std::string LineOf(const Rows::Placed& row) {
  const auto number = [](double value) { return QV::Policy::AtMost(value, 3); };
  // Trailing zeros are dropped down to `least` values: a Blink of {1, 0.5, 2.4, 0.6, 0} is written
  // with four, and so is one of {1, 0.5, 2.4, 0, 0}.
  const auto call = [&](const char* name, std::initializer_list<double> values, std::size_t least) {
    std::vector<double> given(values);
    while (given.size() > least && given.back() == 0) given.pop_back();
    std::vector<std::string> shown;
    for (double value : given) shown.push_back(number(value));
    return std::string(name) + "(" + QV::Policy::Join(shown, ", ") + ")";
  };
  std::vector<std::string> pegs, items;
  for (const Part& p : row.parts) {
    if (p.Kind == Kind::Peg) pegs.push_back(number(p.X) + ", " + number(p.Y));
    if (p.Kind == Kind::Slider) items.push_back(call("Slider", {p.X, p.Y, p.DX, p.DY, p.Period, p.Phase}, 5));
    if (p.Kind == Kind::Goal && p.Period > 0)
      items.push_back(call("Mover", {p.X, p.Y, p.DX, p.DY, p.Period, p.Phase}, 5));
    if (p.Kind == Kind::Goal && p.Period == 0) items.push_back(call("Goal", {p.X, p.Y}, 2));
    if (p.Kind == Kind::Blink) items.push_back(call("Blink", {p.X, p.Y, p.Period, p.On, p.Phase}, 4));
    if (p.Kind == Kind::Orbit)
      items.push_back(
          call("Orbit", {p.X, p.Y, p.Radius, double(p.Count), p.Span, p.Speed, p.Phase, p.DX, p.Period}, 6));
    if (p.Kind == Kind::Spoke)
      items.push_back(call("Spoke", {p.X, p.Y, p.Radius, double(p.Count), p.Span, p.Speed, p.Phase}, 6));
  }
  if (!pegs.empty()) items.insert(items.begin(), "Pegs({" + QV::Policy::Join(pegs, ", ") + "})");
  return "{" + QV::Policy::Text(row.number) + ", " + number(row.hardness) + ", " + QV::Policy::Text(row.tries) +
         ", \"" + std::string(row.idea) + "\", Parts(" + QV::Policy::Join(items, ", ") + ")},\n";
}

}  // namespace levels
