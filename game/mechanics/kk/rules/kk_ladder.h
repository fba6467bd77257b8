#pragma once
#include <array>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/rules/level_table.h"
#include "game/rules/volley_queues.h"

namespace QV::Policy {

// The level table of the KK mechanic: queues on the four sides of one ring, in the order bottom, left, top, right. A
// size of 1 is a scale of 0.1.
struct KKLadder : LevelTable<KKLadder> {
  struct Level : LevelRow {
    std::array<int, 4> Queues{};
    bool Choose = false;  // a tap fires only the side that is touched
    float Speed = 0;      // degrees per second
    bool NormalDirection = true;
    float Radius = 1.8f;
    std::array<std::vector<float>, 4> QueueSizes;  // factors; a missing one means 1
    std::vector<float> BlankAngles, BlankSizes;
    std::string_view Pattern, Layout;
    std::array<std::string, 4> Slots;  // "o" a dot, "." an empty slot; all empty: none

    int QueueCount(int side) const;
    int Dots() const { return Volleys().Dots(); }
    VolleyQueues Volleys() const;

    template <class Spec, class Row, class Column>
    static void Columns(Spec& s, Row& l, Column&& column) {
      LevelRow::Columns(s, l, column);
      column("bottom", s.bottom, l.Queues[0]);
      column("left", s.left, l.Queues[1]);
      column("top", s.top, l.Queues[2]);
      column("right", s.right, l.Queues[3]);
      column("speed", s.speed, l.Speed);
      column("choose", s.choose, l.Choose);
      column("ring", s.ring, l.Radius);
      column("sizes", s.sizes, l.QueueSizes);
      column("blanks", s.blanks, l.BlankAngles);
      column("blankSizes", s.blankSizes, l.BlankSizes);
      column("pattern", s.pattern, l.Pattern);
      column("layout", s.layout, l.Layout);
      column("slots", s.slots, l.Slots);
    }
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

  static std::span<const Spec> ByHandRows();
  static std::span<const Spec> DesignedRows();
  static Level Row(const Spec& spec);
  static std::string MechanicsOf(const Level& level);
};

}  // namespace QV::Policy
