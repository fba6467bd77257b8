#pragma once
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace QV::Policy {

struct StreakPolicy;

// The local days on which a player played, numbered from 1 January 1970: a set that only grows. A flight or a clock
// that was wrong may leave days in it that have not come yet. They stay, and are not read.
struct PlayerDays {
  // From "03_05_2024,03_07_2024": as they were added, each once.
  static std::vector<int> Read(std::string_view played_dates);
  static std::string Stored(std::span<const int> days);
  // Those that have come, the first one first. Tomorrow may have: it begins further east.
  static std::vector<int> Known(std::span<const int> added, int today);
  static int InstallDay(int first_launch, std::span<const int> added, int today);  // 0: unknown
};

// The streak of days. It is worked out from them anew each time, so that none of it is lost to a day that was wrong.
struct PlayStreak {
  // What it was known to be when a day ended: whatever came before that need not be worked out.
  struct Base {
    int Day = 0, Streak = 0;
    bool operator==(const Base&) const = default;
  };
  struct Run {
    int Streak = 0;
    int Missed = 0, Before = 0;  // the days missed before the last one played, and the streak until then
    int Grown = 1;               // days at once: a clock that ran ahead may have added tomorrow already
  };

  static Run Of(const StreakPolicy* policy, std::span<const int> known, std::span<const Base> bases);
  static void Remember(std::vector<Base>& bases, Base ended);
  static std::vector<Base> Read(std::string_view stored);  // "19787:12,19790:13"
  static std::string Stored(std::span<const Base> bases);
};

}  // namespace QV::Policy
