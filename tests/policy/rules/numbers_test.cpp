/*
 * Checks that numbers and dates are written and read in one fixed form, since a stored text has to
 * give back the same value. Parsing is strict: a text that does not fit yields no value instead of
 * a near guess.
 */
#include "base/numbers.h"

#include <gtest/gtest.h>

#include "base/dates.h"

namespace QV::Policy {
namespace {

TEST(Numbers, KeepTheirStoredForm) {
  EXPECT_EQ(Text(0.1f), "0.1");
  // The exponent form begins below 0.0001 and has at least two digits.
  EXPECT_EQ(Text(0.00001f), "1E-05");
  EXPECT_EQ(Text(0.0001f), "0.0001");
  EXPECT_EQ(Text(1234567.f), "1234567");
  EXPECT_EQ(Text(1.5e10f), "1.5E+10");
  EXPECT_EQ(Text(-2.5), "-2.5");
  EXPECT_EQ(Text(1.0 / 3), "0.333333333333333");
  // 1.25 is an exact tie and rounds away from zero, where `printf` would give 1.2. A small
  // negative that rounds to zero loses its sign.
  EXPECT_EQ(Fixed(1.25, 1), "1.3");
  EXPECT_EQ(Fixed(-0.04, 1), "0.0");
  EXPECT_EQ(AtMost(1.50, 2), "1.5");
  EXPECT_EQ(AtMost(3, 2), "3");
  EXPECT_EQ(Grouped(-1234567), "-1,234,567");
  EXPECT_EQ(Grouped(999), "999");
}

TEST(Numbers, ReadOnlyWhatIsANumber) {
  EXPECT_EQ(ParseInt(" +42 "), 42);
  EXPECT_EQ(ParseInt("-7"), -7);
  // The last of these is one more than the largest 32-bit integer, so overflow counts as not a
  // number.
  for (const char* wrong : {"", " ", "+-1", "4x", "1.0", "2147483648"}) EXPECT_FALSE(ParseInt(wrong)) << wrong;
  EXPECT_EQ(ParseDouble("1E-05"), 1e-5);
  EXPECT_FALSE(ParseFloat("1e60"));
  EXPECT_EQ(RoundHalfEven(2.5), 2);
  EXPECT_EQ(RoundHalfAway(-2.5), -3);
  // The `%` operator would give -1 here; this result stays within 0 to 6.
  EXPECT_EQ(FloorMod(-1, 7), 6);
  // Counts characters, not bytes: ñ takes two bytes in UTF-8 and must not be cut in half.
  EXPECT_EQ(FirstCharacters("añb", 2), "añ");
}

TEST(Dates, GoToTextAndBack) {
  const auto moment = DateTime::Of(2024, 3, 5, 17, 4, 9);
  EXPECT_EQ(FormatDate(moment, "dd_MM_yyyy HH_mm_ss"), "05_03_2024 17_04_09");
  EXPECT_EQ(FormatDate(moment, "dddd, d MMM yyyy h:mm tt"), "Tuesday, 5 Mar 2024 5:04 PM");
  EXPECT_EQ(ParseDate("05_03_2024 05_04_09_PM", "dd_MM_yyyy hh_mm_ss_tt"), moment);
  for (const char* wrong : {"5_3_2024", "31_02_2024", "05_03_2024 ", "2024-03-05"})
    EXPECT_FALSE(ParseDate(wrong, "dd_MM_yyyy")) << wrong;
  EXPECT_EQ(ParseInstant(FormatInstant(moment)), moment);
  // The offset is taken off: 18:04:09 at +01:00 is 17:04:09 in UTC.
  EXPECT_EQ(ParseInstant("2024-03-05T18:04:09+01:00"), moment);
  EXPECT_EQ(DateTime::Of(1970, 1, 1).DayNumber(), 0);
  // 1 January 1970 was a Thursday, so 4 means that Sunday is 0.
  EXPECT_EQ(DateTime::Of(1970, 1, 1).Weekday(), 4);
  EXPECT_EQ(DateTime::FromDayNumber(19787).Date(), DateTime::Of(2024, 3, 5));
}

}  // namespace
}  // namespace QV::Policy
