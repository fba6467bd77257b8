#pragma once
#include <string>
#include <string_view>

namespace QV {

class QVPreferences;
namespace Policy {
struct ProfileRow;
}

// The permission to notify: how often, where and at which level the game asked, and what came of it. QVPush asks.
struct QVPushPermission {
  // --- the system's dialog
  static bool Requested();
  static void Note_Request(int level);
  static void Note_Ask_Point(std::string_view point, bool dialog_shown);  // only the first dialog's is kept
  static void Note_Answer(QVPreferences& state, bool held);

  // --- every ask, our own card's too, on this system
  static int Asks();
  static int Last_Ask_Level(int before_any = 0);
  static void Count_Ask(int level);

  // --- the phone's own switch for the game
  static void Note_Device_Switch(QVPreferences& state, bool on);

  // --- the push service's token, never logged
  static bool Has_Token();
  static void Keep_Token(std::string_view token);

  static void Tell_Profile(Policy::ProfileRow& row, QVPreferences& state);
  static void Tell_Console(std::string& line);
};

}  // namespace QV
