/*
 * Grows a box around the circles it is given, then derives from it the camera's offset and size.
 * All circles must be included before the results are read.
 */
#include "game/rules/board_fit.h"

#include <algorithm>
#include <cmath>

namespace QV::Policy {
namespace {

// Of the camera's half height, above and below its centre.
constexpr double kTopShare = 0.74f, kBottomShare = 1 - double(0.2f);
constexpr double kMargin = 0.06f;

}  // namespace

void BoardFit::Include(double x, double y, double radius) {
  xMin = empty_ ? x - radius : std::min(xMin, x - radius);
  xMax = empty_ ? x + radius : std::max(xMax, x + radius);
  yMin = empty_ ? y - radius : std::min(yMin, y - radius);
  yMax = empty_ ? y + radius : std::max(yMax, y + radius);
  empty_ = false;
}

double BoardFit::OffsetX() const { return -(xMin + xMax) / 2; }

double BoardFit::OffsetY() const {
  // Solves for the shift at which above and below in Size are equal. For a box from -1 to 1 it is
  // about -0.041, and both then come to about 1.38.
  return -(kTopShare * yMin + kBottomShare * yMax + kMargin * (kBottomShare - kTopShare)) / (kTopShare + kBottomShare);
}

float BoardFit::Size(float baseSize, float aspect) const {
  if (aspect <= 0) return baseSize;
  const double dx = OffsetX(), dy = OffsetY();
  // Divided by aspect, a half width becomes the half height that shows it.
  const double across = (std::max(std::abs(xMin + dx), std::abs(xMax + dx)) + kMargin) / aspect;
  const double above = (yMax + dy + kMargin) / kTopShare;
  const double below = (kMargin - (yMin + dy)) / kBottomShare;
  return std::max({baseSize, float(across), float(above), float(below)});
}

}  // namespace QV::Policy
