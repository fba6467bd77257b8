#pragma once
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace QV::Policy {

// The level table of the WW mechanic, and the record of one level on a board of turning rings, which orbits, lanes and
// maze are played on too. Positions in board units from the board's origin, angles in degrees counter-clockwise from
// the right. Sides and directions: 0 bottom, 1 left, 2 top, 3 right.
struct WWLadder {
  struct Ring {
    float X = 0, Y = 0, Radius = 0;
    float Speed = 0;  // degrees per second
    bool Clockwise = false;
    std::vector<float> Blanks, BlankSizes;  // ring dots and their size factors; a missing one means 1
  };

  // A queue that feeds one ring. Its head waits outside the ring on that side, where its dots enter too.
  struct Feed {
    int Ring = 0, Side = 0;
    int Lay = -1;  // where the queue runs from its head; -1: straight out
    int Count = 0;
    float Size = 0;     // factor of its dots; 0 means 1
    std::string Slots;  // "o" a dot, anything else an empty slot; dots beyond it follow without gaps
  };

  struct Level {
    int Number = 1;
    std::string_view Archetype, Board;
    std::vector<Ring> Rings;
    std::vector<Feed> Feeds;
    bool Choose = false;  // a tap fires only the ring that is touched
    float SpeedVary = 0, SpeedEvery = 0;
    bool Surge = false;  // the first speed change is a faster one
    float AlterEvery = 0;
    float StopEvery = 0;
    int TimeLimit = 0;
    float ShotTime = 0;
    float ShotTimeAlt = 0;  // above 0: flight time of every second volley
    bool TapReverses = false;
    float TapSlowRatio = 0;
    float Size = 1;  // of every dot; 1 is a scale of 0.1
    float PulseEvery = 0;
    std::string_view Card;
    bool CardIsMilestone = false;
    std::string_view Teaches;
    std::string Mechanics;  // tags of what the level uses
    std::string_view Pattern;

    int RingCount() const { return int(Rings.size()); }
    int FeedCount() const { return int(Feeds.size()); }
    int CountOf(int feed) const;
    int SlotOf(int feed, int dot) const;
    bool Gapped() const;  // does a queue have empty slots before its last dot?
    int Dots() const;
    int DotsFor(int ring) const;
  };

  static Ring C(float x, float y, float radius, float speed, bool cw = false, std::vector<float> blanks = {},
                std::vector<float> blankSizes = {});
  static Feed Q(int ring, int side, int count, int lay = -1, float size = 0, std::string_view slots = {});

  // What a row of the table names; everything else stays as written here.
  struct RingSpec {
    float x = 0, y = 0, radius = 0, speed = 0;
    bool cw = false;
    std::initializer_list<float> blanks{}, blankSizes{};
    operator Ring() const { return C(x, y, radius, speed, cw, blanks, blankSizes); }
  };
  struct FeedSpec {
    int ring = 0, side = 0, count = 0, lay = -1;
    float size = 0;
    std::string_view slots{};
    operator Feed() const { return Q(ring, side, count, lay, size, slots); }
  };
  struct Spec {
    int n = 0;
    std::string_view arch{}, board{};
    std::initializer_list<RingSpec> rings{};
    std::initializer_list<FeedSpec> feeds{};
    bool choose = false;
    float vary = 0, every = 0;
    bool surge = false;
    float alter = 0, stop = 0;
    int clock = 0;
    float shot = 0.1f, shotAlt = 0;
    bool dirTap = false;
    float slowTap = 0, size = 1, pulse = 0;
    std::string_view card{}, teaches{}, pattern{};
  };

  static constexpr int kLevels = 300;

  static Level For(int level);
  static const std::vector<Level>& Table();
  // The rows made by hand: those that the master sequence reaches, and the ones that teach.
  static bool ByHand(int level);
  static Level Row(const Spec& spec);
  static void Complete(Level& level);  // sets what follows from the rest: milestone, pattern, tags
  static std::string Tags(const Level& level);
};

}  // namespace QV::Policy
