#include "progress/rules/challenge_links.h"

#include "base/numbers.h"

namespace QV::Policy {
namespace {

constexpr std::string_view kScheme = "https://", kPath = "/jj2/l/";
constexpr std::size_t kMaxDigits = 7, kMaxTitle = 60;

bool EndsLink(std::string_view rest) {
  if (!rest.empty() && rest[0] == '/') rest.remove_prefix(1);
  return rest.empty() || rest[0] == '?' || rest[0] == '#';
}

}  // namespace

std::string ChallengeLink::Build(int level, int last_level) {
  if (level < 1 || level > last_level) return "";
  return std::string(kScheme).append(WebHost).append(kPath) + Text(level);
}

int ChallengeLink::LevelFrom(std::string_view url) {
  if (!MatchesAtFolded(url, 0, kScheme)) return 0;
  const int host = static_cast<int>(kScheme.size()), path = host + static_cast<int>(WebHost.size());
  if (IndexOf(url, '/', host) != path || !MatchesAtFolded(url, host, WebHost) || !MatchesAt(url, path, kPath)) return 0;

  const std::string_view rest = url.substr(path + kPath.size());
  std::size_t digits = 0;
  int level = 0;
  for (; digits < rest.size() && IsDigit(rest[digits]); ++digits) {
    if (digits == kMaxDigits) return 0;
    level = level * 10 + (rest[digits] - '0');
  }
  return digits > 0 && EndsLink(rest.substr(digits)) ? level : 0;
}

std::string_view ChallengeLink::RouteFor(int level, int current_level, int last_level) {
  if (level < 1 || level > last_level) return "invalid";
  return level > current_level ? "not_yet_reached" : "replay";
}

std::string_view ChallengeLink::RouteForUrl(std::string_view url, int current_level, int last_level) {
  return RouteFor(LevelFrom(url), current_level, last_level);
}

std::string ChallengeLink::ShareUrl(bool enabled, int level, int last_level, std::string_view store_url) {
  const std::string link = EmitEnabled && enabled ? Build(level, last_level) : "";
  return link.empty() ? std::string(store_url) : link;
}

bool ChallengeLink::MatchesAt(std::string_view s, int at, std::string_view what) {
  return at >= 0 && static_cast<std::size_t>(at) <= s.size() && s.substr(at).starts_with(what);
}

bool ChallengeLink::MatchesAtFolded(std::string_view s, int at, std::string_view what) {
  if (at < 0 || static_cast<std::size_t>(at) > s.size() || s.size() - at < what.size()) return false;
  for (std::size_t i = 0; i < what.size(); ++i)
    if (FoldAscii(s[at + i]) != what[i]) return false;
  return true;
}

char ChallengeLink::FoldAscii(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + ('a' - 'A')) : c; }

int ChallengeLink::IndexOf(std::string_view s, char c, int from) {
  const std::size_t at = s.find(c, from < 0 ? 0 : from);
  return at == std::string_view::npos ? -1 : static_cast<int>(at);
}

std::string LinkPreview::Title(int level, int attempts) {
  if (level < 1) return "";
  if (attempts < 2) return "Level " + Text(level) + " on jj 2";
  return "Beat Level " + Text(level) + " in fewer than " + Text(attempts) + " tries";
}

bool LinkPreview::TitleFits(std::string_view title) { return !title.empty() && Characters(title) <= kMaxTitle; }

bool LinkPreview::AgreesWithLink(int level, int last_level) {
  const std::string link = ChallengeLink::Build(level, last_level);
  return !link.empty() && ChallengeLink::LevelFrom(link) == level;
}

}  // namespace QV::Policy
