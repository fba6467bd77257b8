#pragma once
#include <string>

#include "base/dates.h"

namespace QV::Policy {

// The words under the ball after a fail and a pass, and the one-line boasts about them.
struct ResultTexts {
  static std::string StartedAgo(DateTime first_attempt, DateTime now);              // "You started 3 days ago"
  static std::string PassedIn(int level, DateTime first_attempt, DateTime passed);  // "Level 42 passed in 2 minutes"
  static std::string PassedOnAttempt(int number, bool after_time);                  // "on your 3rd attempt!"
  static std::string FailedTimes(int fails, bool after_start);                      // "and have failed 12 times..."
  static std::string ToOrdinal(int number);                                         // "3rd"
  static std::string GetShareText(int level);                                       // asleep
  static std::string GetFailShareText(int level);                                   // asleep
};

}  // namespace QV::Policy
