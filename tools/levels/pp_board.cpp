/*
 * Judges how many seconds of error a row forgives, and writes a row as a line of text. ForgivesPP
 * finds the free degrees around each stick, narrowed by other sticks and blocks, and divides them
 * by the ring's mean speed. The tightest stick decides for the row.
 */
#include <algorithm>
#include <cmath>

#include "game/mechanics/pp/rules/pp_aim.h"
#include "tools/levels/pp.h"
#include "tools/levels/room.h"
#include "tools/levels/row_line.h"

namespace levels {
namespace {

using QV::Policy::PPDifficulty;
using QV::Policy::PPLadder;

constexpr double kScale = 0.08, kDot = 1.495, kFirstAngle = 4.712389;
constexpr double kSmallest = 0.65, kLargest = 1.25;  // of mixed sizes

std::vector<double> Sticks(const PPLadder::Level& l) {
  std::vector<double> angles(l.StickAngles.begin(), l.StickAngles.end());
  // Without given angles, 3 sticks and DiviThru 2 stand 360 / 5 = 72 degrees apart: 0, 72, 144.
  for (int i = 0; angles.size() < std::size_t(l.Sticks); ++i) angles.push_back(360.0 / (l.DiviThru + l.Sticks) * i);
  return angles;
}

}  // namespace

double ForgivesPP(const PPLadder::Level& l) {
  // The worst of both ends: the smallest dot sets the aim, the largest the distance to neighbours.
  const auto sizes = std::minmax_element(l.Sizes.begin(), l.Sizes.end());
  const double small = l.MixedSizes ? kSmallest : l.Sizes.empty() ? 1 : *sizes.first;
  const double large = l.MixedSizes ? kLargest : l.Sizes.empty() ? 1 : *sizes.second;
  const double scale = kScale * l.Size, shot = scale * kDot * large;
  // Speed 30 with SpeedVary 1.78 surges to 53.4, so pace is 41.7; without Surge it drops to 16.9.
  const double other = l.Surge ? l.Speed * l.SpeedVary : l.SpeedVary > 0 ? l.Speed / l.SpeedVary : l.Speed;
  const double pace = (l.Speed + other) / 2;  // the phases are long enough to wait for the calm one
  const auto sticks = Sticks(l);
  double forgives = 1;
  for (std::size_t i = 0; i < sticks.size(); ++i) {
    const double precision = l.StickPrecision.empty() ? l.Precision : l.StickPrecision[i];
    double room = PPDifficulty::AlphaDeg(scale * small, l.Radius, precision);
    const auto beside = [&](double angle, double radius) {
      // The remainder goes around the ring: 350 and 10 are 20 apart, not 340.
      const double apart = std::abs(std::remainder(angle - sticks[i], 360));
      room = std::min(room, apart - TouchDegrees(shot + radius, l.Radius) * 1.01);
    };
    for (std::size_t j = 0; j < sticks.size(); ++j)
      if (j != i) beside(sticks[j], shot);
    for (std::size_t j = 0; j < l.BlockAngles.size(); ++j)
      beside(l.BlockAngles[j], scale * kDot * PPDifficulty::BlockSizeOf(l, int(j)));
    // Turning back and forth, the ring must still bring each stick to the bottom.
    const double turned = std::fmod(270 - sticks[i] - kFirstAngle + 720, 360);
    if (l.AlterEvery > 0 && turned + 4 > l.AlterEvery * std::min<double>(l.Speed, other)) return -1;
    // 4 free degrees at pace 40 forgive 0.1 seconds. Starting from 1 caps the result.
    forgives = std::min(forgives, room / pace);
  }
  return forgives;
}

std::string LineOf(const PPLadder::Level& l) {
  PPLadder::Level row = l;
  if (row.StickAngles.empty()) row.Layout = {};  // it is even then
  RowLine<PPLadder> line(row);
  line.Put("cw", line.usual.cw, !l.NormalDirection);
  return line.Text();
}

}  // namespace levels
