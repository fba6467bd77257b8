#pragma once
#include <optional>
#include <span>
#include <string_view>
#include <vector>

namespace QV::Policy {

// The values a classic level is built from and played with. The other mechanics write them too.
struct ClassicLevel {
#define FIELD(type, name, start, reset) type name = start;
#include "game/rules/classic_fields.inc"
#undef FIELD
  std::vector<float> dot_size_array{1};        // size factors from the queue's head
  std::vector<float> dot_position_array{360};  // angles of the blanks

  // Of a queue of mixed sizes, from 0, the smallest, to 1: well mixed, and the same in every attempt.
  static float MixedSize(int shot);
  static float AlternationSeconds(float given);  // between two changes of direction

  void Reset();  // before each preparation: the modifiers off, the rest as the last level left it
  float BlankDegrees(int i, float places) const;  // where it sits on the ring: as given, else in its place of so many
  static float EvenDegrees(int i, float places);  // the first a little above the right-hand point
};

// What a row or a remote entry writes; a field without a value is left as it is.
struct ClassicPatch {
#define FIELD(type, name, start, reset) std::optional<type> name{};
#include "game/rules/classic_fields.inc"
#undef FIELD
  std::optional<std::vector<float>> dot_size_array{};
  std::optional<std::vector<float>> dot_position_array{};

  bool fresh_out_arrays = false;  // loads the out mode's own six sizes and positions

  void ApplyTo(ClassicLevel& level) const;
};

struct LevelCard {
  std::string_view text{};
  float remove_after = 0;  // seconds; 0: stays until replaced
  bool once_per_level = false;
};

// Some levels go on changing while they are played.
struct ClassicAct {
  int level = 0, left = 0;  // it begins when so many dots are left
  ClassicPatch patch{};
  LevelCard card{};
};

struct ClassicTable {
  static constexpr int kLevels = 1452;

  // Null for a level that the table does not have: nothing is written then.
  static const ClassicPatch* RowOf(int level);
  // The rows made by hand: those that the master sequence reaches, and the ones that teach. The others are asleep until
  // a row of jj2_ladder_rows.inc names them.
  static const ClassicPatch* ByHand(int level);
  static inline std::optional<ClassicPatch> on_trial{};  // while values are tried out: played in place of every row
  static const LevelCard* CardOf(int level);             // null: the row posts no card
  static std::span<const ClassicAct> ActsOf(int level);  // the first one first
};

}  // namespace QV::Policy
