#pragma once
#include <algorithm>
#include <map>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "base/numbers.h"

namespace levels {

// A value as a table's row writes it.
inline std::string Written(bool value) { return value ? "true" : "false"; }
inline std::string Written(int value) { return QV::Policy::Text(value); }
inline std::string Written(float value) { return QV::Policy::Text(value); }
inline std::string Written(std::string_view value) { return '"' + std::string(value) + '"'; }
inline std::string Written(const std::string& value) { return Written(std::string_view(value)); }
template <class Values>
std::string Written(const Values& values) {
  std::string list;
  for (const auto& value : values) list += (list.empty() ? "" : ", ") + Written(value);
  return "{" + list + "}";
}
// Lists of lists of which none says anything are left out.
inline bool Empty(const std::vector<std::vector<float>>& lists) {
  return std::ranges::all_of(lists, [](const auto& list) { return list.empty(); });
}
inline std::string Joined(const std::vector<std::string>& texts) { return "{" + QV::Policy::Join(texts, ", ") + "}"; }

// Values in braces, without the last ones that are as they would be anyway.
struct Part {
  template <class T>
  Part(const T& value, const std::type_identity_t<T>& usual) : text(Written(value)), plain(text == Written(usual)) {}
  std::string text;
  bool plain;
};
inline std::string Braced(std::vector<Part> parts) {
  while (parts.size() > 1 && parts.back().plain) parts.pop_back();
  std::vector<std::string> texts;
  for (const Part& part : parts) texts.push_back(part.text);
  return Joined(texts);
}

// A level as a row of its table: what it says other than a row that says nothing, in the order of the columns.
template <class Ladder>
class RowLine {
 public:
  explicit RowLine(const typename Ladder::Level& level) {
    Ladder::Level::Columns(usual, level, [this](std::string_view name, const auto& column, const auto& value) {
      Put(name, column, value);
    });
  }
  // `column`: that member of `usual`.
  template <class Column, class Value>
  void Put(std::string_view name, const Column& column, const Value& value) {
    if (Written(value) != Written(column)) Put_Text(name, column, Written(value));
  }
  template <class Column>
  void Put_Text(std::string_view name, const Column& column, const std::string& text) {
    parts_[&column] = "." + std::string(name) + " = " + text;
  }
  std::string Text() const {
    std::string row;
    for (const auto& [place, part] : parts_) row += (row.empty() ? "" : ", ") + part;
    return "{" + row + "},\n";
  }

  const typename Ladder::Spec usual{};

 private:
  std::map<const void*, std::string> parts_;
};

}  // namespace levels
