#pragma once
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace QV::Policy {

// A civil date and time without a zone: whoever makes it says whether it is local or UTC.
// Counts 100-nanosecond ticks from 1 January of the year 1; tick 0 is "never".
struct DateTime {
  std::int64_t ticks = 0;

  static constexpr std::int64_t kSecond = 10'000'000, kMinute = 60 * kSecond, kHour = 60 * kMinute, kDay = 24 * kHour;

  static DateTime Of(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, int millisecond = 0);
  static DateTime FromDayNumber(std::int64_t days_since_1970);

  int Year() const;
  int Month() const;
  int Day() const;
  int Hour() const;
  int Minute() const;
  int Second() const;
  int Weekday() const;             // 0 Sunday … 6 Saturday
  std::int64_t DayNumber() const;  // civil days since 1 January 1970; differences of these are "days between"
  DateTime Date() const;           // the same day at midnight
  double SecondsSince(DateTime earlier) const;
  DateTime AddDays(std::int64_t days) const;  // civil days
  DateTime AddSeconds(double seconds) const;

  auto operator<=>(const DateTime&) const = default;
};

int DaysInMonth(int year, int month);

// Patterns of repeated letters, English names, always the same in every country:
// yyyy yy · MMMM MMM MM M · dddd ddd dd d · HH H · hh h · mm m · ss s · fff fffffff · tt; other characters stand for
// themselves.
std::string FormatDate(DateTime moment, std::string_view pattern);
// Reads exactly that pattern: no leniency about zeros or blanks.
std::optional<DateTime> ParseDate(std::string_view text, std::string_view pattern);

// The round-trip form of an instant: "2026-03-06T09:00:00.0000000Z".
std::string FormatInstant(DateTime utc);
std::optional<DateTime> ParseInstant(std::string_view text);  // answers UTC; accepts "Z" or an offset

}  // namespace QV::Policy
