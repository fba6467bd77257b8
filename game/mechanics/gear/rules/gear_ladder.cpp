#include "game/mechanics/gear/rules/gear_ladder.h"

#include <algorithm>

#include "game/mechanics/gear/rules/gear_board.h"

namespace QV::Policy {
namespace {

using Part = GearLadder::Part;
using Kind = GearLadder::Kind;

constexpr double kUsualAir = 2.2, kUsualReach = 0.15;
constexpr double kRing = 1.3, kOuter = 1.6, kInner = 1.28, kTwin = 0.95, kSquare = 1.55, kTriangle = 1.4;
constexpr double kTwinApart = 1.13, kTwinCrossApart = 1.17;

Part Make(Kind kind, GearLadder::Marks marks, double speed, const GearLadder::More& more) {
  Part part;
  part.Kind = kind;
  part.Marks = marks;
  part.Speed = speed;
  part.Phase = more.phase;
  part.Wobble = more.wobble;
  part.Period = more.period;
  part.Flip = more.flip;
  part.Air = more.air;
  part.Spans = more.spans;
  part.Dotted = more.dotted;
  return part;
}

double Reach(const GearLadder::More& more) { return more.reach > 0 ? more.reach : kUsualReach; }

}  // namespace

Part GearLadder::Start(double speed) { return Make(Kind::Gear, {}, speed, {}); }

Part GearLadder::Gear(int spokes, double speed, const More& more) {
  Part part = Make(Kind::Gear, {}, speed, more);
  part.At = more.at;
  part.Spokes = more.at.empty() ? spokes : static_cast<int>(more.at.size());
  return part;
}

Part GearLadder::Ring(Marks marks, double speed, const More& more) {
  Part part = Make(Kind::Ring, marks, speed, more);
  part.Radius = kRing;
  return part;
}

Part GearLadder::Double(bool inner, Marks marks, double speed, const More& more) {
  Part part = Make(Kind::Ring, marks, speed, more);
  part.Radius = inner ? kInner : kOuter;
  part.Beside = inner;
  return part;
}

Part GearLadder::Twin(int side, Marks marks, double speed, const More& more) {
  Part part = Make(Kind::Ring, marks, speed, more);
  part.Radius = kTwin;
  part.X = side * kTwinApart;
  part.Beside = side > 0;
  return part;
}

Part GearLadder::Cross(int side, Marks marks, double speed, const More& more) {
  Part part = Make(Kind::Cross, marks, speed, more);
  part.X = side * (GearBoard::kArm - Reach(more));
  return part;
}

Part GearLadder::TwinCross(int side, Marks marks, double speed, const More& more) {
  Part part = Make(Kind::Cross, marks, speed, more);
  part.X = side * kTwinCrossApart;
  part.Beside = side > 0;
  return part;
}

Part GearLadder::Square(Marks marks, double speed, const More& more) {
  Part part = Make(Kind::Square, marks, speed, more);
  part.Radius = kSquare;
  return part;
}

Part GearLadder::Triangle(int side, Marks marks, double speed, const More& more) {
  Part part = Make(Kind::Triangle, marks, speed, more);
  part.Radius = kTriangle;
  part.X = side * (kTriangle - Reach(more));
  return part;
}

Part GearLadder::Bar(Marks marks, double speed, const More& more) { return Make(Kind::Bar, marks, speed, more); }

Part GearLadder::Switch(int mark, bool inside) {
  Part part;
  part.Kind = Kind::Switch;
  part.Mark = mark;
  part.Inside = inside;
  return part;
}

Part GearLadder::Star(bool inside) {
  Part part;
  part.Kind = Kind::Star;
  part.Inside = inside;
  return part;
}

double GearLadder::Extent(const Part& part) {
  switch (part.Kind) {
    case Kind::Gear:
      return GearBoard::kOrbit + GearBoard::kDot;
    case Kind::Ring:
      return part.Radius + 0.1;
    case Kind::Switch:
      return 0.25;
    case Kind::Cross:
      return 1.24;
    case Kind::Square:
    case Kind::Triangle:
      return part.Radius + 0.09;
    case Kind::Bar:
      return 0.12;
    case Kind::Star:
      return 0.2;
  }
  return 0;
}

// Each obstacle leaves its air above the one below; pickups spread evenly in that air.
void GearLadder::Stack(std::span<Part> parts) {
  if (parts.empty()) return;
  std::vector<Part*> floating;
  double top = Extent(parts[0]), below = parts[0].Y = 0;
  const auto spread = [&](double air) {
    for (std::size_t k = 0; k < floating.size(); ++k)
      floating[k]->Y = top + air * static_cast<double>(k + 1) / static_cast<double>(floating.size() + 1);
    floating.clear();
  };
  for (std::size_t i = 1; i < parts.size(); ++i) {
    Part& part = parts[i];
    if (IsPickup(part) && part.Inside) {
      part.Y = below;
    } else if (IsPickup(part)) {
      floating.push_back(&part);
    } else if (part.Beside) {
      part.Y = parts[i - 1].Y;
    } else {
      const double air = part.Air > 0 ? part.Air : kUsualAir;
      const double extent = GearBoard::SlotExtentOf(parts, static_cast<int>(i));
      below = part.Y = top + air + extent;
      spread(air);
      top = part.Y + extent;
    }
  }
  spread(kUsualAir);
}

void GearLadder::Level::SetParts(std::vector<Part> all) {
  parts = std::move(all);
  Stack(parts);
}

int GearLadder::Level::Hops() const {
  return parts.empty() ? 0 : static_cast<int>(std::count_if(parts.begin() + 1, parts.end(), Scores));
}

int GearLadder::Level::Stars() const { return static_cast<int>(std::ranges::count(parts, Kind::Star, &Part::Kind)); }

GearLadder::Level GearLadder::Row(const Spec& spec) {
  Level level;
  level.Number = spec.n;
  level.Name = spec.name;
  level.Note = spec.note;
  level.Card = spec.card;
  level.CardIsMilestone = spec.milestone;
  level.Twist = spec.twist;
  level.Window = spec.window;
  level.Attempts = spec.attempts;
  level.Pace = spec.pace;
  level.Spin = spec.spin;
  level.StartMark = spec.mark;
  std::vector<Part> parts{Start(0)};
  parts.insert(parts.end(), spec.parts);
  if (parts.size() == 1 || parts.back().Kind != Kind::Gear) parts.push_back(Gear(0, 0));
  level.SetParts(std::move(parts));
  return level;
}

}  // namespace QV::Policy
