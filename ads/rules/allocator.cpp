/*
 * Maps the moment's name to a category, then picks the candidate of that category with the highest
 * value that the limits let through. One pass over the candidates finds both the winner and what
 * stopped the others, so a refusal can name its reason. Nothing is kept between calls.
 */
#include "ads/rules/allocator.h"

#include <algorithm>

namespace QV::Policy {

Allocator::Category Allocator::CategoryFor(std::string_view moment) {
  static constexpr struct {
    std::string_view moment;
    Category category;
  } kMoments[] = {{"deep_fail", Category::Commercial},   {"medal", Category::Social},
                  {"early_milestone", Category::Social}, {"first_wall_clear", Category::Social},
                  {"pass_side_close", Category::Social}, {"session_end", Category::Retention},
                  {"d0_recap", Category::Retention}};
  for (const auto& row : kMoments)
    if (row.moment == moment) return row.category;
  return Category::None;
}

Allocator::Decision Allocator::Select(std::string_view moment, std::span<const Candidate> candidates,
                                      const Limits& limits) {
  const Category category = CategoryFor(moment);
  const auto nobody = [&](std::string_view reason) { return Decision{false, "", category, std::string(reason)}; };
  // Tested ahead of the category, so it is the reason even for an unknown moment.
  if (limits.NegativeEventRecently) return nobody("negative_event");
  if (category == Category::None) return nobody("moment_none");

  const Candidate* best = nullptr;
  bool wrong_category = false, not_eligible = false;
  std::string_view blocked;
  for (const Candidate& candidate : candidates) {
    // The limits hold back interruptive candidates alone. Equal values keep the earlier one, and a
    // negative time since the last counts as 0.
    if (candidate.Kind != category)
      wrong_category = true;
    else if (!candidate.Eligible)
      not_eligible = true;
    else if (candidate.IsInterruptive && limits.InterruptiveShownThisSession)
      blocked = "session_cap";
    else if (candidate.IsInterruptive && std::max(0, limits.SecondsSinceLastInterruptive) < limits.CooldownSeconds)
      blocked = "cooldown";
    else if (!best || candidate.Value > best->Value)
      best = &candidate;
  }
  if (best) return {true, best->Key, category, ""};
  // A limit outranks not_eligible, and that outranks wrong_category.
  if (!blocked.empty()) return nobody(blocked);
  return nobody(not_eligible ? "not_eligible" : wrong_category ? "wrong_category" : "no_candidates");
}

}  // namespace QV::Policy
