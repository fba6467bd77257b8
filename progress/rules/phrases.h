#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace QV::Policy {

// Lists of short texts that remote configuration may replace, joined by "|".
struct PhraseList {
  // The valid entries, each once; the fallback when none is left.
  static std::vector<std::string> Parse(std::string_view list, bool (*valid)(std::string_view),
                                        const std::vector<std::string>& fallback);
  // The entry the roll names, or the one after it when that was picked last time.
  static std::size_t Pick(const std::vector<std::string>& list, int roll, std::string_view last_id,
                          std::string (*id_for)(std::string_view));
  static std::string Slug(std::string_view text);  // "Don't ghost us." is "don_t_ghost_us"
  static std::string CutId(std::string id);        // at most 40 characters, never ending in "_"
};

}  // namespace QV::Policy
