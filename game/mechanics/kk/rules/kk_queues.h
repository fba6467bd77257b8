#pragma once
#include <array>
#include <span>
#include <string_view>
#include <vector>

#include "game/mechanics/kk/rules/kk_ladder.h"

namespace QV::Policy {

// The sides of a ring board and where their dots wait and land. 0 bottom, 1 left, 2 top, 3 right.
struct KKQueues {
  static constexpr std::array<std::string_view, 4> names = {"bottom", "left", "top", "right"};

  static double EntryDegrees(int side);  // where a dot of that side meets the ring
  static int DirX(int side);
  static int DirY(int side);
  static constexpr float kSlotPitch = 0.45f;
  static float Offset(float gap, int slot, float pitch = kSlotPitch);  // from the ring's circle
  static float GapFor(const KKLadder::Level& level);
  static float PitchFor(const KKLadder::Level& level);  // wider where large dots would touch in their queue

  // The side that a touch means: the screen is cut in four by the lines from the hub to its corners.
  static int Area(double x, double y, double hubX, double hubY, double width, double height);
  // That side when it has a dot, else -1.
  static int Pick(int area, std::span<const bool> nonEmpty);

  // Half the height a camera must show; sides, top and bottom tell where dots wait.
  struct Room {
    float HubX = 0, HubY = 0;  // from the middle of the picture
    float Radius = 0, Gap = 0, DotRadius = 0;
    bool Sides = false, Top = false, Bottom = false;  // where queues wait
  };
  static float FitSize(float baseSize, float aspect, const Room& room);
  static double Wrap(double degrees);  // to [-180, 180)
};

struct KKDifficulty {
  static double BaseScale(const KKLadder::Level& level);
  static double QueuedSize(const KKLadder::Level& level, int side, int dot);
  static double BlankSize(const KKLadder::Level& level, int blank);
  static double RadiusOf(const KKLadder::Level& level, double sizeFactor);
  static double BlankRadiusMax(const KKLadder::Level& level, int blank);  // swollen, when the blanks pulse
  static double LargestQueuedRadius(const KKLadder::Level& level);
  static double LargestRingRadius(const KKLadder::Level& level);
};

}  // namespace QV::Policy
