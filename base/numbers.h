#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Numbers as text and back, the same on every device whatever its language. Stored files and remote payloads
// depend on these forms to the last digit.
namespace QV::Policy {

constexpr bool IsDigit(char c) { return c >= '0' && c <= '9'; }
std::string Text(int value);
std::string Text(std::int64_t value);
std::string Text(float value);   // at most 7 significant digits: "0.1", "1E-05", "1.5E+10"
std::string Text(double value);  // at most 15 significant digits
std::string Text(bool value);    // "True" or "False"

// Fixed(1.25, 1) is "1.3": always that many decimals, halves away from zero.
std::string Fixed(double value, int decimals);
// AtMost(1.50, 2) is "1.5": up to that many decimals, without closing zeros ("0.##").
std::string AtMost(double value, int decimals);
// Grouped(12345) is "12,345".
std::string Grouped(std::int64_t value);

// Blanks around the number and a sign are accepted; anything else, or a value out of range, is no number.
std::optional<int> ParseInt(std::string_view text);
std::optional<std::int64_t> ParseLong(std::string_view text);
std::optional<double> ParseDouble(std::string_view text);
std::optional<float> ParseFloat(std::string_view text);

int RoundHalfEven(double value);
int RoundHalfAway(double value);
int FloorMod(int value, int modulus);
int SaturatingAdd(int a, int b);

std::string_view Trim(std::string_view text);
std::vector<std::string> Split(std::string_view text, char separator);  // keeps empty entries; "" gives one empty entry
std::string Join(const std::vector<std::string>& parts, std::string_view separator);
std::string Join(const std::vector<int>& parts, std::string_view separator);
std::string Lower(std::string_view text);  // ASCII letters only
std::string Upper(std::string_view text);
std::size_t Characters(std::string_view utf8);                          // characters, not bytes
std::string FirstCharacters(std::string_view utf8, std::size_t count);  // never cuts a character in two
void ReplaceAll(std::string& text, std::string_view from, std::string_view to);

}  // namespace QV::Policy
