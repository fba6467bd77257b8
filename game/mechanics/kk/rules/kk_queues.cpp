#include "game/mechanics/kk/rules/kk_queues.h"

#include <algorithm>
#include <cmath>

#include "game/rules/dot_size.h"

namespace QV::Policy {
namespace {

constexpr float kMinGap = 0.475f;
constexpr float kGapMargin = 0.08f, kQueueMargin = 0.02f;
constexpr float kHalfSlot = 0.225f;
constexpr float kFitMargin = 0.06f;
constexpr float kTopShare = 0.74f, kBottomShare = 0.8f;  // of the camera's half height that the board may fill
constexpr double kAreaTolerance = 1e-9;

}  // namespace

double KKQueues::EntryDegrees(int side) { return side == 0 ? 270 : side == 1 ? 180 : side == 2 ? 90 : 0; }
int KKQueues::DirX(int side) { return side == 1 ? -1 : side == 3 ? 1 : 0; }
int KKQueues::DirY(int side) { return side == 0 ? -1 : side == 2 ? 1 : 0; }
float KKQueues::Offset(float gap, int slot, float pitch) { return gap + pitch * slot; }

float KKQueues::GapFor(const KKLadder::Level& l) {
  const double clear = KKDifficulty::LargestRingRadius(l) + KKDifficulty::LargestQueuedRadius(l) + kGapMargin;
  return std::max(kMinGap, float(clear));
}

float KKQueues::PitchFor(const KKLadder::Level& l) {
  double pitch = kSlotPitch;
  const auto radius = [&](int side, int dot) {
    return KKDifficulty::RadiusOf(l, KKDifficulty::QueuedSize(l, side, dot));
  };
  for (int side = 0; side < 4; ++side)
    for (int dot = 1; dot < l.QueueCount(side); ++dot)
      pitch = std::max(pitch, radius(side, dot - 1) + radius(side, dot) + kQueueMargin);
  return float(pitch);
}

int KKQueues::Area(double x, double y, double hubX, double hubY, double width, double height) {
  if (width <= 0 || height <= 0) return 0;
  const double hx = std::clamp(hubX, 0.0, width), hy = std::clamp(hubY, 0.0, height);
  const double dx = x - hx, dy = y - hy;
  const bool on_x = std::abs(dx) < kAreaTolerance, on_y = std::abs(dy) < kAreaTolerance;
  if (on_x && on_y) return 0;
  const int vertical = dy >= 0 ? 2 : 0, horizontal = dx >= 0 ? 3 : 1;
  if (on_x) return vertical;
  if (on_y) return horizontal;
  const double a = (dx < 0 ? hx : width - hx) * std::abs(dy);
  const double b = (dy < 0 ? hy : height - hy) * std::abs(dx);
  if (std::abs(a - b) <= std::max(1.0, a + b) * kAreaTolerance) return std::min(vertical, horizontal);
  return a < b ? horizontal : vertical;
}

int KKQueues::Pick(int area, std::span<const bool> nonEmpty) {
  return area >= 0 && area <= 3 && area < int(nonEmpty.size()) && nonEmpty[area] ? area : -1;
}

float KKQueues::FitSize(float baseSize, float aspect, const Room& room) {
  if (aspect <= 0 || room.Radius <= 0) return baseSize;
  const float edge = room.DotRadius + kFitMargin;
  const float queue = room.Gap + kHalfSlot + edge;
  const float across = (std::abs(room.HubX) + room.Radius + (room.Sides ? queue : edge)) / aspect;
  const float above = (room.HubY + room.Radius + (room.Top ? queue : edge)) / kTopShare;
  const float below = (room.Radius - room.HubY + (room.Bottom ? room.Gap : 0) + edge) / kBottomShare;
  return std::max({baseSize, across, above, below});
}

double KKQueues::Wrap(double degrees) { return std::fmod(std::fmod(degrees, 360) + 540, 360) - 180; }

double KKDifficulty::BaseScale(const KKLadder::Level& l) { return l.Size > 0 ? l.Size * 0.1f : 0.1f; }

double KKDifficulty::QueuedSize(const KKLadder::Level& l, int side, int dot) {
  if (side < 0 || side > 3 || dot < 0 || dot >= int(l.QueueSizes[side].size())) return 1;
  const float size = l.QueueSizes[side][dot];
  return size > 0 ? size : 1;
}

double KKDifficulty::BlankSize(const KKLadder::Level& l, int blank) {
  if (blank < 0 || blank >= int(l.BlankSizes.size())) return 1;
  return l.BlankSizes[blank] > 0 ? l.BlankSizes[blank] : 1;
}

double KKDifficulty::RadiusOf(const KKLadder::Level& l, double sizeFactor) {
  return BaseScale(l) * kDotRadius * sizeFactor;
}

double KKDifficulty::BlankRadiusMax(const KKLadder::Level& l, int blank) {
  return RadiusOf(l, BlankSize(l, blank)) * (l.PulseEvery > 0 ? kPulseSwell : 1);
}

double KKDifficulty::LargestQueuedRadius(const KKLadder::Level& l) {
  double largest = 0;
  for (int side = 0; side < 4; ++side)
    for (int dot = 0; dot < l.QueueCount(side); ++dot)
      largest = std::max(largest, RadiusOf(l, QueuedSize(l, side, dot)));
  return largest > 0 ? largest : RadiusOf(l, 1);
}

double KKDifficulty::LargestRingRadius(const KKLadder::Level& l) {
  double largest = LargestQueuedRadius(l);
  for (int i = 0; i < int(l.BlankAngles.size()); ++i) largest = std::max(largest, BlankRadiusMax(l, i));
  return largest;
}

}  // namespace QV::Policy
