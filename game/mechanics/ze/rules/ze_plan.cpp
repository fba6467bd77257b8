#include <algorithm>
#include <cmath>
#include <limits>

#include "game/mechanics/ze/rules/ze_maze.h"

namespace QV::Policy {
namespace {

using Point = ZEMaze::Point;
using Outline = ZEPlan::Outline;

constexpr double kSame = 0.0001, kStraight = 0.000001;
constexpr double kUsualBottom = 0.1f, kAside = 0.06f, kAbove = 0.12f;  // free share; free units beside and above it

bool Same(double a, double b) { return std::abs(a - b) < kSame; }
bool Same(Point a, Point b) { return Same(a.x, b.x) && Same(a.y, b.y); }
double Bottom(double share) { return share > 0 ? share : kUsualBottom; }

struct Wall {
  Point from, to;
};
struct Span {
  double from, to;
};

// What is left of a room's edge where no other room lies along it. `turned`: the edge is upright.
void AddEdge(const ZELadder::Level& l, std::size_t room, bool turned, double line, Span edge,
             std::vector<Wall>& walls) {
  std::vector<Span> open;
  for (std::size_t j = 0; j < l.Rooms.size(); ++j) {
    const auto& other = l.Rooms[j];
    const Span lines = turned ? Span{other.X0, other.X1} : Span{other.Y0, other.Y1};
    const Span side = turned ? Span{other.Y0, other.Y1} : Span{other.X0, other.X1};
    if (j != room && (Same(lines.from, line) || Same(lines.to, line)))
      open.push_back({std::max(side.from, edge.from), std::min(side.to, edge.to)});
  }
  std::ranges::sort(open, {}, &Span::from);
  const auto add = [&](double from, double to) {
    if (to <= from + kSame) return;
    walls.push_back(turned ? Wall{{line, from}, {line, to}} : Wall{{from, line}, {to, line}});
  };
  double built = edge.from;
  for (const Span& gap : open) {
    if (gap.to <= gap.from + kSame) continue;
    add(built, gap.from);
    built = std::max(built, gap.to);
  }
  add(built, edge.to);
}

std::vector<Wall> Walls(const ZELadder::Level& l) {
  std::vector<Wall> walls;
  for (std::size_t i = 0; i < l.Rooms.size(); ++i) {
    const auto& room = l.Rooms[i];
    for (const double y : {room.Y0, room.Y1}) AddEdge(l, i, false, y, {room.X0, room.X1}, walls);
    for (const double x : {room.X0, room.X1}) AddEdge(l, i, true, x, {room.Y0, room.Y1}, walls);
  }
  return walls;
}

// Walls that begin where the line ends, one after another; each is used up.
void Grow(Outline& line, std::vector<Wall>& walls) {
  for (bool grown = true; grown;) {
    grown = false;
    for (auto wall = walls.begin(); wall != walls.end() && !grown; ++wall) {
      const bool ahead = Same(wall->from, line.back());
      if (!ahead && !Same(wall->to, line.back())) continue;
      line.push_back(ahead ? wall->to : wall->from);
      walls.erase(wall);
      grown = true;
      break;
    }
  }
}

Outline Straighten(const Outline& line) {
  Outline out;
  for (const Point p : line) {
    while (out.size() > 1) {
      const Point a = out[out.size() - 2], b = out.back();
      if (std::abs((b.x - a.x) * (p.y - a.y) - (b.y - a.y) * (p.x - a.x)) > kStraight) break;
      out.pop_back();
    }
    out.push_back(p);
  }
  return out;
}

}  // namespace

ZEPlan::Extent ZEPlan::Bounds(const Level& l) {
  constexpr double most = std::numeric_limits<double>::max();
  Extent all{most, -most, most, -most};
  for (const auto& room : l.Rooms) {
    all.xMin = std::min<double>(all.xMin, room.X0);
    all.xMax = std::max<double>(all.xMax, room.X1);
    all.yMin = std::min<double>(all.yMin, room.Y0);
    all.yMax = std::max<double>(all.yMax, room.Y1);
  }
  return all;
}

double ZEPlan::TopFor(const Level& l) { return l.Card.empty() ? 0.13 : 0.2; }

double ZEPlan::BottomFor(double bannerShare) {
  return bannerShare > 0 && bannerShare < 0.4 ? std::max(kUsualBottom, bannerShare + 0.02) : kUsualBottom;
}

ZEPlan::Point ZEPlan::Placement(const Level& l, double size, double bottom) {
  const Extent all = Bounds(l);
  return {-(all.xMin + all.xMax) / 2, std::max(0.0, size) * (Bottom(bottom) - TopFor(l)) - (all.yMin + all.yMax) / 2};
}

float ZEPlan::FitSize(const Level& l, float baseSize, float aspect, double bottom) {
  if (aspect <= 0) return baseSize;
  const Extent all = Bounds(l);
  const auto across = static_cast<float>(((all.xMax - all.xMin) / 2 + kAside) / aspect);
  const double share = 1 - TopFor(l) - Bottom(bottom);
  const auto upright = share > 0 ? static_cast<float>((all.yMax - all.yMin + kAbove) / (2 * share)) : 0;
  return std::max({baseSize, across, upright});
}

std::vector<Outline> ZEPlan::Outlines(const Level& l) {
  std::vector<Wall> walls = Walls(l);
  std::vector<Outline> outlines;
  while (!walls.empty()) {
    Outline line{walls.front().from, walls.front().to};
    walls.erase(walls.begin());
    Grow(line, walls);
    std::ranges::reverse(line);
    Grow(line, walls);
    std::ranges::reverse(line);
    outlines.push_back(Straighten(line));
  }
  return outlines;
}

bool ZEPlan::Closed(const Outline& line) { return line.size() > 2 && Same(line.front(), line.back()); }

}  // namespace QV::Policy
