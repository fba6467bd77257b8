#pragma once
#include <string>
#include <string_view>

namespace QV::Policy {

// Counts a pass once, although the game scene and the menu both report it.
struct PassCount {
  static std::string Stamp(std::string_view day_stamp, int level);
  static bool ShouldCount(std::string_view stored_stamp, std::string_view day_stamp, int level);
};

// The attempts shown after a pass: the larger of the journal's fails and the live counter's.
struct PassRecord {
  static int FinalFailsFor(int recorded_fails, int live_fails, bool have_record);
  static int AttemptsFromFails(int fails);
};

// A quick earlier level offered to a player who is stuck.
struct VictoryLap {
  static bool IsShortEnough(int level, bool is_android);
  static int LapLevelFor(int current_level, int last_passed, bool is_android);  // 0 for none
  struct Player {
    int CurrentLevel = 0, LastPassed = 0, Fails = 0;
    bool IsAndroid = false;
    bool OtherMode = false;       // a replay or the rounds
    bool AlreadyOffered = false;  // in this session
  };
  static bool ShouldOffer(bool enabled, const Player& player);
};

}  // namespace QV::Policy
