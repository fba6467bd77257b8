#pragma once

namespace QV::Policy {

// What a board with queues covers, in board units, and how the camera shows it between the top of the screen, which
// belongs to logos and cards, and its lower edge.
struct BoardFit {
  double xMin = 0, xMax = 0, yMin = 0, yMax = 0;

  void Include(double x, double y, double radius);
  // From the camera's home to the board's origin: the margins above and below are equal, and so are left and right.
  double OffsetX() const;
  double OffsetY() const;
  // Half the height a camera must show, never below baseSize; aspect: its width over its height.
  float Size(float baseSize, float aspect) const;

 private:
  bool empty_ = true;
};

}  // namespace QV::Policy
