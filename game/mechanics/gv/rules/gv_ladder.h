#pragma once
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/rules/level_table.h"

namespace QV::Policy {

// The level table of the GV mechanic, the snake: a train of beads rides a closed loop, and shooters around and inside
// it fire one dot each. Lengths are board units about the centre disc, angles degrees counter-clockwise.
struct GVLadder : LevelTable<GVLadder> {
  struct Shooter {
    float At = 0;    // its foot on the loop, as a share of the length; below 0 it stands at (X, Y)
    float Out = 0;   // its distance from the foot; negative: inside the loop
    float Tilt = 0;  // of its lane, away from the loop's normal
    float X = 0, Y = 0;
    float Speed = 0;  // of its shot, as a factor; 0 is 1
  };

  // A superellipse, a curve through `Points` or a band around the line `Spine`: the last one given counts.
  struct Path {
    float Width = 0, Height = 0, Square = 0;  // Square 0 is 2, an ellipse
    int Lobes = 0;
    float Wobble = 0, Phase = 0;
    float Tilt = 0;
    std::vector<float> Points, Spine;  // x, y, x, y …
    float Half = 0;                    // width of the band
  };

  struct Level {
    int Number = 1;
    Path Loop;
    std::string Beads;  // 'o' a bead, anything else an empty slot
    float Pitch = 0;    // from slot to slot; 0: as close as is safe
    float Start = 0;    // of slot 0, as a share of the loop
    float Speed = 0;    // units a second; positive runs counter-clockwise
    float SpeedVary = 0, SpeedEvery = 0;
    bool Surge = false;  // the changed periods are the faster ones
    float ReverseEvery = 0, StopEvery = 0;
    float ShotSpeed = 0;  // 0 is 12
    float Size = 0;       // of every dot; 0 is 1
    int TimeLimit = 0;
    std::vector<Shooter> Shooters;
    std::string_view Card;
    bool CardIsMilestone = false;
    std::string Note;  // what the level is, in a line

    int Dots() const { return static_cast<int>(Shooters.size()); }
  };

  // --- the rows as they are written
  struct Foot {
    float at = 0, out = 0, tilt = 0;
  };
  struct Place {
    float x = 0, y = 0, speed = 0;
  };
  struct Outline {
    std::initializer_list<float> points{}, spine{};
    float half = 0;
    float width = 0, height = 0, square = 0;
    int lobes = 0;
    float wobble = 0, phase = 0;
  };
  struct Spec {
    int n = 0;
    std::string_view shape{}, uses{}, teaches{};  // words of its note: the loop's form, the features, the new one
    std::string_view card{};                      // that teaches
    Outline loop{};
    bool mirrored = false, upturned = false;  // the loop, left to right and upside down
    float tilt = 0;
    std::string_view beads{};
    float pitch = 0, start = 0, speed = 0, vary = 0, every = 0;
    bool surge = false;
    float reverse = 0, stop = 0, size = 0;
    std::initializer_list<Place> shooters{};
    std::initializer_list<Foot> feet{};
    std::string_view note{};  // of the first rows
  };

  static std::span<const Spec> ByHandRows();
  static std::span<const Spec> DesignedRows();
  static Level Row(const Spec& spec);
  static Shooter S(float at, float out_by, float tilt);
  static Shooter Placed(float x, float y, float speed);
};

}  // namespace QV::Policy
