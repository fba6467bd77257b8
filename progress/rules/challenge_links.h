#pragma once
#include <string>
#include <string_view>

namespace QV::Policy {

// Links that name one level of the game: https://HOST/jj2/l/LEVEL
struct ChallengeLink {
  static constexpr std::string_view WebHost = "play.tarnwick.example";  // lower case, no port
  static inline bool EmitEnabled = false;                               // while off, shares send the store link

  static std::string Build(int level, int last_level);  // empty when there is no such level
  static int LevelFrom(std::string_view url);           // 0 when the text is no challenge link
  // "invalid", "not_yet_reached" or "replay"
  static std::string_view RouteFor(int level, int current_level, int last_level);
  static std::string_view RouteForUrl(std::string_view url, int current_level, int last_level);
  static std::string ShareUrl(bool enabled, int level, int last_level, std::string_view store_url);

  static bool MatchesAt(std::string_view s, int at, std::string_view what);
  static bool MatchesAtFolded(std::string_view s, int at, std::string_view what);  // capitals of s count as lower case
  static char FoldAscii(char c);
  static int IndexOf(std::string_view s, char c, int from);
};

// The title that travels with a shared link.
struct LinkPreview {
  static std::string Title(int level, int attempts);
  static bool TitleFits(std::string_view title);
  static bool AgreesWithLink(int level, int last_level);
};

}  // namespace QV::Policy
