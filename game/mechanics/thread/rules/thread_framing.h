#pragma once

namespace QV::Policy {

// The camera that shows a Thread level's whole box between what covers the screen above and below.
struct ThreadFraming {
  double halfHeight = 0, centreY = 0;

  // Shares are parts of the screen's height, 0 … 0.45; aspect is width / height.
  static double Share(double s);
  static ThreadFraming Fit(double aspect, double bottomShare, double topShare, double minHalfHeight);
};

}  // namespace QV::Policy
