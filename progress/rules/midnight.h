#pragma once
#include <array>
#include <optional>
#include <string_view>
#include <vector>

namespace QV::Policy {

struct CorePolicy;
struct MidnightCore;

// The Midnight experience: no ads, and a shorter ladder of levels up to 30.
struct MidnightThunder {
  using Ladder = std::vector<int>;

  static bool On(const CorePolicy* core, std::string_view stored_arm, bool core_switched_off, bool simple_mode_active,
                 std::string_view override_value, bool override_allowed);

  static std::optional<Ladder> ParseLadder(std::string_view text);  // "1,2,3,5,…,30"
  static bool ValidLadder(const Ladder& ladder);
  // Without a ladder levels follow one another.
  static int NextLevel(const Ladder* ladder, int passed_level);
  static int PreviousLevel(const Ladder* ladder, int current_level);
  static int LevelsPassed(const Ladder* ladder, int current_level);

  static bool NavShows(std::string_view element, bool level_passed);
  static float PlayButtonWidth(float authored, bool midnight_on, bool play_alone);
  static float PlayButtonHeight(float authored, bool midnight_on, bool play_alone);
  static bool MoreMenuShows(std::string_view feature);
  static bool FreeSkipDue(int threshold, int fails_on_level, int level, int last_granted_level);
  static float FailSeconds(const MidnightCore* core);
  static float PassSeconds(const MidnightCore* core);
};

// A tester's choice: "on", "off" or "" for the assigned arm.
struct MidnightOverride {
  static constexpr std::array<std::string_view, 3> Choices = {"", "on", "off"};
  static std::string_view Normalise(std::string_view value);
  static std::string_view Label(std::string_view value);
};

}  // namespace QV::Policy
