#include "base/dates.h"

#include <array>
#include <chrono>
#include <cstdio>

#include "base/numbers.h"

namespace QV::Policy {
namespace {

using std::chrono::year_month_day, std::chrono::sys_days, std::chrono::days;

constexpr std::int64_t kDaysBefore1970 = 719162;  // from 1 January of the year 1
constexpr std::array kMonths{"January", "February", "March",     "April",   "May",      "June",
                             "July",    "August",   "September", "October", "November", "December"};
constexpr std::array kDays{"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};

year_month_day Civil(DateTime moment) { return year_month_day{sys_days{days{moment.DayNumber()}}}; }

std::string Padded(int value, std::size_t width) {
  std::string text = std::to_string(value);
  return text.size() < width ? std::string(width - text.size(), '0') + text : text;
}

std::size_t RunLength(std::string_view pattern, std::size_t at) {
  std::size_t end = at;
  while (end < pattern.size() && pattern[end] == pattern[at]) ++end;
  return end - at;
}

struct Fields {
  int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0, fraction = 0;
  bool pm = false, twelve = false;
};

// Two-letter fields are exactly two digits; one-letter fields one or two.
std::optional<int> Digits(std::string_view& text, std::size_t least, std::size_t most) {
  int value = 0;
  std::size_t count = 0;
  while (count < most && count < text.size() && text[count] >= '0' && text[count] <= '9')
    value = value * 10 + (text[count++] - '0');
  if (count < least) return std::nullopt;
  text.remove_prefix(count);
  return value;
}

template <std::size_t N>
std::optional<int> Name(std::string_view& text, const std::array<const char*, N>& names, bool whole) {
  for (std::size_t i = 0; i < N; ++i) {
    const std::string_view name = whole ? std::string_view(names[i]) : std::string_view(names[i]).substr(0, 3);
    if (Lower(text.substr(0, name.size())) != Lower(name)) continue;
    text.remove_prefix(name.size());
    return static_cast<int>(i);
  }
  return std::nullopt;
}

bool Read(char letter, std::size_t run, std::string_view& text, Fields& out) {
  const auto number = [&](int& field) {
    const auto value = Digits(text, run == 1 ? 1 : run, run == 1 ? 2 : run);
    if (value) field = *value;
    return value.has_value();
  };
  int ignored = 0;
  switch (letter) {
    case 'y':
      return number(out.year);
    case 'M':
      if (run < 3) return number(out.month);
      if (const auto month = Name(text, kMonths, run > 3)) return out.month = *month + 1, true;
      return false;
    case 'd':
      return run < 3 ? number(out.day) : Name(text, kDays, run > 3).has_value();
    case 'H':
      return number(out.hour);
    case 'h':
      return out.twelve = true, number(out.hour) && out.hour >= 1 && out.hour <= 12;
    case 'm':
      return number(out.minute);
    case 's':
      return number(out.second);
    case 'f': {
      if (!number(run == 0 ? ignored : out.fraction)) return false;
      for (std::size_t i = run; i < 7; ++i) out.fraction *= 10;
      return true;
    }
    case 't': {
      const std::string mark = Lower(text.substr(0, 2));
      if (mark != "am" && mark != "pm") return false;
      out.pm = mark == "pm";
      text.remove_prefix(2);
      return true;
    }
    default:
      return false;
  }
}

bool IsField(char c) { return std::string_view("yMdHhmsft").find(c) != std::string_view::npos; }

}  // namespace

int DaysInMonth(int year, int month) {
  const auto last = std::chrono::year{year} / std::chrono::month{static_cast<unsigned>(month)} / std::chrono::last;
  return static_cast<int>(static_cast<unsigned>(last.day()));
}

DateTime DateTime::Of(int year, int month, int day, int hour, int minute, int second, int millisecond) {
  const sys_days date = std::chrono::year{year} / month / day;
  return {(date.time_since_epoch().count() + kDaysBefore1970) * kDay + hour * kHour + minute * kMinute +
          second * kSecond + millisecond * (kSecond / 1000)};
}
DateTime DateTime::FromDayNumber(std::int64_t number) { return {(number + kDaysBefore1970) * kDay}; }

int DateTime::Year() const { return static_cast<int>(Civil(*this).year()); }
int DateTime::Month() const { return static_cast<int>(static_cast<unsigned>(Civil(*this).month())); }
int DateTime::Day() const { return static_cast<int>(static_cast<unsigned>(Civil(*this).day())); }
int DateTime::Hour() const { return static_cast<int>(ticks / kHour % 24); }
int DateTime::Minute() const { return static_cast<int>(ticks / kMinute % 60); }
int DateTime::Second() const { return static_cast<int>(ticks / kSecond % 60); }
int DateTime::Weekday() const { return static_cast<int>((ticks / kDay + 1) % 7); }
std::int64_t DateTime::DayNumber() const { return ticks / kDay - kDaysBefore1970; }
DateTime DateTime::Date() const { return {ticks / kDay * kDay}; }
double DateTime::SecondsSince(DateTime earlier) const { return static_cast<double>(ticks - earlier.ticks) / kSecond; }
DateTime DateTime::AddDays(std::int64_t days) const { return {ticks + days * kDay}; }
DateTime DateTime::AddSeconds(double seconds) const {
  return {ticks + static_cast<std::int64_t>(seconds * static_cast<double>(kSecond))};
}

std::string FormatDate(DateTime moment, std::string_view pattern) {
  std::string out;
  for (std::size_t i = 0; i < pattern.size();) {
    const char letter = pattern[i];
    if (!IsField(letter)) {
      out += letter;
      ++i;
      continue;
    }
    const std::size_t run = RunLength(pattern, i);
    i += run;
    const int hour = moment.Hour(), twelve = hour % 12 == 0 ? 12 : hour % 12;
    switch (letter) {
      case 'y':
        out += run == 2 ? Padded(moment.Year() % 100, 2) : Padded(moment.Year(), run);
        break;
      case 'M':
        if (run < 3)
          out += Padded(moment.Month(), run);
        else
          out += std::string_view(kMonths[moment.Month() - 1]).substr(0, run == 3 ? 3 : 99);
        break;
      case 'd':
        if (run < 3)
          out += Padded(moment.Day(), run);
        else
          out += std::string_view(kDays[moment.Weekday()]).substr(0, run == 3 ? 3 : 99);
        break;
      case 'H':
        out += Padded(hour, run);
        break;
      case 'h':
        out += Padded(twelve, run);
        break;
      case 'm':
        out += Padded(moment.Minute(), run);
        break;
      case 's':
        out += Padded(moment.Second(), run);
        break;
      case 'f':
        out += Padded(static_cast<int>(moment.ticks % DateTime::kSecond), 7).substr(0, run);
        break;
      default:
        out += std::string_view(hour < 12 ? "AM" : "PM").substr(0, run);
        break;
    }
  }
  return out;
}

std::optional<DateTime> ParseDate(std::string_view text, std::string_view pattern) {
  Fields f;
  for (std::size_t i = 0; i < pattern.size();) {
    if (!IsField(pattern[i])) {
      if (text.empty() || text.front() != pattern[i]) return std::nullopt;
      text.remove_prefix(1);
      ++i;
      continue;
    }
    const std::size_t run = RunLength(pattern, i);
    if (!Read(pattern[i], run, text, f)) return std::nullopt;
    i += run;
  }
  if (f.twelve) f.hour = f.hour % 12 + (f.pm ? 12 : 0);
  if (!text.empty() || f.year < 1 || f.year > 9999 || f.month < 1 || f.month > 12 || f.day < 1 ||
      f.day > DaysInMonth(f.year, f.month) || f.hour > 23 || f.minute > 59 || f.second > 59)
    return std::nullopt;
  DateTime moment = DateTime::Of(f.year, f.month, f.day, f.hour, f.minute, f.second);
  moment.ticks += f.fraction;
  return moment;
}

std::string FormatInstant(DateTime utc) { return FormatDate(utc, "yyyy-MM-ddTHH:mm:ss.fffffffZ"); }

std::optional<DateTime> ParseInstant(std::string_view text) {
  std::int64_t offset = 0;
  if (!text.empty() && text.back() == 'Z') {
    text.remove_suffix(1);
  } else if (text.size() > 6 && (text[text.size() - 6] == '+' || text[text.size() - 6] == '-')) {
    const auto zone = ParseDate(text.substr(text.size() - 5), "HH:mm");
    if (!zone) return std::nullopt;
    offset =
        (zone->Hour() * DateTime::kHour + zone->Minute() * DateTime::kMinute) * (text[text.size() - 6] == '-' ? -1 : 1);
    text.remove_suffix(6);
  }
  for (const char* pattern : {"yyyy-MM-ddTHH:mm:ss.fffffff", "yyyy-MM-ddTHH:mm:ss.fff", "yyyy-MM-ddTHH:mm:ss"})
    if (const auto moment = ParseDate(text, pattern)) return DateTime{moment->ticks - offset};
  return std::nullopt;
}

}  // namespace QV::Policy
