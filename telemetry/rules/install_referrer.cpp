/*
 * Reads the install link's referrer text: who sent the player, and which level they were
 * challenged to. Both answers go through one key lookup, which decodes the text and then splits it
 * into pairs. A separate check lets a stored source through to the profile if it is a known one.
 */
#include "telemetry/rules/install_referrer.h"

#include <algorithm>

#include "base/numbers.h"

namespace QV::Policy {
namespace {

int HexValue(char c) {
  if (IsDigit(c)) return c - '0';
  const char lower = static_cast<char>(c | 0x20);
  return lower >= 'a' && lower <= 'f' ? lower - 'a' + 10 : -1;
}

}  // namespace

bool InstallReferrer::IsSource(std::string_view value) {
  return std::ranges::find(Source::All, value) != Source::All.end();
}

std::string InstallReferrer::ForProfile(std::string_view stored) { return IsSource(stored) ? std::string(stored) : ""; }

std::string InstallReferrer::PercentDecode(std::string_view text) {
  std::string plain;
  for (std::size_t i = 0; i < text.size(); ++i) {
    // "%3D" becomes "="; a broken or cut-off escape such as "%G1" or a final "%4" stays as it
    // stands.
    const int high = text[i] == '%' && i + 2 < text.size() ? HexValue(text[i + 1]) : -1;
    const int low = high >= 0 ? HexValue(text[i + 2]) : -1;
    plain += low >= 0 ? static_cast<char>(high * 16 + low) : text[i];
    if (low >= 0) i += 2;
  }
  return plain;
}

std::string InstallReferrer::ValueOf(std::string_view referrer, std::string_view key) {
  if (key.empty()) return "";
  // Decoding comes before the split because in a wholly escaped referrer the separators themselves
  // are "%26" and "%3D".
  for (const std::string& pair : Split(PercentDecode(referrer), '&'))
    if (pair.starts_with(key) && pair.size() > key.size() && pair[key.size()] == '=')
      return pair.substr(key.size() + 1);
  return "";
}

std::string_view InstallReferrer::ClassifySource(std::string_view referrer) {
  const std::string source = ValueOf(referrer, "utm_source");
  if (source.empty()) return "none";
  // Each answer here must also stand in Source::All, or ForProfile blanks it.
  return source == "in_app_share" ? "our_share" : source == "google-play" ? "play_organic" : "other_campaign";
}

int InstallReferrer::ChallengeLevelFrom(std::string_view referrer) {
  constexpr std::size_t kMostDigits = 7;
  const std::string level = ValueOf(referrer, "l");
  const bool digits = level.find_first_not_of("0123456789") == level.npos;
  // Seven digits fit an int with room to spare; longer or signed texts give 0.
  return digits && level.size() <= kMostDigits ? ParseInt(level).value_or(0) : 0;
}

}  // namespace QV::Policy
