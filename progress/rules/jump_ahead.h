#pragma once
#include <string>

namespace QV::Policy {

struct CorePolicy;

// The one-time offer to skip ahead by beating one much later level within a few tries.
struct JumpAhead {
  static int Attempts(const CorePolicy* core);
  static int LandingLevel(const CorePolicy* core);
  static int ChallengeLevel(const CorePolicy* core);
  static int TriesLeft(const CorePolicy* core, int lost);
  static bool RetryAfterFail(const CorePolicy* core, int attempts_used);
  static int LevelAfterWin(const CorePolicy* core, int current_level);
  static int MedalSkipped(int from_level, int landing);  // 0: none
  // Why the offer is not due, for testers; empty when it is.
  static std::string WhyNot(const CorePolicy* core, bool treatment, bool install_day, int current_level,
                            int fails_so_far, bool offered_before, bool other_mode);

  static std::string Headline(int landing);
  static std::string Sub(const CorePolicy* core);
  static std::string TriesCaption(const CorePolicy* core);
  static std::string Body(const CorePolicy* core, int landing);
  static std::string TriesLeftLabel(int left);
  static std::string AttemptLine(int attempt, int of);
  static std::string WonToast(int landing);
  static std::string LostToast(int own_level);
  static std::string SkippedMedalLine(int medal_level, int shown_level);
};

}  // namespace QV::Policy
