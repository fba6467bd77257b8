#include <bit>

#include "engine/font.h"

namespace engine {
namespace {

constexpr int kPairs = 2, kExtension = 9, kAdvance = 4;  // lookup types; the bit of the value that moves the pen
constexpr std::uint32_t kKern = 0x6B65726E;

}  // namespace

int Kerning::Word(std::size_t at) const { return at + 1 < table_.size() ? table_[at] << 8 | table_[at + 1] : 0; }

Kerning::Kerning(std::vector<std::uint8_t> table) : table_(std::move(table)) {
  if (table_.empty()) return;
  const auto word = [this](std::size_t at) { return static_cast<std::size_t>(Word(at)); };
  const std::size_t features = word(6), lookups = word(8);
  std::vector<bool> wanted(word(lookups));
  for (std::size_t i = 0; i < word(features); ++i) {
    const std::size_t record = features + 2 + 6 * i, feature = features + word(record + 4);
    if ((word(record) << 16 | word(record + 2)) != kKern) continue;
    for (std::size_t k = 0; k < word(feature + 2); ++k)
      if (const std::size_t at = word(feature + 4 + 2 * k); at < wanted.size()) wanted[at] = true;
  }
  for (std::size_t i = 0; i < wanted.size(); ++i) {
    if (!wanted[i]) continue;
    const std::size_t lookup = lookups + word(lookups + 2 + 2 * i);
    std::vector<std::size_t> tables;
    for (std::size_t k = 0; k < word(lookup + 4); ++k) {
      std::size_t pairs = lookup + word(lookup + 6 + 2 * k);
      int type = Word(lookup);
      if (type == kExtension) type = Word(pairs + 2), pairs += word(pairs + 4) << 16 | word(pairs + 6);
      if (type == kPairs) tables.push_back(pairs);
    }
    if (!tables.empty()) lookups_.push_back(std::move(tables));
  }
}

int Kerning::Coverage(std::size_t table, unsigned glyph) const {
  const int count = Word(table + 2), id = static_cast<int>(glyph);
  if (Word(table) == 1) {
    for (int low = 0, high = count - 1; low <= high;) {
      const int middle = (low + high) / 2, found = Word(table + 4 + 2 * static_cast<std::size_t>(middle));
      if (found == id) return middle;
      found < id ? low = middle + 1 : high = middle - 1;
    }
    return -1;
  }
  for (int i = 0; i < count; ++i) {
    const std::size_t range = table + 4 + 6 * static_cast<std::size_t>(i);
    if (id >= Word(range) && id <= Word(range + 2)) return Word(range + 4) + id - Word(range);
  }
  return -1;
}

int Kerning::Class(std::size_t table, unsigned glyph) const {
  const int id = static_cast<int>(glyph);
  if (Word(table) == 1) {
    const int first = Word(table + 2);
    return id >= first && id < first + Word(table + 4) ? Word(table + 6 + 2 * static_cast<std::size_t>(id - first)) : 0;
  }
  for (int i = 0; i < Word(table + 2); ++i) {
    const std::size_t range = table + 4 + 6 * static_cast<std::size_t>(i);
    if (id >= Word(range) && id <= Word(range + 2)) return Word(range + 4);
  }
  return 0;
}

// True when this table decides the pair.
bool Kerning::InPairs(std::size_t table, unsigned left, unsigned right, int& value) const {
  const int covered = Coverage(table + static_cast<std::size_t>(Word(table + 2)), left);
  if (covered < 0) return false;
  const auto first = static_cast<unsigned>(Word(table + 4)), second = static_cast<unsigned>(Word(table + 6));
  const std::size_t first_size = 2 * static_cast<std::size_t>(std::popcount(first));
  const std::size_t both = first_size + 2 * static_cast<std::size_t>(std::popcount(second));
  const std::size_t advance = 2 * static_cast<std::size_t>(std::popcount(first & (kAdvance - 1)));
  const auto read = [&](std::size_t at) {
    return first & kAdvance ? static_cast<std::int16_t>(Word(at + advance)) : 0;
  };
  if (Word(table) == 1) {
    const std::size_t set = table + static_cast<std::size_t>(Word(table + 10 + 2 * static_cast<std::size_t>(covered)));
    for (int i = 0; i < Word(set); ++i) {
      const std::size_t pair = set + 2 + static_cast<std::size_t>(i) * (2 + both);
      if (Word(pair) == static_cast<int>(right)) return value = read(pair + 2), true;
    }
    return false;
  }
  const int row = Class(table + static_cast<std::size_t>(Word(table + 8)), left);
  const int column = Class(table + static_cast<std::size_t>(Word(table + 10)), right);
  value = read(table + 16 + static_cast<std::size_t>(row * Word(table + 14) + column) * both);
  return true;
}

int Kerning::Between(unsigned left, unsigned right) const {
  int sum = 0;
  for (const auto& tables : lookups_)
    for (const std::size_t table : tables)
      if (int value = 0; InPairs(table, left, right, value)) {
        sum += value;
        break;
      }
  return sum;
}

}  // namespace engine
