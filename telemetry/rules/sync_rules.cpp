/*
 * Stateless decisions for the profile sync: how long to wait between sends or after failures,
 * whether a resume earns a send, and which channel, country and language the device is reported
 * under. Each answer follows from the arguments alone, so the caller keeps the failure count, the
 * days and the clock. Device texts that fit no known form end in a fixed fallback or an empty
 * text, not an error.
 */
#include "telemetry/rules/sync_rules.h"

#include <algorithm>
#include <iterator>

#include "base/numbers.h"

namespace QV::Policy {

int SyncRules::BackoffSeconds(int consecutive_failures) {
  if (consecutive_failures < 1) return 0;
  // Failures 1, 2 and 3 wait 60, 120 and 300 seconds; from the fourth on it stays at 900, because
  // the count is capped at the table's length before it becomes an index.
  return BackoffScheduleSeconds[std::min<int>(consecutive_failures, std::size(BackoffScheduleSeconds)) - 1];
}

int SyncRules::SecondsBetweenSends(int day_of_life, int install_day_seconds, int normal_seconds) {
  constexpr int kLeast = 120;
  // The shorter interval holds on day 0 alone, and just when it is set and really shorter. With a
  // normal 900, a setting of 300 gives 300, 30 is raised to 120, and 0 or 1000 give 900.
  if (day_of_life != 0 || install_day_seconds < 1 || install_day_seconds >= normal_seconds) return normal_seconds;
  return std::max(install_day_seconds, kLeast);
}

bool SyncRules::ShouldSendOnResume(std::string_view last_success, std::string_view last_attempt,
                                   std::string_view today) {
  // Days are compared for equality, not order, so a clock set back to another day also counts as
  // new. An attempt blocks the day even if it failed; an unknown today sends nothing.
  return !today.empty() && today != last_success && today != last_attempt;
}

std::string_view BuildChannel::Resolve(bool is_editor, bool is_debug_build, bool is_ios,
                                       std::string_view install_mode) {
  // The order decides: an editor that is also a debug build is "editor", and the install mode
  // matters for neither. Off iOS the mode is ignored, so what is left there is "production".
  if (is_editor) return "editor";
  if (is_debug_build) return "debug";
  const bool trial = install_mode == "DeveloperBuild" || install_mode == "Adhoc" || install_mode == "Enterprise";
  return is_ios && trial ? "sandbox" : "production";
}

std::string DeviceCountry::Normalise(std::string_view raw) {
  const std::string code = Upper(Trim(raw));
  const bool letters = std::ranges::all_of(code, [](char c) { return c >= 'A' && c <= 'Z'; });
  // " de " comes out as "DE", while "DEU" and "D1" come out empty. The length test is what rejects
  // an empty text, since all_of holds for no letters at all.
  return code.size() == 2 && letters && code != "IV" ? code : "";  // IV: of no country
}

std::string_view DeviceLanguage::Code(std::string_view language) {
  // The names are keys to match against, not text to show: both spellings of Hungarian lead to
  // "hu", and a row taken out sends its input to "other". The table is static, so the returned
  // views outlive the call.
  static constexpr std::string_view kCodes[][2] = {{"Afrikaans", "af"},
                                                   {"Arabic", "ar"},
                                                   {"Basque", "eu"},
                                                   {"Belarusian", "be"},
                                                   {"Bulgarian", "bg"},
                                                   {"Catalan", "ca"},
                                                   {"Chinese", "zh"},
                                                   {"ChineseSimplified", "zh-hans"},
                                                   {"ChineseTraditional", "zh-hant"},
                                                   {"Czech", "cs"},
                                                   {"Danish", "da"},
                                                   {"Dutch", "nl"},
                                                   {"English", "en"},
                                                   {"Estonian", "et"},
                                                   {"Faroese", "fo"},
                                                   {"Finnish", "fi"},
                                                   {"French", "fr"},
                                                   {"German", "de"},
                                                   {"Greek", "el"},
                                                   {"Hebrew", "he"},
                                                   {"Hindi", "hi"},
                                                   {"Hungarian", "hu"},
                                                   {"Hugarian", "hu"},
                                                   {"Icelandic", "is"},
                                                   {"Indonesian", "id"},
                                                   {"Italian", "it"},
                                                   {"Japanese", "ja"},
                                                   {"Korean", "ko"},
                                                   {"Latvian", "lv"},
                                                   {"Lithuanian", "lt"},
                                                   {"Norwegian", "no"},
                                                   {"Polish", "pl"},
                                                   {"Portuguese", "pt"},
                                                   {"Romanian", "ro"},
                                                   {"Russian", "ru"},
                                                   {"SerboCroatian", "sh"},
                                                   {"Slovak", "sk"},
                                                   {"Slovenian", "sl"},
                                                   {"Spanish", "es"},
                                                   {"Swedish", "sv"},
                                                   {"Thai", "th"},
                                                   {"Turkish", "tr"},
                                                   {"Ukrainian", "uk"},
                                                   {"Vietnamese", "vi"},
                                                   {"Unknown", "unknown"}};
  if (Trim(language).empty()) return "unknown";
  // The match is exact, case included: "German" and "de" give "de", "german" gives "other".
  // Matching codes too means an earlier answer can be passed in again and comes back unchanged.
  for (const auto& [name, code] : kCodes)
    if (language == name || language == code) return code;
  return "other";
}

}  // namespace QV::Policy
