#pragma once
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/mechanics/ww/rules/ww_ladder.h"
#include "game/rules/level_table.h"

namespace QV::Policy {

// The level table of the YV mechanic: lanes of dots creep into turning rings, faster while the player holds.
struct YVLadder : LevelTable<YVLadder> {
  struct Lane {
    int Ring = 0, Side = 0;
    int Lay = -1;  // where the lane comes from before its last bend; -1: straight on
    int Count = 0;
    float Size = 0;     // factor of its dots; 0 is 1
    std::string Slots;  // "o" a dot, anything else an empty slot
    float Pace = 0;     // factor of what its group creeps; 0 is 1
  };

  struct Level : LevelRow {
    std::string_view Board;
    std::vector<WWLadder::Ring> Rings;
    std::vector<Lane> Lanes;
    bool Choose = false;       // only the lanes of the ring that is touched heed the hold
    bool Brake = false;        // holding slows the dots
    bool Heavy = false;        // they gather and lose speed more slowly
    float Rise = 0, Fall = 0;  // seconds; 0 is 0.8 and 1
    float Min = 0, Max = 0;    // creep speeds, units per second; 0 is 0.3 and 3.6
    float Spacing = 0;         // of a lane's slots
    std::string_view Pattern;

    int RingCount() const { return int(Rings.size()); }
    int LaneCount() const { return int(Lanes.size()); }
    int CountOf(int lane) const;
    double PaceOf(int lane) const;
    int SlotOf(int lane, int dot) const;
    WWLadder::Level Ww() const;  // the same board with queues in place of lanes

    template <class Spec, class Row, class Column>
    static void Columns(Spec& s, Row& l, Column&& column) {
      LevelRow::Columns(s, l, column);
      column("board", s.board, l.Board);
      column("choose", s.choose, l.Choose);
      column("brake", s.brake, l.Brake);
      column("heavy", s.heavy, l.Heavy);
      column("min", s.min, l.Min);
      column("rise", s.rise, l.Rise);
      column("fall", s.fall, l.Fall);
      column("pattern", s.pattern, l.Pattern);
    }
  };

  static Lane Q(int ring, int side, int count, int lay = -1, float size = 0, std::string_view slots = {},
                float pace = 0);

  // What a row of the table names; everything else stays as written here.
  struct Spec {
    int n = 0;
    std::string_view arch{}, board{};
    WWLadder::Spec::Ring rings[4] = {};
    std::initializer_list<float> blanks[4] = {}, blankSizes[4] = {};  // of each ring
    struct Lane {
      int ring = 0, side = 0, count = 0, lay = -1;
      float size = 0;
      std::string_view slots{};
      float pace = 0;
    };
    Lane lanes[8] = {};
    bool choose = false, brake = false, heavy = false;
    float min = 0, rise = 0, fall = 0;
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
