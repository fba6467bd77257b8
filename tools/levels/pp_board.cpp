#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "game/mechanics/pp/rules/pp_aim.h"
#include "tools/levels/features.h"
#include "tools/levels/pp.h"
#include "tools/levels/room.h"

namespace levels {
namespace {

using QV::Policy::PPDifficulty;
using QV::Policy::PPLadder;

constexpr double kScale = 0.08, kDot = 1.495, kFirstAngle = 4.712389;
constexpr double kSmallest = 0.65, kLargest = 1.25;  // of mixed sizes

std::vector<double> Sticks(const PPLadder::Level& l) {
  std::vector<double> angles(l.StickAngles.begin(), l.StickAngles.end());
  for (int i = 0; angles.size() < std::size_t(l.Sticks); ++i) angles.push_back(360.0 / (l.DiviThru + l.Sticks) * i);
  return angles;
}

}  // namespace

double ForgivesPP(const PPLadder::Level& l) {
  const auto sizes = std::minmax_element(l.Sizes.begin(), l.Sizes.end());
  const double small = l.MixedSizes ? kSmallest : l.Sizes.empty() ? 1 : *sizes.first;
  const double large = l.MixedSizes ? kLargest : l.Sizes.empty() ? 1 : *sizes.second;
  const double scale = kScale * l.Size, shot = scale * kDot * large;
  const double other = l.Surge ? l.Speed * l.SpeedVary : l.SpeedVary > 0 ? l.Speed / l.SpeedVary : l.Speed;
  const double pace = (l.Speed + other) / 2;  // the phases are long enough to wait for the calm one
  const auto sticks = Sticks(l);
  double forgives = 1;
  for (std::size_t i = 0; i < sticks.size(); ++i) {
    const double precision = l.StickPrecision.empty() ? l.Precision : l.StickPrecision[i];
    double room = PPDifficulty::AlphaDeg(scale * small, l.Radius, precision);
    const auto beside = [&](double angle, double radius) {
      const double apart = std::abs(std::remainder(angle - sticks[i], 360));
      room = std::min(room, apart - TouchDegrees(shot, radius, l.Radius) * 1.01);
    };
    for (std::size_t j = 0; j < sticks.size(); ++j)
      if (j != i) beside(sticks[j], shot);
    for (std::size_t j = 0; j < l.BlockAngles.size(); ++j)
      beside(l.BlockAngles[j], scale * kDot * PPDifficulty::BlockSizeOf(l, int(j)));
    // Turning back and forth, the ring must still bring each stick to the bottom.
    const double turned = std::fmod(270 - sticks[i] - kFirstAngle + 720, 360);
    if (l.AlterEvery > 0 && turned + 4 > l.AlterEvery * std::min<double>(l.Speed, other)) return -1;
    forgives = std::min(forgives, room / pace);
  }
  return forgives;
}

std::string LineOf(const PPLadder::Level& l) {
  using QV::Policy::Text;
  const PPLadder::Spec usual;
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
  const auto list = [&](const char* name, const std::vector<float>& values) {
    if (!values.empty()) put(name, ListOf(values));
  };
  text("arch", l.Archetype);
  put("dots", Text(l.Dots));
  put("sticks", Text(l.Sticks));
  put("speed", Text(l.Speed));
  flag("cw", !l.NormalDirection);
  number("vary", l.SpeedVary, usual.vary);
  number("every", l.SpeedEvery, usual.every);
  flag("surge", l.Surge);
  number("alter", l.AlterEvery, usual.alter);
  number("divi", l.DiviThru, usual.divi);
  number("stop", l.StopEvery, usual.stop);
  number("clock", l.TimeLimit, usual.clock);
  number("shot", l.ShotTime, usual.shot);
  flag("dirTap", l.TapReverses);
  number("slowTap", l.TapSlowRatio, usual.slowTap);
  number("ring", l.Radius, usual.ring);
  flag("mixed", l.MixedSizes);
  list("sizes", l.Sizes);
  text("card", l.Card);
  text("teaches", l.Teaches);
  if (!l.StickAngles.empty()) text("layout", l.Layout);
  list("angles", l.StickAngles);
  number("prec", l.Precision, usual.prec);
  list("precs", l.StickPrecision);
  number("size", l.Size, usual.size);
  list("blocks", l.BlockAngles);
  list("blockSizes", l.BlockSizes);
  text("blockFormat", l.BlockFormat);
  return row + "},\n";
}

}  // namespace levels
