#pragma once
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/rules/level_table.h"
#include "game/rules/volley_queues.h"

namespace QV::Policy {

// The level table of the WW mechanic, and the record of one level on a board of turning rings, which orbits, lanes and
// maze are played on too. Positions in board units from the board's origin, angles in degrees counter-clockwise from
// the right. Sides and directions: 0 bottom, 1 left, 2 top, 3 right. A size of 1 is a scale of 0.1.
struct WWLadder : LevelTable<WWLadder> {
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

  struct Level : LevelRow {
    std::string_view Board;
    std::vector<Ring> Rings;
    std::vector<Feed> Feeds;
    bool Choose = false;  // a tap fires only the ring that is touched
    std::string_view Pattern;

    int RingCount() const { return int(Rings.size()); }
    int FeedCount() const { return int(Feeds.size()); }
    int CountOf(int feed) const;
    int Dots() const { return Volleys().Dots(); }
    VolleyQueues Volleys() const;

    template <class Spec, class Row, class Column>
    static void Columns(Spec& s, Row& l, Column&& column) {
      LevelRow::Columns(s, l, column);
      column("board", s.board, l.Board);
      column("choose", s.choose, l.Choose);
      column("pattern", s.pattern, l.Pattern);
    }
  };

  static Ring C(float x, float y, float radius, float speed, bool cw = false, std::vector<float> blanks = {},
                std::vector<float> blankSizes = {});
  static Feed Q(int ring, int side, int count, int lay = -1, float size = 0, std::string_view slots = {});

  // What a row of the table names; everything else stays as written here.
  struct Spec {
    int n = 0;
    std::string_view arch{}, board{};
    struct Ring {
      float x = 0, y = 0, radius = 0, speed = 0;
      bool cw = false;
    };
    Ring rings[4] = {};
    std::initializer_list<float> blanks[4] = {}, blankSizes[4] = {};  // of each ring
    struct Feed {
      int ring = 0, side = 0, count = 0, lay = -1;
      float size = 0;
      std::string_view slots{};
    };
    Feed feeds[8] = {};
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

  static std::span<const Spec> ByHandRows();
  static std::span<const Spec> DesignedRows();
  static Level Row(const Spec& spec);
  static std::string Tags(const Level& level);
};

}  // namespace QV::Policy
