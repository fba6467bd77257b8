#pragma once
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/mechanics/ww/rules/ww_ladder.h"
#include "game/rules/level_table.h"

namespace QV::Policy {

// The level table of the rotor maze, and what its levels are built of. A maze is a stack of chambers, joined by short
// corridors; in each turn one or two rotors, and the player's way leads past them from stop to stop. World units, x
// from the middle, y up from the bottom; angles in degrees counter-clockwise from the right, speeds in degrees per
// second.
struct ZELadder : LevelTable<ZELadder> {
  struct Room {
    float X0 = 0, Y0 = 0, X1 = 0, Y1 = 0;
  };
  struct Stop {
    float X = 0, Y = 0;
    float Ride = 0;        // speed of the rail that starts here; 0: a plain dash
    bool Through = false;  // passed without a halt
  };
  struct Rotor {
    float X = 0, Y = 0, Radius = 0, Speed = 0;
    bool Clockwise = false;
    std::vector<float> Spokes;    // at the start
    float Run = 0, Pause = 0;     // seconds of turning and of standing still; no run: it never halts
    bool Swing = false;           // and turns back after every second halt
    float Surge = 0, SurgeP = 0;  // its speed swells by that share, once in so many seconds
  };
  struct Chamber {  // y from its own floor
    float HalfWidth = 2.1f, Height = 0;
    std::vector<Rotor> Rotors;
    std::vector<Stop> Path;
    float EntryX = 0, ExitX = 0;
    std::string Kind;
  };

  struct Level : LevelRow {
    std::vector<Room> Rooms;
    std::vector<Stop> Stops;
    std::vector<Rotor> Rotors;
    std::vector<std::string> Kinds;

    int RingCount() const { return static_cast<int>(Rotors.size()); }
    int Last() const { return static_cast<int>(Stops.size()) - 1; }
    int Moves() const;  // taps from the start to the end
    int MovesFrom(int stop) const;
    WWLadder::Level Ww() const;  // its rotors as rings
  };

  // --- chambers. The way enters on `side`, -1 left or 1 right; `ride` is a rail's speed; `r` how far the spokes reach.
  using Spokes = std::vector<float>;
  static Chamber One(int side, float speed, bool cw, bool mid, Spokes spokes);
  static Chamber OneR(float r, int side, float speed, bool cw, bool mid, Spokes spokes);  // mid: a halt beside the hub
  static Chamber Rail(int from, float ride, float speed, bool cw, Spokes spokes);
  static Chamber RailR(float r, int from, float ride, float speed, bool cw, Spokes spokes);
  static Chamber Over(float r, int from, float speed, bool cw, Spokes spokes);
  static Chamber Weave(float r, int side, float speed, bool cw, Spokes spokes);
  static Chamber Snake(float r, int side, float ride, float speed, bool cw, Spokes spokes);
  // The lower rotor is A.
  static Chamber Two(int from, float speedA, bool cwA, Spokes a, float speedB, bool cwB, Spokes b);
  static Chamber TwoR(float r, int from, float speedA, bool cwA, Spokes a, float speedB, bool cwB, Spokes b);
  static Chamber Slalom(float r, int side, float speedA, bool cwA, Spokes a, float speedB, bool cwB, Spokes b);
  static Chamber Gauntlet(float r, int side, float ride, float speedA, bool cwA, Spokes a, float speedB, bool cwB,
                          Spokes b);
  static Chamber Twin(float r, int side, float ride, float speedA, bool cwA, Spokes a, float speedB, bool cwB,
                      Spokes b);

  // --- the same chamber with rotors that keep another time
  static Chamber Halting(Chamber c, float run, float pause);
  static Chamber Swinging(Chamber c, float run, float pause);
  static Chamber Stepped(Chamber c, float run, float pause);  // only every second rotor swings
  static Chamber Surging(Chamber c, float amount, float period);

  struct Spec {
    int n = 0;
    std::string_view arch;
    std::vector<Chamber> chambers;  // bottom first
    std::string_view card = {}, teaches = {};
  };
  static Level Build(int n, std::string_view arch, std::span<const Chamber> chambers, std::string_view card = {},
                     std::string_view teaches = {});

  static std::span<const Spec> ByHandRows();
  static std::span<const Spec> DesignedRows();
  static Level Row(const Spec& s) { return Build(s.n, s.arch, s.chambers, s.card, s.teaches); }
};

}  // namespace QV::Policy
