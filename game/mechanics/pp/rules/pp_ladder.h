#pragma once
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace QV::Policy {

// The level table of the PP mechanic: dots are landed on the sticks of a ring.
struct PPLadder {
  struct Level {
    int Number = 1;
    std::string_view Archetype;
    int Dots = 0, Sticks = 0;
    float Speed = 0;  // degrees per second
    bool NormalDirection = true;
    float SpeedVary = 0, SpeedEvery = 0;
    bool Surge = false;  // the first speed change is a faster one
    float AlterEvery = 0;
    int DiviThru = 0;  // empty places added to the even spacing
    float StopEvery = 0;
    int TimeLimit = 0;
    float ShotTime = 0.1f;
    bool TapReverses = false;
    float TapSlowRatio = 0;
    float Radius = 2;
    bool MixedSizes = false;
    std::vector<float> Sizes;  // factors in shot order; empty: all 1
    std::string_view Card;
    bool CardIsMilestone = false;
    std::string_view Teaches;
    std::string Mechanics;  // tags of what the level uses
    std::string_view Layout;
    std::vector<float> StickAngles;  // degrees; empty: evenly spaced
    float Precision = 0.65f;         // width of a stick and of its landing window
    std::vector<float> StickPrecision;
    float Size = 1;  // of every dot; 1 is a scale of 0.08
    std::vector<float> BlockAngles, BlockSizes;
    std::string_view BlockFormat;
  };

  // What a row of the table names; everything else stays as written here.
  struct Spec {
    int n = 0;
    std::string_view arch{};
    int dots = 0, sticks = 0;
    float speed = 0;
    bool cw = false;
    float vary = 0, every = 0;
    bool surge = false;
    float alter = 0;
    int divi = 0;
    float stop = 0;
    int clock = 0;
    float shot = 0.1f;
    bool dirTap = false;
    float slowTap = 0, ring = 2;
    bool mixed = false;
    std::initializer_list<float> sizes{};
    std::string_view card{}, teaches{}, layout{};
    std::initializer_list<float> angles{};
    float prec = 0.65f;
    std::initializer_list<float> precs{};
    float size = 1;
    std::initializer_list<float> blocks{}, blockSizes{};
    std::string_view blockFormat{};
  };

  static constexpr int kLevels = 300;

  static Level For(int level);
  static const std::vector<Level>& Table();
  // The rows made by hand: those that the master sequence reaches, and the ones that teach.
  static bool ByHand(int level);
  static Level R(const Spec& spec);
  static std::string MechanicsOf(const Level& level);
};

}  // namespace QV::Policy
