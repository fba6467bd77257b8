#include "game/rules/jj2_ladder.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <iterator>

#include "base/numbers.h"

namespace QV::Policy {
namespace {

constexpr JJ2Ladder::Row R(int level, JJ2Ladder::Mechanic mechanic, int source, int fallback, float target,
                           float difficulty, bool teaches, char role) {
  return {level, mechanic, source, fallback, target, difficulty, teaches, role};
}

using enum JJ2Ladder::Mechanic;

constexpr JJ2Ladder::Row kRows[] = {
#include "game/rules/jj2_ladder_rows.inc"
};
static_assert(std::size(kRows) == JJ2Ladder::kLevels);

struct MechanicNames {
  std::string_view name, code;
};
constexpr MechanicNames kMechanics[] = {{"JJ", "jj"}, {"PP", "pp"}, {"KK", "kk"}, {"WW", "ww"},  {"YV", "yv"},
                                        {"EK", "ek"}, {"GV", "gv"}, {"VV", "vv"}, {"T77", "77"}, {"ZE", "ze"}};
static_assert(std::size(kMechanics) == static_cast<std::size_t>(JJ2Ladder::Mechanic::HowMany), "each has a name");

constexpr std::string_view kTeachingAfterNumber[] = {"TIME LIMITS!", "FADE IN-OUT", "OVERLAP DOTS!", "RADIUS CHANGES!"};
constexpr std::string_view kDropped[] = {"BOSS LEVEL!", "SUPER BOSS!", "ONE MORE TO GO", "THE FINAL LEVEL!"};

// Levels 5, 10, … 230.
constexpr std::string_view kPhrases[] = {
    "KEEP GOING!",  "AWESOME!",      "FANTASTIC!",  "IMPRESSIVE!", "INCREDIBLE!", "AMAZING!",     "LOVELY!",
    "SUPER JOB!",   "ASTOUNDING!",   "INCREDIBLE!", "NICE ONE!",   "WONDERFUL!",  "REMARKABLE!",  "UNREAL!",
    "SUPREME!",     "EXCITING!",     "PHENOM!",     "THRILLING!",  "STAGGERING!", "INSANE!",      "WELL PLAYED!",
    "SUPER DUPER!", "GREAT TIMING!", "ON POINT!",   "YOU BOSS!",   "NAILED IT!",  "SUPER SOLID!", "SUPER SHARP!",
    "FLAWLESS!",    "WOW!",          "LITTT!",      "SLAPPING!",   "UNMATCHED!",  "WUVLEY!",      "OMGG!",
    "WHA WHATTT!",  "SCARY!",        "UNBEATABLE!", "PUMPED!",     "IMPRESSIVE!", "SO GOOD!",     "THE BEST!",
    "TOP SKILL!",   "TOP TIER!",     "BRILLIANT!",  "SUPERB!"};

struct LaterPhrase {
  int level;
  std::string_view text;
};
constexpr LaterPhrase kLaterPhrases[] = {{250, "ELITE!"},       {275, "TIGHT TIGHT"}, {300, "LEGEND!"},
                                         {325, "HEROIC!"},      {350, "EPIC!"},       {375, "TOO GOOD!"},
                                         {400, "UNTOUCHABLE!"}, {425, "DAMN GOOD!"},  {450, "RIDICULOUS!"},
                                         {475, "NUTS NUTS!"},   {500, "GOD TIER!"}};

const MechanicNames& NamesOf(JJ2Ladder::Mechanic mechanic) {
  const auto index = static_cast<std::size_t>(mechanic);
  return kMechanics[index < std::size(kMechanics) ? index : 0];
}

}  // namespace

JJ2Ladder::Row JJ2Ladder::For(int level) { return kRows[std::clamp(level, 1, kLevels) - 1]; }

JJ2Ladder::Row JJ2Ladder::Resolve(int level, std::string_view switched_off) {
  const Row row = For(level);
  return row.Mechanic != JJ && IsOff(row.Mechanic, switched_off) ? Classic(level) : row;
}

bool JJ2Ladder::IsOff(JJ2Ladder::Mechanic mechanic, std::string_view switched_off) {
  if (switched_off.empty()) return false;
  const auto codes = Split(switched_off, ',');
  return std::any_of(codes.begin(), codes.end(),
                     [&](const std::string& code) { return Lower(Trim(code)) == CodeOf(mechanic); });
}

JJ2Ladder::Row JJ2Ladder::Classic(int level) {
  Row row = For(level);
  if (row.Mechanic == JJ) return row;
  row.Mechanic = JJ;
  row.Source = row.Fallback;
  row.Teaches = false;
  return row;
}

std::string_view JJ2Ladder::CodeOf(JJ2Ladder::Mechanic mechanic) { return NamesOf(mechanic).code; }
std::optional<JJ2Ladder::Mechanic> JJ2Ladder::WithCode(std::string_view code) {
  const auto found = std::ranges::find(kMechanics, code, &MechanicNames::code);
  if (found == std::end(kMechanics)) return std::nullopt;
  return static_cast<JJ2Ladder::Mechanic>(found - kMechanics);
}

std::string_view JJ2Ladder::NameOf(JJ2Ladder::Mechanic mechanic) { return NamesOf(mechanic).name; }

std::optional<std::string> JJ2Ladder::RowCard(std::string_view text) {
  if (text.empty() || std::ranges::find(kDropped, text) != std::end(kDropped)) return std::nullopt;
  if (text.starts_with("CHAPTER ") || text.starts_with("PEAK ")) return std::nullopt;
  if (!text.starts_with("LEVEL ")) return std::string(text);
  std::string_view rest = text.substr(6);
  rest.remove_prefix(std::min(rest.find_first_not_of("0123456789,"), rest.size()));
  rest.remove_prefix(std::min(rest.find_first_not_of(".! "), rest.size()));
  if (std::ranges::find(kTeachingAfterNumber, rest) == std::end(kTeachingAfterNumber)) return std::nullopt;
  return std::string(rest);
}

std::optional<std::string> JJ2Ladder::MilestoneCard(int level) {
  if (level < 5 || level > kLevels || level % 5 != 0) return std::nullopt;
  const std::string start = "LEVEL " + Text(level);
  if (const std::size_t phrase = level / 5 - 1; phrase < std::size(kPhrases))
    return start + ".  " + std::string(kPhrases[phrase]);
  const auto later = std::ranges::find(kLaterPhrases, level, &LaterPhrase::level);
  if (later == std::end(kLaterPhrases)) return std::nullopt;
  return start + "!  " + std::string(later->text);
}

}  // namespace QV::Policy
