#pragma once
#include <string>

namespace QV::Policy {

struct JumpAheadCore;

// The one-time offer to skip ahead by beating one much later level within a few tries.
struct JumpAhead {
  static int Attempts(const JumpAheadCore* core);
  static int LandingLevel(const JumpAheadCore* core);
  static int ChallengeLevel(const JumpAheadCore* core);
  static int TriesLeft(const JumpAheadCore* core, int lost);
  static bool RetryAfterFail(const JumpAheadCore* core, int attempts_used);
  static int MedalSkipped(int from_level, int landing);  // 0: none
  // Why the offer is not due, for testers; empty when it is.
  struct Player {
    bool Treatment = false, InstallDay = false;
    int CurrentLevel = 0, FailsSoFar = 0;
    bool OfferedBefore = false, OtherMode = false;
  };
  static std::string WhyNot(const JumpAheadCore* core, const Player& player);

  static std::string Headline(int landing);
  static std::string Sub(const JumpAheadCore* core);
  static std::string TriesCaption(const JumpAheadCore* core);
  static std::string Body(const JumpAheadCore* core, int landing);
  static std::string TriesLeftLabel(int left);
  static std::string AttemptLine(int attempt, int of);
  static std::string WonToast(int landing);
  static std::string LostToast(int own_level);
  static std::string SkippedMedalLine(int medal_level, int shown_level);
};

}  // namespace QV::Policy
