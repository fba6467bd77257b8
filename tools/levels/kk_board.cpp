#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "game/mechanics/kk/rules/kk_queues.h"
#include "tools/levels/features.h"
#include "tools/levels/kk.h"
#include "tools/levels/room.h"

namespace levels {
namespace {

using QV::Policy::KKDifficulty;
using QV::Policy::KKLadder;
using QV::Policy::KKQueues;

double Pace(const KKLadder::Level& l) {
  if (l.SpeedVary <= 0) return l.Speed;
  const double other = l.Surge ? l.Speed * l.SpeedVary : l.Speed / l.SpeedVary;
  return (l.Speed + other) / 2;  // the phases are long enough to wait for the calm one
}

std::vector<std::vector<Dot>> Volleys(const KKLadder::Level& l) {
  std::vector<std::vector<Dot>> volleys;
  std::array<int, 4> fired{};
  const auto take = [&](int side) {
    const double radius = KKDifficulty::RadiusOf(l, KKDifficulty::QueuedSize(l, side, fired[side]++));
    return Dot{KKQueues::EntryDegrees(side), radius, radius};
  };
  if (l.Choose) {
    for (bool any = true; any;) {
      any = false;
      for (int side = 0; side < 4; ++side)
        if (fired[side] < l.QueueCount(side)) volleys.push_back({take(side)}), any = true;
    }
    return volleys;
  }
  const auto queues = l.Volleys();
  for (auto sides = queues.NextVolley(fired); !sides.empty(); sides = queues.NextVolley(fired)) {
    std::vector<Dot> volley;
    for (int side : sides) volley.push_back(take(side));
    volleys.push_back(volley);
  }
  return volleys;
}

}  // namespace

double ForgivesKK(const KKLadder::Level& l) {
  Board board;
  board.radius = l.Radius;
  board.speed = Pace(l);
  board.approach = KKQueues::GapFor(l) / std::max(l.ShotTime, l.ShotTimeAlt);
  for (int i = 0; i < int(l.BlankAngles.size()); ++i)
    board.obstacles.push_back({l.BlankAngles[i], KKDifficulty::BlankRadiusMax(l, i)});
  board.volleys = Volleys(l);
  if (l.AlterEvery > 0) {
    const double arc =
        l.AlterEvery * (l.SpeedVary > 0 && !l.Surge ? l.Speed / l.SpeedVary : l.Speed) * (l.StopEvery > 0 ? 0.5 : 1);
    board.reach.resize(kCells);
    for (int i = 0; i < kCells; ++i) board.reach[i] = i <= 2 * arc;
  }
  return Forgives(board);
}

std::string LineOf(const KKLadder::Level& l) {
  using QV::Policy::Text;
  const KKLadder::Spec usual;
  std::string row = "{.n = " + Text(l.Number);
  const auto put = [&](const char* name, const std::string& value) {
    row += std::string(", .") + name + " = " + value;
  };
  const auto number = [&](const char* name, auto value, decltype(value) same) {
    if (value != same) put(name, Text(value));
  };
  const auto flag = [&](const char* name, bool on) {
    if (on) put(name, "true");
  };
  const auto text = [&](const char* name, std::string_view value) {
    if (!value.empty()) put(name, '"' + std::string(value) + '"');
  };
  const auto any = [](const auto& four) {
    return std::any_of(four.begin(), four.end(), [](const auto& v) { return !v.empty(); });
  };
  text("arch", l.Archetype);
  put("bottom", Text(l.Queues[0]));
  put("left", Text(l.Queues[1]));
  put("top", Text(l.Queues[2]));
  put("right", Text(l.Queues[3]));
  put("speed", Text(l.Speed));
  flag("cw", !l.NormalDirection);
  flag("choose", l.Choose);
  number("vary", l.SpeedVary, usual.vary);
  number("every", l.SpeedEvery, usual.every);
  flag("surge", l.Surge);
  number("alter", l.AlterEvery, usual.alter);
  number("stop", l.StopEvery, usual.stop);
  number("clock", l.TimeLimit, usual.clock);
  number("shot", l.ShotTime, usual.shot);
  number("shotAlt", l.ShotTimeAlt, usual.shotAlt);
  flag("dirTap", l.TapReverses);
  number("slowTap", l.TapSlowRatio, usual.slowTap);
  number("ring", l.Radius, usual.ring);
  number("size", l.Size, usual.size);
  if (any(l.QueueSizes)) {
    std::string sizes;
    for (const auto& side : l.QueueSizes) sizes += (sizes.empty() ? "" : ", ") + ListOf(side);
    put("sizes", "{" + sizes + "}");
  }
  if (!l.BlankAngles.empty()) put("blanks", ListOf(l.BlankAngles));
  if (!l.BlankSizes.empty()) put("blankSizes", ListOf(l.BlankSizes));
  number("pulse", l.PulseEvery, usual.pulse);
  text("card", l.Card);
  text("teaches", l.Teaches);
  text("pattern", l.Pattern);
  if (!l.BlankAngles.empty()) text("layout", l.Layout);
  if (any(l.Slots)) {
    std::string slots;
    for (const auto& side : l.Slots) slots += (slots.empty() ? "\"" : ", \"") + side + '"';
    put("slots", "{" + slots + "}");
  }
  return row + "},\n";
}

}  // namespace levels
