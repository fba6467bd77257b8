#include "base/numbers.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <limits>

namespace QV::Policy {
namespace {

// Digits and exponent of "d.ddde+xx" laid out the way the store keeps them: plain from 1E-05 up to the precision.
std::string General(double value, int precision) {
  if (std::isnan(value)) return "NaN";
  if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
  if (value == 0) return "0";
  char buffer[48];
  std::snprintf(buffer, sizeof buffer, "%.*e", precision - 1, value);
  std::string text = buffer, sign;
  if (text[0] == '-') {
    sign = "-";
    text.erase(0, 1);
  }
  const auto e = text.find('e');
  const int exponent = std::atoi(text.c_str() + e + 1);
  std::string digits = text.substr(0, 1) + (e > 2 ? text.substr(2, e - 2) : "");
  while (digits.size() > 1 && digits.back() == '0') digits.pop_back();
  const int count = static_cast<int>(digits.size());
  if (exponent < -4 || exponent >= precision) {
    std::string out = sign + digits.substr(0, 1);
    if (count > 1) out += "." + digits.substr(1);
    const int size = std::abs(exponent);
    return out + (exponent < 0 ? "E-" : "E+") + (size < 10 ? "0" : "") + std::to_string(size);
  }
  if (exponent < 0) return sign + "0." + std::string(static_cast<std::size_t>(-exponent - 1), '0') + digits;
  if (count <= exponent + 1) return sign + digits + std::string(static_cast<std::size_t>(exponent + 1 - count), '0');
  return sign + digits.substr(0, exponent + 1) + "." + digits.substr(exponent + 1);
}

template <class T>
std::optional<T> ParseWhole(std::string_view text) {
  text = Trim(text);
  if (!text.empty() && text.front() == '+') {
    text.remove_prefix(1);
    if (!text.empty() && text.front() == '-') return std::nullopt;
  }
  T value{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc{} || end != text.data() + text.size() || text.empty()) return std::nullopt;
  return value;
}

template <class Convert>
std::string MapCharacters(std::string_view text, Convert convert) {
  std::string out(text);
  std::transform(out.begin(), out.end(), out.begin(), convert);
  return out;
}

}  // namespace

std::string Text(int value) { return std::to_string(value); }
std::string Text(std::int64_t value) { return std::to_string(value); }
std::string Text(float value) { return General(value, 7); }
std::string Text(double value) { return General(value, 15); }
std::string Text(bool value) { return value ? "True" : "False"; }

std::string Fixed(double value, int decimals) {
  // Works on the shortest decimal text of the value, so that 1.25 is a true half and 1.005 is not 1.00499….
  const double scale = std::pow(10.0, decimals);
  char shortest[64];
  std::snprintf(shortest, sizeof shortest, "%.15g", std::fabs(value) * scale);
  const double whole = std::floor(std::strtod(shortest, nullptr) + 0.5);
  char buffer[400];
  std::snprintf(buffer, sizeof buffer, "%.*f", decimals, whole / scale);
  return (value < 0 && whole != 0 ? "-" : "") + std::string(buffer);
}

std::string AtMost(double value, int decimals) {
  std::string text = Fixed(value, decimals);
  if (text.find('.') == std::string::npos) return text;
  while (text.back() == '0') text.pop_back();
  if (text.back() == '.') text.pop_back();
  return text;
}

std::string Grouped(std::int64_t value) {
  std::string text = std::to_string(value);
  const int first = text[0] == '-' ? 1 : 0;
  for (int i = static_cast<int>(text.size()) - 3; i > first; i -= 3) text.insert(static_cast<std::size_t>(i), ",");
  return text;
}

std::optional<int> ParseInt(std::string_view text) { return ParseWhole<int>(text); }
std::optional<std::int64_t> ParseLong(std::string_view text) { return ParseWhole<std::int64_t>(text); }

std::optional<double> ParseDouble(std::string_view text) {
  text = Trim(text);
  if (!text.empty() && text.front() == '+') text.remove_prefix(1);
  double value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc{} || end != text.data() + text.size() || text.empty()) return std::nullopt;
  return value;
}

std::optional<float> ParseFloat(std::string_view text) {
  const auto value = ParseDouble(text);
  if (!value || (std::isfinite(*value) && std::fabs(*value) > std::numeric_limits<float>::max())) return std::nullopt;
  return static_cast<float>(*value);
}

namespace {
int Saturated(double value) {
  if (std::isnan(value)) return 0;
  if (value >= std::numeric_limits<int>::max()) return std::numeric_limits<int>::max();
  if (value <= std::numeric_limits<int>::min()) return std::numeric_limits<int>::min();
  return static_cast<int>(value);
}
}  // namespace

int RoundHalfEven(double value) { return Saturated(std::nearbyint(value)); }
int RoundHalfAway(double value) { return Saturated(std::round(value)); }

int FloorMod(int value, int modulus) {
  const int rest = value % modulus;
  return rest != 0 && (rest < 0) != (modulus < 0) ? rest + modulus : rest;
}

int SaturatingAdd(int a, int b) { return Saturated(static_cast<double>(a) + static_cast<double>(b)); }

std::string_view Trim(std::string_view text) {
  constexpr std::string_view blanks = " \t\r\n\v\f";
  const auto first = text.find_first_not_of(blanks);
  if (first == std::string_view::npos) return {};
  return text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

std::vector<std::string> Split(std::string_view text, char separator) {
  std::vector<std::string> parts;
  for (;;) {
    const auto at = text.find(separator);
    parts.emplace_back(text.substr(0, at));
    if (at == std::string_view::npos) return parts;
    text.remove_prefix(at + 1);
  }
}

std::string Join(const std::vector<std::string>& parts, std::string_view separator) {
  std::string out;
  for (std::size_t i = 0; i < parts.size(); ++i) {
    if (i > 0) out += separator;
    out += parts[i];
  }
  return out;
}

std::string Join(const std::vector<int>& parts, std::string_view separator) {
  std::vector<std::string> texts;
  for (int part : parts) texts.push_back(Text(part));
  return Join(texts, separator);
}

std::string Lower(std::string_view text) {
  return MapCharacters(text, [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; });
}
std::string Upper(std::string_view text) {
  return MapCharacters(text, [](char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - 32) : c; });
}

std::size_t Characters(std::string_view utf8) {
  return static_cast<std::size_t>(std::count_if(utf8.begin(), utf8.end(), [](char c) { return (c & 0xC0) != 0x80; }));
}

std::string FirstCharacters(std::string_view utf8, std::size_t count) {
  std::size_t end = 0;
  for (; end < utf8.size(); ++end)
    if ((utf8[end] & 0xC0) != 0x80 && count-- == 0) break;
  return std::string(utf8.substr(0, end));
}

void ReplaceAll(std::string& text, std::string_view from, std::string_view to) {
  if (from.empty()) return;
  for (std::size_t at = 0; (at = text.find(from, at)) != std::string::npos; at += to.size())
    text.replace(at, from.size(), to);
}

}  // namespace QV::Policy
