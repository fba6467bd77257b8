/*
 * Puts a changed copy of a level on trial. Try picks the helper for the row's mechanic, which
 * takes the source level, lets Change apply a text such as speed0=60,count1=5 and leaves the
 * result in the ladder's trial slot. Change knows no fields itself: the helper offers it named
 * columns, and the Read overloads parse by the field's type. The slots outlive the call, and
 * several helpers fill theirs even when they return false, so the result has to be checked.
 */
#include "tests/player/trial.h"

#include <algorithm>
#include <charconv>
#include <optional>
#include <string>
#include <vector>

#include "base/numbers.h"
#include "game/mechanics/ek/rules/ek_ladder.h"
#include "game/mechanics/gear/rules/gear_ladder.h"
#include "game/mechanics/gv/rules/gv_ladder.h"
#include "game/mechanics/kk/rules/kk_ladder.h"
#include "game/mechanics/pp/rules/pp_ladder.h"
#include "game/mechanics/thread/rules/thread_ladder.h"
#include "game/mechanics/ww/rules/ww_ladder.h"
#include "game/mechanics/yv/rules/yv_board.h"
#include "game/mechanics/yv/rules/yv_ladder.h"
#include "game/mechanics/ze/rules/ze_ladder.h"
#include "game/rules/classic_level.h"

namespace player {
namespace {

using QV::Policy::Split, QV::Policy::ClassicTable, QV::Policy::JJ2Ladder;

// Takes just the two words. The comma first stores whether it is true, so any other text leaves
// false behind and is refused. As a plain function it is preferred to the template below, which
// bool would fit as well.
bool Read(std::string_view text, bool& value) { return value = text == "true", value || text == "false"; }

template <class Number>
requires std::is_arithmetic_v<Number>
bool Read(std::string_view text, Number& value) {
  const auto end = text.data() + text.size();
  // The number has to use up the text: 12x stops at the x and is refused.
  return std::from_chars(text.data(), end, value).ptr == end;
}

// Replaces the old values rather than adding to them: 0:90 gives the two numbers 0 and 90. Colons
// part them because commas already part the changes.
bool Read(std::string_view text, std::vector<float>& values) {
  values.clear();
  for (const auto& one : Split(std::string(text), ':'))
    if (!Read(one, values.emplace_back())) return false;
  return true;
}

bool Read(std::string_view text, std::string& value) { return value = text, true; }

template <class Value>
bool Read(std::string_view text, std::optional<Value>& value) {
  // The optional is filled with a default value first, so that the reading has somewhere to go.
  return Read(text, value.emplace());
}

// Catches columns of types that have no text form. They can still be offered to Change, which has
// to compile for every field, but naming one makes the change fail.
template <class Other>
bool Read(std::string_view, Other&) {
  return false;
}

// `each` calls column(name, field) for every column.
template <class Each>
bool Change(std::string_view changes, const Each& each) {
  if (changes.empty()) return true;
  for (const std::string& change : Split(std::string(changes), ',')) {
    const auto sign = change.find('=');
    if (sign == std::string::npos) return false;
    const std::string_view name(change.data(), sign), text(change.data() + sign + 1);
    // Stays false if no column bears the name, so a misspelt one is reported. Changes made before
    // it in the text are kept.
    bool read = false;
    each([&](std::string_view column, auto& field) {
      if (column == name) read = Read(text, field);
    });
    if (!read) return false;
  }
  return true;
}

// Of each circle and queue, counted from 0: speed0=60,blanks1=0:90,count0=5,pace1=0.6
template <class Level, class Column>
void Board_Columns(Level& level, const Column& column) {
  // Adds the part's number to each name, so the Blanks of the second ring become blanks1.
  const auto each = [&](auto& parts, const auto& columns) {
    for (std::size_t i = 0; i < parts.size(); ++i)
      columns(parts[i], [&](const char* name, auto& field) { column(name + std::to_string(i), field); });
  };
  // Each block is compiled only for levels that have such parts, so one function serves ladders
  // with rings, feeds or lanes.
  if constexpr (requires { level.Rings[0].BlankSizes; })
    each(level.Rings, [](auto& ring, const auto& named) {
      named("speed", ring.Speed);
      named("blanks", ring.Blanks);
      named("blankSizes", ring.BlankSizes);
    });
  if constexpr (requires { level.Feeds[0].Count; })
    each(level.Feeds, [](auto& feed, const auto& named) { named("count", feed.Count); });
  if constexpr (requires { level.Lanes[0].Pace; })
    each(level.Lanes, [](auto& lane, const auto& named) {
      named("count", lane.Count);
      named("size", lane.Size);
      named("slots", lane.Slots);
      named("pace", lane.Pace);
    });
}

template <class Ladder>
bool Try_In(int source, std::string_view changes) {
  // The slot is emptied before For is asked, so nothing of a former trial is there while the level
  // is made. The reference then lets the changes write straight into the slot.
  auto& level = Ladder::OnTrial();
  level.reset();
  level = Ladder::For(source);
  // Columns asks for a spec as well, but the callback drops that argument and passes on only the
  // name and the level's field.
  const typename Ladder::Spec spec;
  const bool read = Change(changes, [&](const auto& column) {
    Ladder::Level::Columns(spec, *level, [&](std::string_view name, const auto&, auto& field) { column(name, field); });
    Board_Columns(*level, column);
  });
  // Worked out from the level as changed, so it has to come after Change.
  if constexpr (requires { level->Lanes; }) level->Spacing = static_cast<float>(QV::Policy::YVBoard::Resolve(*level));
  return read;
}

// Without some of its parts, counted from 0 before any leaves.
template <class Part>
std::vector<Part> Without(const std::vector<Part>& parts, const std::vector<float>& which) {
  // The numbers were read as floats, so the index is compared as one; small whole numbers are
  // exact. The order of the rest is kept, and a number that no part has does nothing.
  std::vector<Part> rest;
  for (std::size_t i = 0; i < parts.size(); ++i)
    if (std::ranges::find(which, static_cast<float>(i)) == which.end()) rest.push_back(parts[i]);
  return rest;
}

// speed=3,beads=oo..o; without=2:5 leaves dots out
bool Try_Snake(int source, std::string_view changes) {
  using Ladder = QV::Policy::GVLadder;
  Ladder::OnTrial().reset();
  auto& level = Ladder::OnTrial().emplace(Ladder::For(source));
  std::vector<float> without;
  const bool read = Change(changes, [&](const auto& column) {
    column("without", without);
    column("beads", level.Beads);
    column("pitch", level.Pitch);
    column("start", level.Start);
    column("speed", level.Speed);
    column("vary", level.SpeedVary);
    column("every", level.SpeedEvery);
    column("reverse", level.ReverseEvery);
    column("stop", level.StopEvery);
    column("size", level.Size);
  });
  // Taken out only after all changes are read, so the place of without in the text makes no
  // difference.
  level.Shooters = Without(level.Shooters, without);
  return read;
}

// Of each chamber and each of its rotors and stops: speed0.1=50,spokes1.0=0:90,ride0.0=2; without=2 leaves a chamber
// out
bool Try_Maze(int source, std::string_view changes) {
  using Ladder = QV::Policy::ZELadder;
  // Changes the row's spec instead of a finished level, and Row builds the level from it at the
  // end. If both tables have the source, the designed row wins, as it is looked at last.
  std::optional<Ladder::Spec> spec;
  for (const auto& rows : {Ladder::ByHandRows(), Ladder::DesignedRows()})
    for (const auto& row : rows)
      if (row.n == source) spec.emplace(row);
  std::vector<float> without;
  const bool read = spec && Change(changes, [&](const auto& column) {
                      column("without", without);
                      for (std::size_t c = 0; c < spec->chambers.size(); ++c) {
                        // Joins chamber and index with a dot: speed0.1 is the second rotor of the
                        // first chamber.
                        const auto named = [&](const char* name, std::size_t i, auto& field) {
                          column(name + std::to_string(c) + "." + std::to_string(i), field);
                        };
                        auto& chamber = spec->chambers[c];
                        for (std::size_t i = 0; i < chamber.Rotors.size(); ++i) {
                          named("speed", i, chamber.Rotors[i].Speed);
                          named("spokes", i, chamber.Rotors[i].Spokes);
                        }
                        for (std::size_t i = 0; i < chamber.Path.size(); ++i) named("ride", i, chamber.Path[i].Ride);
                      }
                    });
  // An unknown source or a bad change ends here, before the slot is touched, so an earlier trial
  // stays in place.
  if (!read) return false;
  // Chambers leave after the changes, so the numbers in the text mean the chambers as they stood
  // at first.
  spec->chambers = Without(spec->chambers, without);
  Ladder::OnTrial() = Ladder::Row(*spec);
  return true;
}

// Of each part, as they stand: speed2=90; without=3:4 leaves parts out
bool Try_Climb(int source, std::string_view changes) {
  using Ladder = QV::Policy::GearLadder;
  Ladder::on_trial.reset();
  Ladder::Level level = Ladder::For(source);
  // Works on a copy of the parts, so what is changed here reaches the level only through SetParts.
  std::vector<Ladder::Part> parts = level.Parts();
  std::vector<float> without;
  const bool read = Change(changes, [&](const auto& column) {
    column("pace", level.Pace);
    column("spin", level.Spin);
    column("without", without);
    for (std::size_t i = 0; i < parts.size(); ++i) column("speed" + std::to_string(i), parts[i].Speed);
  });
  level.SetParts(Without(parts, without));
  Ladder::on_trial = level;
  return read;
}

// tempo=0.8: whatever moves takes a quarter longer; of each part, as they stand: speed2=90,on3=0.6
bool Try_Thread(int source, std::string_view changes) {
  using Ladder = QV::Policy::ThreadLadder;
  Ladder::on_trial.reset();
  auto& level = Ladder::on_trial.emplace(Ladder::For(source));
  double tempo = 1;
  const bool read = Change(changes, [&](const auto& column) {
    column("tempo", tempo);
    for (std::size_t i = 0; i < level.Parts.size(); ++i) {
      auto& part = level.Parts[i];
      // The pairs hold references, so reading a value writes into the part itself.
      const std::pair<const char*, double&> fields[] = {
          {"x", part.X},         {"y", part.Y},           {"dx", part.DX},     {"period", part.Period}, {"on", part.On},
          {"phase", part.Phase}, {"radius", part.Radius}, {"span", part.Span}, {"speed", part.Speed}};
      for (const auto& [name, field] : fields) column(name + std::to_string(i), field);
    }
  });
  // Applied after all changes, so tempo also scales values given in the same text, wherever it
  // stands there: with tempo=0.8, speed2=90 ends as 72 and a period of 2 as 2.5.
  for (auto& part : level.Parts) {
    part.Speed *= tempo;
    part.Period /= tempo;
  }
  return read;
}

bool Try_Classic(int source, std::string_view changes) {
  ClassicTable::on_trial.reset();
  const auto* row = ClassicTable::RowOf(source);
  // A source without a row fails with the slot already empty.
  if (!row) return false;
  auto& patch = ClassicTable::on_trial.emplace(*row);
  return Change(changes, [&](const auto& column) {
// The included list expands to one column for each field, named like the field, so a field added
// to the list can be changed here without further code.
#define FIELD(type, name, start, reset) column(#name, patch.name);
#include "game/rules/classic_fields.inc"
#undef FIELD
  });
}

}  // namespace

// Empty changes put the source level on trial as it is. A mechanic that is not listed returns
// false and touches no slot.
bool Try(const JJ2Ladder::Row& row, std::string_view changes) {
  switch (row.Mechanic) {
    case JJ2Ladder::Mechanic::JJ:
      return Try_Classic(row.Source, changes);
    case JJ2Ladder::Mechanic::KK:
      return Try_In<QV::Policy::KKLadder>(row.Source, changes);
    case JJ2Ladder::Mechanic::PP:
      return Try_In<QV::Policy::PPLadder>(row.Source, changes);
    case JJ2Ladder::Mechanic::WW:
      return Try_In<QV::Policy::WWLadder>(row.Source, changes);
    case JJ2Ladder::Mechanic::EK:
      return Try_In<QV::Policy::EKLadder>(row.Source, changes);
    case JJ2Ladder::Mechanic::YV:
      return Try_In<QV::Policy::YVLadder>(row.Source, changes);
    case JJ2Ladder::Mechanic::GV:
      return Try_Snake(row.Source, changes);
    case JJ2Ladder::Mechanic::ZE:
      return Try_Maze(row.Source, changes);
    case JJ2Ladder::Mechanic::VV:
      return Try_Climb(row.Source, changes);
    case JJ2Ladder::Mechanic::T77:
      return Try_Thread(row.Source, changes);
    default:
      return false;
  }
}

}  // namespace player
