/*
 * Finds timed ways for a dot on a grid laid over the board. Pegs that stay put are closed once in
 * still_; Next adds the thread, has Watch mark in taken_ when moving or blinking pegs cover a
 * place, and searches over places and their free spans of time. Whole leaves time out and chains
 * one Stroll for each goal under changing moods. Watch rewrites taken_ for its own moment and
 * care, so Free only makes sense after it within the same search.
 */
#include "tests/player/thread_way.h"

#include <algorithm>
#include <cmath>
#include <queue>
#include <random>
#include <utility>

namespace player {
namespace {

using QV::Policy::ThreadBoard, QV::Policy::ThreadRun;
using Point = ThreadBoard::Point;
using PartKind = QV::Policy::ThreadLadder::Kind;

// The places that a way leads over.
constexpr double kGrid = 0.08;
// The places span 51 steps by 86, which is 4.08 by 6.88 units.
constexpr int kColumns = 52, kRows = 87, kPlaces = kColumns * kRows;
constexpr double kMoment = 1 / 30.0;  // seconds

constexpr double kPegReach = ThreadBoard::kPeg + ThreadBoard::kPlayer + 0.01;  // the way cuts corners
constexpr double kThreadReach = 0.235, kGrace = 0.6;
constexpr double kStrays = 1.7;  // standard deviations that should fit
constexpr double kArrived = 0.4;
constexpr double kSlowest = 0.8, kFastest = 4.8, kAtLeisure = 3;  // units a second
constexpr double kCareful = 12;       // units a second for each unit of room, by a hand that never strays
constexpr double kForewarned = 0.4;   // of the error that is left where a blinking peg tells what it will do
constexpr double kEffort = 0.3;       // seconds of waiting that a unit less is worth
constexpr float kAmongMoving = 0.2f;  // room that things which move leave: enough to slow down for
constexpr float kWide = 1;            // more room makes no difference

Point PointOf(int place) {
  return {ThreadRun::kLeft + place % kColumns * kGrid, ThreadRun::kBottom + place / kColumns * kGrid};
}
// Points beyond the grid are taken to its border, so a place number made from them stays in range.
int Column(double x) { return std::clamp(int(std::lround((x - ThreadRun::kLeft) / kGrid)), 0, kColumns - 1); }
int Row(double y) { return std::clamp(int(std::lround((y - ThreadRun::kBottom) / kGrid)), 0, kRows - 1); }
int PlaceOf(Point at) { return Row(at.y) * kColumns + Column(at.x); }
using Moments = std::bitset<kMoments>;

// Widens each taken moment to both sides: moment 10 with by = 2 becomes 8 to 12. Bits pushed past
// either end are dropped.
Moments Spread(const Moments& moments, int by) {
  Moments all = moments;
  for (int i = 1; i <= by; ++i) all |= moments << i | moments >> i;
  return all;
}

double Apart(Point a, Point b) { return std::hypot(a.x - b.x, a.y - b.y); }

template <class Act>
void Around(Point at, double reach, const Act& act) {
  // Rounding may take in a row or column just outside the reach, which the test of the distance
  // drops, but it leaves out none that is inside.
  for (int row = Row(at.y - reach); row <= Row(at.y + reach); ++row)
    for (int column = Column(at.x - reach); column <= Column(at.x + reach); ++column) {
      const int place = row * kColumns + column;
      const Point there = PointOf(place);
      const double squared = (there.x - at.x) * (there.x - at.x) + (there.y - at.y) * (there.y - at.y);
      if (squared < reach * reach) act(place, std::sqrt(squared));
    }
}

template <class Act>
void Neighbours(int place, const Act& act) {
  const int column = place % kColumns, row = place / kColumns;
  for (int dy = -1; dy <= 1; ++dy)
    for (int dx = -1; dx <= 1; ++dx) {
      if ((!dx && !dy) || column + dx < 0 || column + dx >= kColumns || row + dy < 0 || row + dy >= kRows) continue;
      act(place + dy * kColumns + dx, dx && dy ? kGrid * 1.41421356 : kGrid);
    }
}

// The dot's own position goes last, where Close_Line expects the head. So the line is not empty
// even before there is a trail.
std::vector<Point> Thread_Of(const ThreadRun& run) {
  std::vector<Point> line;
  for (int i = 0; i < run.TrailCount(); ++i) line.push_back(run.TrailPoint(i));
  line.push_back({run.X, run.Y});
  return line;
}

}  // namespace

// People take a lane the faster the wider it is: so fast that they hardly stray out of it.
double ThreadWay::Care::Pace(double room) const {
  // Solves stray² = still² + (per_speed * pace)² for the pace. Room 0.2 with still 0.04 and
  // per_speed 0.035 allows a stray of 0.118 and so about 3.2 units a second. If the room is too
  // narrow even for a resting hand, the root is 0 and the clamp gives the slowest pace.
  const double stray = room / kStrays;
  const double pace =
      per_speed > 0 ? std::sqrt(std::max(0.0, stray * stray - still * still)) / per_speed : room * kCareful + kSlowest;
  return std::clamp(pace, kSlowest, kFastest);
}

// Every place starts with the widest room, and only pegs that stay still narrow it here. The board
// is held by reference and has to outlive this object.
ThreadWay::ThreadWay(const ThreadBoard& board) : board_(board), still_(kPlaces, kWide), taken_(kPlaces) {
  for (int p = 0; p < board.Count(); ++p)
    for (int k = 0; k < board.Items(p); ++k)
      if (board.IsStill(p, k)) Close(still_, board.Peg(p, k, 0), kPegReach);
}

// Room is the distance left beyond reach, so it is negative inside. Taking the minimum lets things
// be closed in any order, and farther out than kWide the value could not fall below the starting
// one.
void ThreadWay::Close(Room& room, Point at, double reach) const {
  Around(at, reach + kWide,
         [&](int place, double apart) { room[place] = std::min(room[place], float(apart - reach)); });
}

// A thread bars the way, but for its newest stretch: what is left behind by the time one gets there.
void ThreadWay::Close_Line(Room& room, const std::vector<Point>& line, double spare) const {
  const Point head = line.back();
  // Length of thread from the head back to the point at hand. A place 0.4 from the head is barred
  // only by points more than 0.2 back along the thread; the newer ones count as left behind by
  // then.
  double behind = 0;
  for (std::size_t i = line.size(); i-- > 0;) {
    if (i + 1 < line.size()) behind += Apart(line[i], line[i + 1]);
    // Looks only 0.3 beyond the thread's reach, so places farther off keep the room that pegs
    // leave them.
    Around(line[i], kThreadReach + spare + 0.3, [&](int place, double apart) {
      if (behind > kGrace - Apart(PointOf(place), head))
        room[place] = std::min(room[place], float(apart - kThreadReach - spare));
    });
  }
}

ThreadWay::Room ThreadWay::Beside(const std::vector<Point>& line, double spare) const {
  // Works on a copy: still_ has to stay free of any thread for the next search.
  Room room = still_;
  Close_Line(room, line, spare);
  return room;
}

// --- in time

void ThreadWay::Watch(double now, const Care& care) {
  // Rounded up to whole moments: 0.13 s is 3.9 moments and becomes 4, of which moving pegs get 2
  // and blinking ones all 4.
  const int spare = int(std::ceil(care.time / kMoment));
  const double reach = kPegReach + care.space;
  for (auto& moments : taken_) moments.reset();
  for (int p = 0; p < board_.Count(); ++p) {
    if (board_.Parts[p].Kind == PartKind::Blink) continue;
    // Marks where each moving peg will be over 256 moments, about 8.5 seconds, shifted by the
    // error in timing.
    for (int k = 0; k < board_.Items(p); ++k)
      for (int m = 0; m < kMoments && !board_.IsStill(p, k); ++m)
        Around(board_.Peg(p, k, now + m * kMoment + care.off), reach, [&](int place, double) { taken_[place].set(m); });
  }
  // What moves is kept away from in space already: half the time is enough.
  for (auto& moments : taken_)
    if (moments.any()) moments = Spread(moments, spare / 2);
  // Comes after the spreading above, as blinking pegs are spread by their own full spare and would
  // otherwise be widened twice.
  for (int p = 0; p < board_.Count(); ++p) {
    if (board_.Parts[p].Kind != PartKind::Blink) continue;
    Moments solid;
    for (int m = 0; m < kMoments; ++m) solid[m] = board_.Solid(p, 0, now + m * kMoment + care.off * kForewarned);
    solid = Spread(solid, spare);
    Around(board_.Peg(p, 0, 0), reach, [&](int place, double) { taken_[place] |= solid; });
  }
}

// Lists the gaps between taken moments. With moments 30 to 59 taken, they run from 0 to 1 s and
// from 2 s without end. A gap that reaches the last moment stays open, since nothing is known
// beyond it, and a place taken throughout gives no span.
std::vector<ThreadWay::Span> ThreadWay::Free(int place) const {
  std::vector<Span> spans;
  const auto& taken = taken_[place];
  int from = 0;
  if (taken.none()) return {{0, 1e9f}};
  while (from < kMoments) {
    while (from < kMoments && taken[from]) ++from;
    int to = from;
    while (to < kMoments && !taken[to]) ++to;
    if (to > from) spans.push_back({float(from * kMoment), to == kMoments ? 1e9f : float(to * kMoment)});
    from = to;
  }
  return spans;
}

std::vector<Stop> ThreadWay::Next(const ThreadRun& run, double now, const Care& care,
                                  const std::vector<Stop>& keep_clear) {
  Room room = Beside(Thread_Of(run), care.space * 0.6);
  const Point start{run.X, run.Y};
  double along = 0;
  // The later ways begin at the goal that this one has to reach, so their first 0.6 units are
  // skipped; closing them would shut the goal off. Places near the dot are spared too, or it could
  // be walled in where it stands.
  for (std::size_t i = 1; i < keep_clear.size(); ++i) {
    const Point at{keep_clear[i].x, keep_clear[i].y};
    along += Apart(at, {keep_clear[i - 1].x, keep_clear[i - 1].y});
    if (along > kGrace && Apart(at, start) > kGrace) Close(room, at, kThreadReach + 0.08);
  }
  Watch(now, care);

  // The best arrival in each span of time in which a place is free: soon, and without running about.
  struct Node {
    int place, span, from;
    double t, cost;
    Span free;
  };
  std::vector<Node> nodes;
  std::vector<std::vector<Span>> spans(kPlaces);
  std::vector<char> seen(kPlaces);
  std::vector<std::vector<float>> best(kPlaces);
  // Spans are worked out when a place is first touched, as scanning the moments of every place
  // would be wasted on those the search never reaches.
  const auto visit = [&](int place) {
    if (std::exchange(seen[place], 1)) return;
    spans[place] = Free(place);
    best[place].assign(spans[place].size(), 1e9f);
  };
  using Entry = std::pair<double, int>;  // time, with what is left at best; node
  std::priority_queue<Entry, std::vector<Entry>, std::greater<>> open;
  const auto& goal_part = board_.Parts[board_.GoalPart(run.Goal)];
  const double swing = std::hypot(goal_part.DX, goal_part.DY);
  // Estimates the rest from the fastest pace and the straight distance, so that the search heads
  // for the goal. From 3 units off a goal that does not swing, 2.6 units at 0.508 each make 1.32.
  const auto left = [&](Point at) {
    return std::max(0.0, Apart(at, {goal_part.X, goal_part.Y}) - swing - kArrived) * (1 / kFastest + kEffort);
  };

  const int first = PlaceOf(start);
  visit(first);
  if (spans[first].empty() || spans[first][0].from > 0) {  // it stands too close already: away from here
    // Grants two moments to get out. A straight step at the slowest pace takes 0.1 s, and the test
    // below lets it through up to 0.067 + 0.05 s.
    spans[first] = {{0, float(2 * kMoment)}};
    best[first] = {1e9f};
  }
  // Node 0 is the start, and its -1 ends the walk back at the end.
  nodes.push_back({first, 0, -1, 0, 0, spans[first][0]});
  best[first][0] = 0;
  open.push({left(start), 0});
  int end = -1;
  double end_at = 0;
  while (!open.empty() && end < 0) {
    const int index = open.top().second;
    open.pop();
    const Node node = nodes[index];
    // A cheaper arrival in the same span has been found since this entry was pushed, so it is
    // stale.
    if (node.cost > best[node.place][node.span]) continue;
    const Point at = PointOf(node.place);
    if (Apart(at, {goal_part.X, goal_part.Y}) < swing + kArrived) {
      // Here, or it comes by: the next that is popped may be sooner, but hardly.
      const double until = swing > 0 ? std::min<double>(node.free.to, node.t + goal_part.Period) : node.t;
      // Stays here for at most one Period of the goal, or until the place is taken, and ends at
      // the first moment when the goal is within reach.
      for (double t = node.t; t <= until && end < 0; t += kMoment)
        if (const auto goal = board_.Goal(run.Goal, now + t); Apart(at, goal) < kArrived) end = index, end_at = t;
      if (end >= 0) break;
    }
    Neighbours(node.place, [&](int next, double length) {
      // Closed places stay shut, except close to the start where each step gains room: a dot that
      // already stands too near something can still climb out.
      if (room[next] < 0 && !(room[next] > room[node.place] && Apart(PointOf(next), start) < 0.4)) return;
      const double pace = care.Pace(taken_[next].any() ? std::min(room[next], kAmongMoving) : room[next]);
      const double takes = length / pace;
      visit(next);
      // Each span is kept apart, because an early arrival in one that closes soon does not replace
      // a later one that stays open.
      for (std::size_t s = 0; s < spans[next].size(); ++s) {
        const Span& free = spans[next][s];
        // If the next place is not free yet, the dot waits where it is. Say the span opens at 2 s
        // and the step takes 0.1 s: the present place must then stay free until 1.95, as half the
        // step still counts as being there.
        const double t = std::max<double>(free.from, node.t + takes);
        const auto cost = float(node.cost + t - node.t + length * kEffort);
        if (t >= free.to || t > node.free.to + takes / 2 || cost >= best[next][s]) continue;
        best[next][s] = cost;
        nodes.push_back({next, int(s), index, t, cost, free});
        open.push({cost + left(PointOf(next)), int(nodes.size()) - 1});
      }
    });
  }
  if (end < 0) return {};
  std::vector<Stop> way;
  if (end_at > nodes[end].t) {
    const Point rest = end > 0 ? PointOf(nodes[end].place) : start;
    way.push_back({now + end_at, rest.x, rest.y});
  }
  // Follows the nodes back from the goal, so stops are added last first and the wait before a step
  // is pushed after the step's arrival. The reversal below puts them in order.
  for (int i = end; i >= 0; i = nodes[i].from) {
    const Point at = PointOf(nodes[i].place);
    way.push_back({now + nodes[i].t, at.x, at.y});
    // It waits where it comes from, not on the way.
    if (const int from = nodes[i].from; from >= 0) {
      const Point before = from > 0 ? PointOf(nodes[from].place) : start;
      // The latest time to set off at the slowest pace. With arrivals at 1.0 and 2.0 and 0.08
      // units between them, the dot rests until 1.9; without that extra stop it would creep across
      // for the whole second.
      const double leaves = nodes[i].t - Apart(at, before) / kSlowest;
      if (leaves > nodes[from].t + kMoment) way.push_back({now + leaves, before.x, before.y});
    }
  }
  // Puts the dot's true position in place of the grid's nearest one, so the way does not start
  // with a jump.
  way.back() = {now, start.x, start.y};
  std::ranges::reverse(way);
  return way;
}

// --- all goals in one line

std::vector<Stop> ThreadWay::Stroll(const Room& room, const std::vector<float>& mood, Point from, int goal,
                                    double now) const {
  const auto& part = board_.Parts[board_.GoalPart(goal)];
  const double swing = std::hypot(part.DX, part.DY);
  // Cheapest line by length times mood, with no regard to time, so moving and blinking pegs do not
  // count.
  std::vector<float> cost(kPlaces, 1e9f);
  std::vector<int> came(kPlaces, -1);
  using Entry = std::pair<float, int>;
  std::priority_queue<Entry, std::vector<Entry>, std::greater<>> open;
  const int first = PlaceOf(from);
  open.push({0, first});
  cost[first] = 0;
  while (!open.empty()) {
    const auto [spent, place] = open.top();
    open.pop();
    if (spent > cost[place]) continue;
    if (Apart(PointOf(place), {part.X, part.Y}) < kArrived + swing / 2) {
      std::vector<Stop> way;
      for (int i = place; i >= 0; i = came[i]) way.push_back({0, PointOf(i).x, PointOf(i).y});
      std::ranges::reverse(way);
      // Times only put the stops in order at an even pace of 3 units a second. Each part starts
      // again at now, so they do not run on from goal to goal.
      for (std::size_t i = 0; i < way.size(); ++i) way[i].t = now + i * kGrid / kAtLeisure;
      return way;
    }
    Neighbours(place, [&](int next, double length) {
      if (room[next] < 0 && !(room[next] > room[place] && Apart(PointOf(next), from) < 0.4)) return;
      // Places with less than 0.08 of room cost half as much again, so a tight gap is taken only
      // where the way round is longer still.
      const float sum = spent + float(length) * mood[next] * (room[next] < 0.08f ? 1.5f : 1);
      if (sum >= cost[next]) return;
      cost[next] = sum;
      came[next] = place;
      open.push({sum, next});
    });
  }
  return {};
}

std::vector<std::vector<Stop>> ThreadWay::Whole(const ThreadRun& run, double now) {
  // The shortest line to one goal may lay thread across the way to a later one. Other moods bend
  // the lines differently, until 8 complete ones are found or 60 attempts are spent, and the
  // shortest by true length is kept.
  constexpr int kMoods = 60, kEnough = 8;
  constexpr int kPatch = 9;  // places a side that are liked or disliked together
  // The fixed seed makes the same run give the same line each time.
  std::mt19937 random(1);
  std::vector<std::vector<Stop>> best;
  double shortest = 1e9;
  int found = 0;
  for (int attempt = 0; attempt < kMoods && found < kEnough; ++attempt) {
    std::vector<float> mood(kPlaces, 1);
    // The first attempt has even moods and gives the plain shortest lines. Later ones weigh each
    // patch by a factor from 1 to about 12.
    if (attempt > 0) {
      std::vector<float> patches(16 * 16);
      for (auto& patch : patches) patch = float(std::exp(std::uniform_real_distribution<>(0, 2.5)(random)));
      // Place 1000 lies in row 19 and column 12, so in patch row 2 and patch column 1, which is
      // number 33. The grid needs 10 by 6 patches and fits well into 16 by 16.
      for (int place = 0; place < kPlaces; ++place)
        mood[place] = patches[place / kColumns / kPatch * 16 + place % kColumns / kPatch];
    }
    std::vector<Point> line = Thread_Of(run);
    std::vector<std::vector<Stop>> parts;
    double length = 0;
    for (int goal = run.Goal; goal < board_.Goals(); ++goal) {
      const Point from = line.back();
      // The line already holds the parts laid before, so each goal's way keeps clear of the thread
      // that the earlier ones would leave.
      auto part = Stroll(Beside(line, 0.03), mood, from, goal, now);
      if (part.empty()) break;
      for (const Stop& stop : part) {
        length += Apart(line.back(), {stop.x, stop.y});
        line.push_back({stop.x, stop.y});
      }
      parts.push_back(std::move(part));
    }
    // An attempt that misses even one goal is dropped whole, so the result covers every goal left
    // or is empty.
    if (int(parts.size()) < board_.Goals() - run.Goal) continue;
    ++found;
    if (length < shortest) shortest = length, best = std::move(parts);
    // With a single goal left, no later way can be barred, and one line is enough.
    if (board_.Goals() - run.Goal == 1) break;
  }
  return best;
}

}  // namespace player
