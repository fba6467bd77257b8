#pragma once
#include <array>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace QV::Policy {

// The level table of the KK mechanic: queues on the four sides of one ring, in the order bottom, left, top, right.
struct KKLadder {
  struct Level {
    int Number = 1;
    std::string_view Archetype;
    std::array<int, 4> Queues{};
    bool Choose = false;  // a tap fires only the side that is touched
    float Speed = 0;      // degrees per second
    bool NormalDirection = true;
    float SpeedVary = 0, SpeedEvery = 0;
    bool Surge = false;  // the first speed change is a faster one
    float AlterEvery = 0;
    float StopEvery = 0;
    int TimeLimit = 0;
    float ShotTime = 0.1f;
    float ShotTimeAlt = 0;  // above 0: flight time of every second volley
    bool TapReverses = false;
    float TapSlowRatio = 0;
    float Radius = 1.8f;
    float Size = 1;                                // of every dot; 1 is a scale of 0.1
    std::array<std::vector<float>, 4> QueueSizes;  // factors; a missing one means 1
    std::vector<float> BlankAngles, BlankSizes;
    float PulseEvery = 0;
    std::string_view Card;
    bool CardIsMilestone = false;
    std::string_view Teaches;
    std::string Mechanics;  // tags of what the level uses
    std::string_view Pattern, Layout;
    std::array<std::string, 4> Slots;  // "o" a dot, "." an empty slot; all empty: none

    int QueueCount(int side) const;
    int SlotOf(int side, int dot) const;
    int Dots() const;
  };

  // What a row of the table names; everything else stays as written here.
  struct Spec {
    int n = 0;
    std::string_view arch{};
    int bottom = 0, left = 0, top = 0, right = 0;
    float speed = 0;
    bool cw = false, choose = false;
    float vary = 0, every = 0;
    bool surge = false;
    float alter = 0, stop = 0;
    int clock = 0;
    float shot = 0.1f, shotAlt = 0;
    bool dirTap = false;
    float slowTap = 0, ring = 1.8f, size = 1;
    std::initializer_list<float> sizes[4] = {};
    std::initializer_list<float> blanks{}, blankSizes{};
    float pulse = 0;
    std::string_view card{}, teaches{}, pattern{}, layout{};
    std::string_view slots[4] = {};
  };

  static constexpr int kLevels = 300;

  static Level For(int level);
  static const std::vector<Level>& Table();
  // The rows made by hand: those that the master sequence reaches, and the ones that teach.
  static bool ByHand(int level);
  static Level Row(const Spec& spec);
  static std::string MechanicsOf(const Level& level);
  // The slot of the d-th dot of a slot string; dots beyond the string follow it without gaps.
  static int SlotIn(std::string_view slots, int dot);
};

}  // namespace QV::Policy
