#pragma once
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/rules/level_table.h"
#include "game/rules/volley_queues.h"

namespace QV::Policy {

// The level table of the EK mechanic: dots are shot from queues into turning elliptic orbits about the board's origin.
// Angles in degrees counter-clockwise from the right; a size of 1 is a scale of 0.1.
struct EKLadder : LevelTable<EKLadder> {
  struct Orbit {
    float Radius = 0;                       // half the long axis
    float Flat = 0;                         // the short axis over the long one; outside of (0, 1) a circle
    float Tilt = 0;                         // of the long axis, before anything has turned
    float Spin = 0;                         // of its dots, as a factor of the board's turning; 0 is 1
    std::vector<float> Blanks, BlankSizes;  // ring dots and their size factors; a missing one means 1
  };
  struct Feed {
    float Angle = 0;  // its front dot waits in this direction and flies straight in
    float Lay = 0;    // the queue runs on at Angle + Lay
    int Count = 0;
    float Size = 0;     // factor of its dots; 0 is 1
    std::string Slots;  // "o" a dot, anything else an empty slot
  };

  struct Level : LevelRow {
    std::string_view Board;
    std::vector<Orbit> Orbits;
    std::vector<Feed> Feeds;
    float Speed = 0;  // of the board, degrees per second
    bool Clockwise = false;
    float Precess = 0;    // degrees that every long axis turns for each degree of the board
    bool Choose = false;  // a tap fires only the queue that is touched
    std::string_view Pattern;

    int CountOf(int feed) const;
    double FlatOf(int orbit) const;
    double SpinOf(int orbit) const;
    int Dots() const { return Volleys().Dots(); }
    VolleyQueues Volleys() const;

    template <class Spec, class Row, class Column>
    static void Columns(Spec& s, Row& l, Column&& column) {
      LevelRow::Columns(s, l, column);
      column("board", s.board, l.Board);
      column("speed", s.speed, l.Speed);
      column("cw", s.cw, l.Clockwise);
      column("precess", s.precess, l.Precess);
      column("choose", s.choose, l.Choose);
      column("pattern", s.pattern, l.Pattern);
    }
  };

  static Orbit O(float radius, float flat = 0, float tilt = 0, float spin = 0, std::vector<float> blanks = {},
                 std::vector<float> blankSizes = {});
  static Feed Q(float angle, int count, float lay = 0, float size = 0, std::string_view slots = {});

  // What a row of the table names; everything else stays as written here.
  struct Spec {
    int n = 0;
    std::string_view arch{}, board{};
    struct Orbit {
      float radius = 0, flat = 0, tilt = 0, spin = 0;
    };
    Orbit orbits[4] = {};
    std::initializer_list<float> blanks[4] = {}, blankSizes[4] = {};  // of each orbit
    struct Feed {
      float angle = 0;
      int count = 0;
      float lay = 0, size = 0;
      std::string_view slots{};
    };
    Feed feeds[4] = {};
    float speed = 0;
    bool cw = false;
    float precess = 0;
    bool choose = false;
    float vary = 0, every = 0;
    bool surge = false;
    float alter = 0, stop = 0;
    int clock = 0;
    float size = 1, pulse = 0;
    std::string_view card{}, teaches{}, pattern{};
  };

  static std::span<const Spec> ByHandRows();
  static std::span<const Spec> DesignedRows();
  static Level Row(const Spec& spec);
  static std::string Tags(const Level& level);
};

}  // namespace QV::Policy
