#pragma once
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/rules/level_table.h"

namespace QV::Policy {

// The level table of the PP mechanic: dots are landed on the sticks of a ring. A size of 1 is a scale of 0.08.
struct PPLadder : LevelTable<PPLadder> {
  struct Level : LevelRow {
    int Dots = 0, Sticks = 0;
    float Speed = 0;  // degrees per second
    bool NormalDirection = true;
    int DiviThru = 0;  // empty places added to the even spacing
    float Radius = 2;
    bool MixedSizes = false;
    std::vector<float> Sizes;  // factors in shot order; empty: all 1
    std::string_view Layout;
    std::vector<float> StickAngles;  // degrees; empty: evenly spaced
    float Precision = 0.65f;         // width of a stick and of its landing window
    std::vector<float> StickPrecision;
    std::vector<float> BlockAngles, BlockSizes;
    std::string_view BlockFormat;

    template <class Spec, class Row, class Column>
    static void Columns(Spec& s, Row& l, Column&& column) {
      LevelRow::Columns(s, l, column);
      column("dots", s.dots, l.Dots);
      column("sticks", s.sticks, l.Sticks);
      column("speed", s.speed, l.Speed);
      column("divi", s.divi, l.DiviThru);
      column("ring", s.ring, l.Radius);
      column("mixed", s.mixed, l.MixedSizes);
      column("sizes", s.sizes, l.Sizes);
      column("layout", s.layout, l.Layout);
      column("angles", s.angles, l.StickAngles);
      column("prec", s.prec, l.Precision);
      column("precs", s.precs, l.StickPrecision);
      column("blocks", s.blocks, l.BlockAngles);
      column("blockSizes", s.blockSizes, l.BlockSizes);
      column("blockFormat", s.blockFormat, l.BlockFormat);
    }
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

  static std::span<const Spec> ByHandRows();
  static std::span<const Spec> DesignedRows();
  static Level Row(const Spec& spec);
  static std::string MechanicsOf(const Level& level);
};

}  // namespace QV::Policy
