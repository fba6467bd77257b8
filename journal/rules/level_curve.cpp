#include "journal/rules/level_curve.h"

#include <algorithm>

#include "base/numbers.h"

namespace QV::Policy {
namespace {

using Entry = JourneyDayEntry;

enum class Change { Raise, Add, AddPositive, Switch, Rank, AtCreation };
enum class Group { Always, Curve, FailUx };

struct Field {
  std::string_view name;
  int Entry::*value;
  Group group;
  Change change;
};

// In the order in which a day is stored and reported.
constexpr std::array<Field, 16> kFields{{
    {"lvl", &Entry::Lvl, Group::Always, Change::Raise},
    {"f", &Entry::F, Group::Always, Change::Add},
    {"ads", &Entry::Ads, Group::Always, Change::Add},
    {"s", &Entry::S, Group::Always, Change::Add},
    {"sec", &Entry::Sec, Group::Always, Change::Add},
    {"l0", &Entry::L0, Group::Curve, Change::AtCreation},
    {"p", &Entry::P, Group::Curve, Change::AddPositive},
    {"k", &Entry::K, Group::Curve, Change::AddPositive},
    {"dp", &Entry::Dp, Group::Curve, Change::AtCreation},
    {"fz", &Entry::Fz, Group::FailUx, Change::AddPositive},
    {"fk", &Entry::Fk, Group::FailUx, Change::AddPositive},
    {"fr", &Entry::Fr, Group::FailUx, Change::AddPositive},
    {"fq", &Entry::Fq, Group::FailUx, Change::AddPositive},
    {"fa", &Entry::Fa, Group::FailUx, Change::AddPositive},
    {"mt", &Entry::Mt, Group::FailUx, Change::Switch},
    {"sm", &Entry::Sm, Group::FailUx, Change::Rank},
}};
constexpr std::size_t kShortDay = 5, kCurveDay = 9, kFullDay = 14;
constexpr int kHighestRank = 3;
constexpr std::size_t kShortPass = 2, kFullPass = 6;

bool Carries(const Entry& entry, Group group) {
  return group == Group::Always || (group == Group::Curve ? entry.HasCurve : entry.HasFailUx);
}

// The last two fields are left out as long as they say nothing.
std::size_t StoredFields(const Entry& entry) {
  if (!entry.HasCurve) return kShortDay;
  if (!entry.HasFailUx) return kCurveDay;
  return entry.Sm > 0 ? kFullDay + 2 : entry.Mt > 0 ? kFullDay + 1 : kFullDay;
}

std::size_t PassLength(std::span<const int> record) { return record.size() >= kFullPass ? kFullPass : kShortPass; }

}  // namespace

JourneyDayEntry LevelCurve::NewDay(int current_level, int days_played_index) {
  Entry entry;
  entry.Lvl = entry.L0 = std::max(0, current_level);
  entry.Dp = std::max(0, days_played_index);
  entry.HasCurve = entry.HasFailUx = true;
  return entry;
}

std::optional<JourneyDayEntry> LevelCurve::ParseDay(std::string_view text) {
  const std::vector<std::string> parts = Split(text, ',');
  if (parts.size() < kShortDay) return std::nullopt;
  Entry entry;
  entry.HasCurve = parts.size() >= kCurveDay;
  entry.HasFailUx = parts.size() >= kFullDay;
  for (std::size_t i = 0; i < std::min(parts.size(), kFields.size()); ++i)
    if (Carries(entry, kFields[i].group)) entry.*kFields[i].value = Int(parts[i]);
  entry.Mt = entry.Mt > 0;
  entry.Sm = std::clamp(entry.Sm, 0, kHighestRank);
  return entry;
}

std::string LevelCurve::FormatDay(const Entry& entry) {
  std::vector<int> values;
  for (std::size_t i = 0; i < StoredFields(entry); ++i) values.push_back(entry.*kFields[i].value);
  return Join(values, ",");
}

void LevelCurve::AppendDayJson(std::string& json, const Entry& entry) {
  char before = '{';
  for (const Field& field : kFields) {
    const int value = entry.*field.value;
    const bool silent = value <= 0 && (field.change == Change::Switch || field.change == Change::Rank);
    if (silent || !Carries(entry, field.group)) continue;
    json.append(1, before).append("\"").append(field.name).append("\":").append(Text(value));
    before = ',';
  }
  json += '}';
}

bool LevelCurve::Apply(Entry& entry, std::string_view name, int amount) {
  const auto field = std::ranges::find(kFields, name, &Field::name);
  if (field == kFields.end() || field->change == Change::AtCreation) return false;
  int& value = entry.*field->value;
  if (field->change == Change::Raise) value = std::max(value, amount);
  if (field->change == Change::Add) value = Sat(value, amount);
  if (amount < 1 || !Carries(entry, field->group)) return true;
  if (field->change == Change::AddPositive) value = Sat(value, amount);
  if (field->change == Change::Switch) value = 1;
  if (field->change == Change::Rank) value = std::max(value, std::min(kHighestRank, amount));
  return true;
}

int LevelCurve::LevelsAdvanced(int from, int to) { return from >= to ? 0 : std::max(0, to - std::max(0, from)); }

int LevelCurve::DaysPlayedIndexAt(std::string_view played_dates, std::string_view today) {
  std::vector<std::string> dates = Split(played_dates, ',');
  dates.emplace_back(today);
  std::erase(dates, "");
  std::ranges::sort(dates);
  const auto distinct = std::unique(dates.begin(), dates.end()) - dates.begin();
  return std::max(0, static_cast<int>(distinct) - 1);
}

std::vector<int> LevelCurve::PassRecord(int fails, int wall_seconds, int active_seconds, int days_on_level,
                                        int day_of_life, int days_played_index) {
  std::vector<int> record{std::max(0, fails), std::max(0, wall_seconds)};
  if (active_seconds >= 0 && days_on_level >= 0)
    record.insert(record.end(),
                  {active_seconds, days_on_level, std::max(0, day_of_life), std::max(0, days_played_index)});
  return record;
}

std::vector<int> LevelCurve::MergePass(std::span<const int> existing, std::span<const int> incoming) {
  const auto as_stored = [](std::span<const int> record) {
    return Copy(record, record.size() < kShortPass ? 0 : static_cast<int>(PassLength(record)));
  };
  std::vector<int> old = as_stored(existing), merged = as_stored(incoming);
  if (old.empty() || (old.size() < merged.size())) return merged;
  if (merged.empty()) return old;
  const std::size_t raised = merged.size() == kFullPass ? 4 : kShortPass;
  for (std::size_t i = 0; i < merged.size(); ++i)
    old[i] = i < raised ? std::max(old[i], merged[i]) : std::min(old[i], merged[i]);
  return old;
}

std::vector<int> LevelCurve::Copy(std::span<const int> record, int n) {
  std::vector<int> copy(record.begin(), record.end());
  copy.resize(std::max(0, n));
  return copy;
}

std::optional<std::vector<int>> LevelCurve::ParsePass(std::span<const std::string> after_the_level) {
  if (after_the_level.empty()) return std::nullopt;
  std::vector<int> record(after_the_level.size() >= kFullPass ? kFullPass : kShortPass);
  for (std::size_t i = 0; i < std::min(record.size(), after_the_level.size()); ++i) record[i] = Int(after_the_level[i]);
  return record;
}

std::string LevelCurve::FormatPass(std::span<const int> record) {
  return Join(Copy(record, static_cast<int>(PassLength(record))), ":");
}

std::string LevelCurve::PassJson(std::span<const int> record) {
  return "[" + Join(Copy(record, static_cast<int>(PassLength(record))), ",") + "]";
}

int LevelCurve::DaysOnLevel(DateTime first_entry, DateTime pass) {
  return static_cast<int>(std::clamp<std::int64_t>(pass.DayNumber() - first_entry.DayNumber(), 0, 3650));
}

int LevelCurve::Int(std::string_view text) { return ParseInt(text).value_or(0); }
int LevelCurve::Sat(int a, int b) { return SaturatingAdd(a, b); }

}  // namespace QV::Policy
