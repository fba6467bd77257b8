#include "menu/rules/result_texts.h"

#include <algorithm>

#include "base/numbers.h"

namespace QV::Policy {
namespace {

struct Span {
  int count;
  std::string_view unit;
  std::string Words() const { return Text(count) + " " + std::string(unit) + (count == 1 ? "" : "s"); }
};

// In the largest unit of which there is a whole one. A clock that was set back makes 0 seconds.
Span Between(DateTime from, DateTime to) {
  const auto seconds = std::max<std::int64_t>((to.ticks - from.ticks) / DateTime::kSecond, 0);
  const auto whole = [&](std::int64_t unit) { return static_cast<int>(seconds / unit); };
  if (seconds >= 86400) return {whole(86400), "day"};
  if (seconds >= 3600) return {whole(3600), "hour"};
  if (seconds >= 60) return {whole(60), "minute"};
  return {whole(1), "second"};
}

struct Boast {
  int level;
  const char *passed, *failed;
};
constexpr Boast kBoasts[] = {{31, "LEVEL 31. FINALLY.", "LEVEL 31 IS EVIL."},
                             {35, "LEVEL 35. I'M BUILT DIFFERENT.", "LEVEL 35 IS NO JOKE."},
                             {39, "LEVEL 39. SEND HELP.", "LEVEL 39 BROKE ME."},
                             {43, "LEVEL 43. I'M NOT OKAY.", "LEVEL 43. I QUIT. (I CAN'T QUIT.)"},
                             {47, "LEVEL 47. WHAT HOW WHY.", "LEVEL 47 IS ACTUALLY IMPOSSIBLE."},
                             {49, "LEVEL 49. ALMOST THERE.", "LEVEL 49. SO CLOSE. SO FAR."},
                             {54, "LEVEL 54. YES REALLY.", "LEVEL 54 IS PERSONAL NOW."}};

std::string BoastOf(int level, const char* Boast::*words, std::string_view otherwise) {
  const auto own = std::ranges::find(kBoasts, level, &Boast::level);
  return own != std::end(kBoasts) ? *own.*words : std::string(otherwise) + Text(level) + "!";
}

}  // namespace

std::string ResultTexts::StartedAgo(DateTime first_attempt, DateTime now) {
  return "You started " + Between(first_attempt, now).Words() + " ago";
}

std::string ResultTexts::PassedIn(int level, DateTime first_attempt, DateTime passed) {
  const Span took = Between(first_attempt, passed);
  return "Level " + Text(level) + " passed in " + (took.unit == "day" && took.count == 1 ? "a day" : took.Words());
}

std::string ResultTexts::PassedOnAttempt(int number, bool after_time) {
  return (after_time ? "on your " : "Passed on your ") + ToOrdinal(number) + " attempt!";
}

std::string ResultTexts::FailedTimes(int fails, bool after_start) {
  return (after_start ? "and have failed " : "You have failed ") +
         (fails == 1 ? std::string("just once...") : Text(fails) + " times...");
}

std::string ResultTexts::ToOrdinal(int number) {
  if (number < 1) return Text(number);
  const int tens = number % 100, ones = number % 10;
  constexpr const char* kEnds[] = {"th", "st", "nd", "rd"};
  return Text(number) + (tens / 10 != 1 && ones < 4 ? kEnds[ones] : "th");
}

std::string ResultTexts::GetShareText(int level) { return BoastOf(level, &Boast::passed, "I PASSED L"); }
std::string ResultTexts::GetFailShareText(int level) { return BoastOf(level, &Boast::failed, "I FAILED L"); }

}  // namespace QV::Policy
