#pragma once
#include <algorithm>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace QV::Policy {

// What the rows of every mechanic's own table may say. A table that has no column for a field leaves it as it is here.
struct LevelRow {
  int Number = 1;
  std::string_view Archetype;
  float SpeedVary = 0, SpeedEvery = 0;
  bool Surge = false;  // the first speed change is a faster one
  float AlterEvery = 0, StopEvery = 0;
  int TimeLimit = 0;
  float ShotTime = 0.1f;
  float ShotTimeAlt = 0;  // above 0: flight time of every second volley
  bool TapReverses = false;
  float TapSlowRatio = 0;
  float Size = 1;  // of every dot
  float PulseEvery = 0;
  std::string_view Card;
  bool CardIsMilestone = false;  // it leaves by itself and greets a level once
  std::string_view Teaches;
  std::string Mechanics;  // tags of what the level uses

  // Calls column(name, value, field) for each column that a row as written has.
  template <class Spec, class Row, class Column>
  static void Columns(Spec& s, Row& l, Column&& column) {
    column("n", s.n, l.Number);
    column("arch", s.arch, l.Archetype);
    column("vary", s.vary, l.SpeedVary);
    column("every", s.every, l.SpeedEvery);
    column("surge", s.surge, l.Surge);
    column("alter", s.alter, l.AlterEvery);
    column("stop", s.stop, l.StopEvery);
    column("clock", s.clock, l.TimeLimit);
    if constexpr (requires { s.shot; }) column("shot", s.shot, l.ShotTime);
    if constexpr (requires { s.shotAlt; }) column("shotAlt", s.shotAlt, l.ShotTimeAlt);
    if constexpr (requires { s.dirTap; }) column("dirTap", s.dirTap, l.TapReverses);
    if constexpr (requires { s.slowTap; }) column("slowTap", s.slowTap, l.TapSlowRatio);
    column("size", s.size, l.Size);
    if constexpr (requires { s.pulse; }) column("pulse", s.pulse, l.PulseEvery);
    column("card", s.card, l.Card);
    column("teaches", s.teaches, l.Teaches);
  }
};

// A level with all that its written row says; `Level::Columns` adds the table's own to those above.
template <class Level, class Spec>
Level LevelOf(const Spec& spec) {
  Level level;
  Level::Columns(spec, level, [](std::string_view, const auto& value, auto& field) {
    if constexpr (std::is_array_v<std::remove_reference_t<decltype(value)>>)
      std::copy(std::begin(value), std::end(value), field.begin());
    else
      field = value;
  });
  level.CardIsMilestone = !level.Card.empty() && level.Number != 1 && level.Teaches.empty();
  return level;
}

using LevelTag = std::pair<bool, std::string_view>;
std::string TagsOf(std::initializer_list<LevelTag> tags);  // those that are on, with single blanks

// A mechanic's own table. It has a Level, a Spec (a row as written), Row() to turn one into the other, and the written
// rows in two lists: ByHandRows(), which the master sequence reaches or which teach, and DesignedRows(), asleep until a
// row of jj2_ladder_rows.inc names them.
template <class Ladder>
struct LevelTable {
  static constexpr int kLevels = 300;

  static const auto& Table() {
    static const auto levels = [] {
      std::vector<typename Ladder::Level> rows;
      for (const auto& written : {Ladder::ByHandRows(), Ladder::DesignedRows()})
        for (const auto& spec : written) rows.push_back(Ladder::Row(spec));
      std::ranges::sort(rows, {}, &Ladder::Level::Number);
      return rows;
    }();
    return levels;
  }
  static auto For(int level) {
    return OnTrial() ? *OnTrial() : Table()[std::clamp(level, 1, static_cast<int>(Table().size())) - 1];
  }
  // While values are tried out: played in place of every level of the table.
  static auto& OnTrial() {
    static std::optional<typename Ladder::Level> level;
    return level;
  }
  static bool ByHand(int level) {
    return std::ranges::any_of(Ladder::ByHandRows(), [&](const auto& spec) { return spec.n == level; });
  }
};

}  // namespace QV::Policy
