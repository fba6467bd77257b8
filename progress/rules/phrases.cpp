/*
 * A joined text becomes a list of valid phrases, from which a roll picks one, and phrases become
 * ids. Pick needs a list that is not empty, because it wraps the roll by the list's size; Parse
 * ensures that only if its fallback has entries.
 */
#include "progress/rules/phrases.h"

#include <algorithm>

#include "base/numbers.h"

namespace QV::Policy {

std::vector<std::string> PhraseList::Parse(std::string_view list, bool (*valid)(std::string_view),
                                           const std::vector<std::string>& fallback) {
  std::vector<std::string> phrases;
  for (const std::string& piece : Split(list, '|')) {
    const std::string phrase(Trim(piece));
    if (valid(phrase) && std::ranges::find(phrases, phrase) == phrases.end()) phrases.push_back(phrase);
  }
  return phrases.empty() ? fallback : phrases;
}

std::size_t PhraseList::Pick(const std::vector<std::string>& list, int roll, std::string_view last_id,
                             std::string (*id_for)(std::string_view)) {
  const std::size_t index = FloorMod(roll, static_cast<int>(list.size()));
  // With three entries, a repeat at index 2 moves on to 0; a single entry may repeat.
  return list.size() > 1 && id_for(list[index]) == last_id ? (index + 1) % list.size() : index;
}

std::string PhraseList::Slug(std::string_view text) {
  std::string slug;
  bool gap = false;
  for (char c : Lower(text)) {
    if ((c < 'a' || c > 'z') && (c < '0' || c > '9')) {
      gap = true;
      continue;
    }
    // The underscore waits for the next letter or digit, so a run of other characters gives one,
    // and none stands at either end.
    if (gap && !slug.empty()) slug += '_';
    gap = false;
    slug += c;
  }
  return slug;
}

std::string PhraseList::CutId(std::string id) {
  // Cutting comes first, since it can leave an underscore at the end.
  id = id.substr(0, 40);
  while (id.ends_with('_')) id.pop_back();
  return id;
}

}  // namespace QV::Policy
