/*
 * Works out how large and how high a camera must be for the Thread box to fit between the covered
 * strips of the screen.
 */
#include "game/mechanics/thread/rules/thread_framing.h"

#include <algorithm>
#include <cmath>

namespace QV::Policy {
namespace {

constexpr double kHalfWidth = 2.52, kHeight = 7.84, kCentre = -0.75;  // the run's box and 0.48 around it
constexpr double kMostCovered = 0.45, kLeastFree = 0.4;

}  // namespace

// std::clamp would pass a NaN through, so it is caught first.
double ThreadFraming::Share(double s) { return std::isnan(s) ? 0 : std::clamp(s, 0.0, kMostCovered); }

ThreadFraming ThreadFraming::Fit(double aspect, double bottomShare, double topShare, double minHalfHeight) {
  double bottom = Share(bottomShare), top = Share(topShare), free = 1 - bottom - top;
  // Two shares of 0.45 leave only 0.1 free; both shrink to 0.3.
  if (free < kLeastFree) {
    free = kLeastFree;
    const double shrunk = (1 - kLeastFree) / (bottom + top);
    bottom *= shrunk;
    top *= shrunk;
  }
  double half = std::max(minHalfHeight, kHeight / (2 * free));
  if (aspect > 0.01) half = std::max(half, kHalfWidth / aspect);
  // With more covered below than above, the camera moves down, which lifts the box into the middle
  // of the free band.
  return {half, kCentre - (bottom - top) * half};
}

}  // namespace QV::Policy
