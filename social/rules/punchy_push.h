#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace QV::Policy {

struct RemindersCore;

// The teasing copy of the early-exit reminder. A line is "Title~Body"; {L} stands for the level.
struct PunchyPush {
  struct Line {
    std::string Id;
    std::string Title;
    std::string Body;
  };

  static const std::vector<std::string>& DefaultLines();
  static bool Punchy(int force, bool treatment);  // force: 0 none, 1 punchy, 2 standard
  static std::vector<std::string> Parse(std::string_view list);
  static bool Valid(std::string_view line);
  static std::string Expand(std::string_view text, int level);
  static std::string IdFor(std::string_view title);
  static Line Choose(const RemindersCore* core, int level, int index_roll, std::string_view last_id);
  static std::string TitleOf(std::string_view line);
  static std::string BodyOf(std::string_view line);
};

}  // namespace QV::Policy
