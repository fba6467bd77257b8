#pragma once
#include <string_view>

namespace QV::Policy {

// From when on the menu invites to the players' chat, by the strategy that is set from afar.
struct ChatButton {
  static constexpr bool Hidden(std::string_view strategy, bool first_session, int play_dates, int level) {
    constexpr struct {
      std::string_view strategy;
      int dates, level;
    } kFrom[] = {{"2", 0, 0}, {"3", 2, 0}, {"4", 4, 0}, {"5", 8, 0}, {"6", 15, 0}, {"7", 22, 0}, {"8", 31, 251}};
    if (strategy == "1") return false;
    for (const auto& from : kFrom)
      if (from.strategy == strategy) return first_session || play_dates < from.dates || level < from.level;
    return true;
  }
};

}  // namespace QV::Policy
