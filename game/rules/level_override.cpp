#include "game/rules/level_override.h"

#include <cmath>
#include <nlohmann/json.hpp>

#include "base/numbers.h"
#include "game/rules/playable.h"
#include "policy/rules/policy_decisions.h"

namespace QV::Policy {
namespace {

using nlohmann::json;
using Kind = PolicyDecisions::LevelFieldKind;

constexpr int kMostDots = 41;  // more do not fit on the ring

// An empty or unreadable piece counts as 0.
std::vector<float> FloatList(const std::string& text) {
  std::vector<float> values;
  for (const auto& piece : Split(text, ',')) values.push_back(ParseFloat(Trim(piece)).value_or(0));
  return values;
}

template <class T>
void Take(std::optional<T>& field, const json& value) {
  if constexpr (std::is_same_v<T, bool>)
    field = value.get<bool>();
  else
    field = static_cast<T>(value.get<double>());
}

void TakeField(ClassicPatch& patch, std::string_view key, const json& value) {
#define FIELD(type, name, start, reset) \
  if (key == #name) return Take(patch.name, value);
#include "game/rules/classic_fields.inc"
#undef FIELD
  if (key == "dot_position_array") patch.dot_position_array = FloatList(value.get<std::string>());
  if (key == "dot_size_array") patch.dot_size_array = FloatList(value.get<std::string>());
}

bool Holds(const json& value, Kind kind) {
  return kind == Kind::Number ? value.is_number() : kind == Kind::Bool ? value.is_boolean() : value.is_string();
}

std::string_view NameOf(Kind kind) {
  return kind == Kind::Number ? "number" : kind == Kind::Bool ? "boolean" : "string";
}

bool Within(const json& entry, const char* key, double from, double to) {
  const auto found = entry.find(key);
  return found == entry.end() || (found->get<double>() >= from && found->get<double>() <= to);
}

// Why the entry cannot be applied, or nothing.
std::string Fault(const json& entry, std::vector<std::string>& ignored) {
  if (const auto dots = entry.find("totalDots"); dots == entry.end() || !dots->is_number())
    return "totalDots missing or not a number";
  for (const auto& [key, value] : entry.items()) {
    const Kind kind = PolicyDecisions::LevelConfigFields::KindOf(key);
    if (kind == Kind::Unknown) {
      ignored.push_back(key);
      continue;
    }
    if (!Holds(value, kind)) return "'" + key + "' is " + value.type_name() + ", expected " + std::string(NameOf(kind));
    if (kind == Kind::Number && !std::isfinite(static_cast<float>(value.get<double>())))
      return "'" + key + "' is not finite";
  }
  if (!Within(entry, "totalDots", 1, kMostDots)) return "totalDots out of range";
  if (!Within(entry, "blankDots", 0, kMostDots)) return "blankDots out of range";
  return "";
}

LevelOverride ReadEntry(const json& entry, const ClassicLevel& row) {
  LevelOverride result;
  for (const auto& [key, value] : entry.items())
    if (PolicyDecisions::LevelConfigFields::KindOf(key) != Kind::Unknown) TakeField(result.patch, key, value);
  if (const auto text = entry.find("message"); text != entry.end()) result.message = text->get<std::string>();
  if (result.patch.ppMode) result.patch.emptySticks = result.patch.totalDots.value_or(row.totalDots);
  return result;
}

}  // namespace

LevelOverride::Answer LevelOverride::Read(std::string_view config, std::string_view level, const ClassicLevel& row) {
  Answer answer;
  const std::string name(level);
  const auto refuse = [&](const std::string& why) {
    answer.log.push_back("DotGameManager - level " + name + " REJECTED: " + why);
    return answer;
  };
  if (!PolicyDecisions::AllowsRemoteLevelConfig(level)) {
    answer.log.push_back("DotGameManager - Check_Config_Level REFUSED for protected level " + name);
    return answer;
  }
  if (config.empty()) return answer;
  try {
    const json levels = json::parse(config);
    const auto entry = levels.is_object() ? levels.find(name) : levels.end();
    if (entry == levels.end() || !entry->is_object()) return answer;
    std::vector<std::string> ignored;
    const std::string fault = Fault(*entry, ignored);
    for (const auto& key : ignored)
      answer.log.push_back("DotGameManager - level " + name + " unknown key '" + key + "' ignored");
    if (!fault.empty()) return refuse(fault);
    LevelOverride read = ReadEntry(*entry, row);
    ClassicLevel played = row;
    read.patch.ApplyTo(played);
    if (const std::string why = Unplayable(played); !why.empty()) return refuse(why);
    answer.entry = std::move(read);
  } catch (const std::exception& problem) {
    answer.log.push_back(std::string("DotGameManager - Check_Config_Level - Exception: ") + problem.what());
  }
  return answer;
}

}  // namespace QV::Policy
