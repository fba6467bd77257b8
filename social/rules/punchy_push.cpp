#include "social/rules/punchy_push.h"

#include <algorithm>

#include "base/numbers.h"
#include "policy/rules/core/reminders.h"
#include "progress/rules/phrases.h"

namespace QV::Policy {
namespace {

constexpr std::size_t kMaxTitle = 30, kMaxBody = 60;
constexpr int kWidestLevel = 1302;  // texts must fit with a level of four digits

bool Fits(const std::string& text, std::size_t limit) {
  return !text.empty() && Characters(PunchyPush::Expand(text, kWidestLevel)) <= limit;
}

bool HasControlCharacter(std::string_view text) {
  for (std::size_t i = 0; i < text.size(); ++i) {
    const auto byte = static_cast<unsigned char>(text[i]);
    if (byte < 0x20 || byte == 0x7F) return true;
    if (byte == 0xC2 && i + 1 < text.size() && static_cast<unsigned char>(text[i + 1]) < 0xA0) return true;
  }
  return false;
}

std::string IdOfLine(std::string_view line) { return PunchyPush::IdFor(PunchyPush::TitleOf(line)); }

}  // namespace

const std::vector<std::string>& PunchyPush::DefaultLines() {
  static const std::vector<std::string> kLines = Split(Shipped::punchy_lines, '|');
  return kLines;
}

bool PunchyPush::Punchy(int force, bool treatment) { return force == 1 || (treatment && force != 2); }

std::vector<std::string> PunchyPush::Parse(std::string_view list) {
  return PhraseList::Parse(list, Valid, DefaultLines());
}

bool PunchyPush::Valid(std::string_view line) {
  return std::ranges::count(line, '~') == 1 && !HasControlCharacter(line) && Fits(TitleOf(line), kMaxTitle) &&
         Fits(BodyOf(line), kMaxBody);
}

std::string PunchyPush::Expand(std::string_view text, int level) {
  std::string expanded(text);
  ReplaceAll(expanded, "{L}", Text(std::max(1, level)));
  return expanded;
}

std::string PunchyPush::IdFor(std::string_view title) {
  if (Trim(title).empty()) return "standard";
  const std::string slug = PhraseList::Slug(title);
  return PhraseList::CutId("p_" + (slug.empty() ? "line" : slug));
}

PunchyPush::Line PunchyPush::Choose(const RemindersCore* core, int level, int index_roll, std::string_view last_id) {
  const auto lines = Parse(OrShipped(core).push_punchy_lines);
  const std::string& line = lines[PhraseList::Pick(lines, index_roll, last_id, IdOfLine)];
  return {IdOfLine(line), Expand(TitleOf(line), level), Expand(BodyOf(line), level)};
}

std::string PunchyPush::TitleOf(std::string_view line) { return std::string(Trim(line.substr(0, line.find('~')))); }

std::string PunchyPush::BodyOf(std::string_view line) {
  const std::size_t split = line.find('~');
  return split == std::string_view::npos ? "" : std::string(Trim(line.substr(split + 1)));
}

}  // namespace QV::Policy
