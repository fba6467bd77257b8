#pragma once
#include <array>
#include <span>
#include <vector>

namespace QV::Policy {

// The dance of the dots after a pass: they burst out, spin faster and sort themselves evenly round the ring.
// Angles in radians, times in seconds, spin speeds in degrees a second, zoom as a factor of the camera's size.
struct PassChoreography {
  static constexpr std::array<int, 4> DrawnStyles{1, 2, 3, 4};  // 0 is the plain pass

  struct Shape {
    int Style = 0;
    int Energy = 0;  // 0, 1 or 2
    float SpinSign = 1;
    int ResolveOrder = 0;  // see CascadeIndexFor
    float ChaosSpinMin = 0, ChaosSpinMax = 0;
    bool ChaosCoherent = false;  // every dot's chaos turns with SpinSign
    float BurstMin = 1, BurstMax = 1;
    int BurstRuleKind = 1;                                        // 0 drawn in the range, 1 always the most, 2 by rank
    float BurstShare = 0, StaggerShare = 0.1f, SortShare = 0.5f;  // of the hold
    float SpinOpen = 60, SpinClimax = 150;
    float ZoomPoint = 1.15f;
    bool Punch = false;
    float Overshoot = 0;
    float PulseScale = 1.15f;  // of a dot that locks into its place
    float ClimaxWeight = 0.35f;
  };

  struct Chaos {  // one entry for each dot
    std::vector<float> SpinDegPerSecond, Burst;
  };

  struct Passed {
    int Level = 0, FailCount = 0;
    bool ClearedWall = false, Replay = false, PlusMode = false;
  };

  // Once for each pass.
  static float HoldBaseFor(int level);
  static float HoldBonusFor(const Passed& passed);
  static int EnergyFor(const Passed& passed);
  static int StyleFor(int energy, int seed, int last_style);  // never last_style again
  static Shape ShapeFor(int style, int energy, int seed);
  static Chaos ChaosFor(int count, int seed, const Shape& shape, std::span<const int> ranks);
  static std::vector<int> RanksFor(std::span<const float> angles);
  static std::vector<float> TargetsFor(std::span<const float> angles);
  static int CascadeIndexFor(int rank, int count, int order);
  static float StaggerFor(int cascade_index, int count, float stagger_max);
  static float BurstSecondsFor(float hold_seconds, const Shape& shape);
  static float StaggerMaxFor(float hold_seconds, const Shape& shape);
  static float SortSecondsFor(float hold_seconds, const Shape& shape);
  static float ClimaxSecondsFor(float hold_seconds, const Shape& shape);

  // Every frame.
  static float ProgressFor(float t, float burst_seconds, float stagger, float sort_seconds);  // not clamped
  static float SortEase(float progress, float overshoot);
  static float AngleAt(float start, float target, float progress, float spin, float overshoot);
  static float ChaosOffset(float chaos_spin_deg_per_second, float t, float ease);
  static float RadialMultiplier(float burst, float ease);
  static float RadiusAt(float own, float mean, float ease);
  static float SpinSpeedAt(float t, float climax_seconds, const Shape& shape);
  static float ZoomAt(float t, float climax_seconds, const Shape& shape);
  static float ZoomAt(float t, float climax_seconds, float zoom_point);
  static float AngleFrom(float dx, float dy);   // asleep
  static float RadiusFrom(float dx, float dy);  // asleep
  static float Wrap(float a);                   // into (-pi, pi]
};

}  // namespace QV::Policy
