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
  static int LevelAfterWin(const JumpAheadCore* core, int current_level);
  static int MedalSkipped(int from_level, int landing);  // 0: none
  // Why the offer is not due, for testers; empty when it is.
  static std::string WhyNot(const JumpAheadCore* core, bool treatment, bool install_day, int current_level,
                            int fails_so_far, bool offered_before, bool other_mode);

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
