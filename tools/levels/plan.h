/*
 * Turns a plan's tables into ladder rows, and moves feature values out of a row and back into one.
 * The templates go through Ladder::Level::Columns, which hands over a name, the usual value and
 * the row's own field, so nothing here names a ladder's columns. UsedIn keeps what differs from
 * the usual, Give writes such a map into a row, and Planned builds a row from the plan.
 */
#pragma once
#include <algorithm>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "tools/levels/features.h"

namespace levels {

struct Greeting {
  int level;
  std::string_view card, teaches;
};

// What is written of each row of a table before it is designed.
struct Plan {
  // Spans own nothing: the tables must outlive the plan.
  std::span<const Named> boards, patterns;
  std::span<const Named> features;  // by the names of the table's columns
  std::span<const Greeting> cards;

  double Feature(std::string_view name, int level) const;  // its value on that row, 0 for none
  Greeting CardOf(int level) const;
  bool Teaches(int level) const { return !CardOf(level).teaches.empty(); }
};

std::string_view UsualRole(int level);  // every ten levels anew

// The features that a level uses, and their values.
template <class Ladder>
std::map<std::string, double> UsedIn(const typename Ladder::Level& l, const std::vector<Feature>& features) {
  std::map<std::string, double> used;
  const typename Ladder::Spec usual;
  // Numbers and bools are compared here; texts and lists are passed over, so a caller must add
  // those itself.
  Ladder::Level::Columns(usual, l, [&](std::string_view name, const auto& column, const auto& field) {
    if constexpr (std::is_arithmetic_v<std::remove_cvref_t<decltype(field)>>)
      if (field != column && std::ranges::find(features, name, &Feature::name) != features.end())
        used[std::string(name)] = field;
  });
  return used;
}
template <class Ladder>
void Give(typename Ladder::Level& l, const std::map<std::string, double>& used) {
  const typename Ladder::Spec usual;
  // Fields without an entry in the map stay as they are. Floats are rounded to two places, other
  // numbers to whole ones.
  Ladder::Level::Columns(usual, l, [&](std::string_view name, const auto&, auto& field) {
    using Value = std::remove_reference_t<decltype(field)>;
    if constexpr (std::is_arithmetic_v<Value>)
      if (const auto found = used.find(std::string(name)); found != used.end())
        field = Value(Rounded(found->second, std::is_same_v<Value, float> ? 2 : 0));
  });
}

template <class Ladder>
typename Ladder::Level Planned(const Plan& plan, int level) {
  typename Ladder::Level l;
  const typename Ladder::Spec usual;
  Ladder::Level::Columns(usual, l, [&](std::string_view name, const auto& column, auto& field) {
    using Value = std::remove_reference_t<decltype(field)>;
    if constexpr (std::is_arithmetic_v<Value>) {
      // Feature also answers 0 for none, so a planned 0 gives the column's usual value.
      const double planned = plan.Feature(name, level);
      field = planned == 0 ? Value(column) : Value(planned);
    }
  });
  // Set after the columns, so that these values win.
  l.Number = level;
  l.Board = NameOf(plan.boards, level);
  l.Pattern = NameOf(plan.patterns, level);
  l.Card = plan.CardOf(level).card;
  l.Teaches = plan.CardOf(level).teaches;
  return l;
}

}  // namespace levels
