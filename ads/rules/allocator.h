/*
 * Holds the terms of one arbitration: candidates and limits go in, and a decision comes out with
 * the winner's key or the reason for having none.
 */
#pragma once
#include <span>
#include <string>
#include <string_view>

namespace QV::Policy {

// Arbitrates between the asks that compete for one moment of the game.
struct Allocator {
  enum class Category { None, Commercial, Social, Retention };

  struct Candidate {
    std::string Key;
    Category Kind = Category::None;
    // The highest wins, and of equals the first in the span.
    int Value = 0;
    bool Eligible = false;
    bool IsInterruptive = false;
  };

  struct Limits {
    bool InterruptiveShownThisSession = false;
    int SecondsSinceLastInterruptive = 0;
    // At 0 or less the cooldown holds nobody back.
    int CooldownSeconds = 0;
    // Refuses the whole moment, also for candidates that don't interrupt.
    bool NegativeEventRecently = false;
  };

  struct Decision {
    bool HasWinner = false;
    std::string Key;
    Category MomentCategory = Category::None;
    std::string Reason;  // one of Reason::All, empty for a winner
  };

  struct Reason {
    static constexpr std::string_view All[] = {"moment_none",    "negative_event", "session_cap", "cooldown",
                                               "wrong_category", "not_eligible",   "outbid",      "no_candidates"};
  };

  static Category CategoryFor(std::string_view moment);
  static Decision Select(std::string_view moment, std::span<const Candidate> candidates, const Limits& limits);
};

}  // namespace QV::Policy
