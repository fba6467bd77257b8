/*
 * Sets the terms of the skip-ahead offer, decides whether it is due and words its texts. The
 * numbers come from the core record through OrShipped, and the first three getters put a floor
 * under them, so that texts and checks built on those getters agree. WhyNot gives the verdict as a
 * reason, where an empty string means the offer is due.
 */
#include "progress/rules/jump_ahead.h"

#include <algorithm>

#include "base/numbers.h"
#include "policy/rules/core/jump_ahead.h"
#include "progress/rules/medals.h"

namespace QV::Policy {

int JumpAhead::Attempts(const JumpAheadCore* core) { return std::max(1, OrShipped(core).jump_ahead_attempts); }
int JumpAhead::LandingLevel(const JumpAheadCore* core) { return std::max(3, OrShipped(core).jump_ahead_to_level); }
int JumpAhead::ChallengeLevel(const JumpAheadCore* core) {
  return std::max(2, OrShipped(core).jump_ahead_challenge_level);
}

int JumpAhead::TriesLeft(const JumpAheadCore* core, int lost) {
  // Stays at 1 or more even when lost exceeds the attempts, so it suits display alone;
  // RetryAfterFail is what tells that the tries are used up. A negative lost counts as 0.
  return std::max(1, Attempts(core) - std::max(0, lost));
}
bool JumpAhead::RetryAfterFail(const JumpAheadCore* core, int attempts_used) { return attempts_used < Attempts(core); }

int JumpAhead::MedalSkipped(int from_level, int landing) {
  int skipped = 0;
  // Boundaries rise, so the last match is the highest medal skipped: from level 12 to 50 the loop
  // passes 15 and 30 and ends on 50. The starting level's own boundary is left out because that
  // medal is already held, while the landing level's counts because arriving there earns it.
  for (int boundary : MedalArc::Boundaries)
    if (boundary > from_level && boundary <= landing) skipped = boundary;
  return skipped;
}

std::string JumpAhead::WhyNot(const JumpAheadCore* core, const Player& player) {
  // The tests run in order and the first that fails gives the answer, so a tester sees one reason
  // at a time.
  const JumpAheadCore& record = OrShipped(core);
  const int current_level = player.CurrentLevel, fails_so_far = player.FailsSoFar;
  if (!player.Treatment) return "not in force on this device (FORCE ON, or the jump717 treatment)";
  if (player.OtherMode) return "a replay, the daily, jj+ or Midnight-Thunder is on";
  if (player.OfferedBefore) return "already offered on this player (RESET, or FORCE ON again)";
  if (!player.InstallDay) return "not install day";
  // A negative count is refused too, rather than passing as few fails.
  if (fails_so_far < 0 || fails_so_far > record.jump_ahead_max_fails)
    return Text(fails_so_far) + " fails so far (allowed " + Text(record.jump_ahead_max_fails) + ")";
  if (current_level != record.jump_ahead_offer_level)
    return "on L" + Text(current_level) + " - it greets the arrival at L" + Text(record.jump_ahead_offer_level);
  // The landing must be at least two levels ahead: from level 5, landing on 6 is what a normal
  // pass gives, so 7 is the first real skip. The challenge itself must also lie ahead.
  const bool skips = current_level < ChallengeLevel(core) && current_level + 1 < LandingLevel(core);
  return skips ? "" : "nothing to skip from here";
}

std::string JumpAhead::Headline(int landing) { return "Skip to Level " + Text(landing); }

std::string JumpAhead::Sub(const JumpAheadCore* core) {
  return "Pass this challenge in " + Text(Attempts(core)) + (Attempts(core) == 1 ? " try." : " tries.");
}

std::string JumpAhead::TriesCaption(const JumpAheadCore* core) {
  return Text(Attempts(core)) + (Attempts(core) == 1 ? " TRY" : " TRIES");
}

std::string JumpAhead::Body(const JumpAheadCore* core, int landing) {
  return "Beat the challenge in " + Text(Attempts(core)) + (Attempts(core) == 1 ? " try" : " tries") +
         " and skip straight to Level " + Text(landing) + ".";
}

std::string JumpAhead::TriesLeftLabel(int left) { return left == 1 ? "TRY LEFT" : "TRIES LEFT"; }

std::string JumpAhead::AttemptLine(int attempt, int of) {
  // This test comes first so that the last attempt never reads as a count. With 3 tries the lines
  // are "3 tries - go!", "2 tries left" and "Last try!"; the + 1 below counts the attempt about to
  // be played.
  if (of < 2 || attempt >= of) return "Last try!";
  return attempt < 2 ? Text(of) + " tries - go!" : Text(of - attempt + 1) + " tries left";
}

std::string JumpAhead::WonToast(int landing) { return "Skipped to Level " + Text(landing) + "!"; }
std::string JumpAhead::LostToast(int own_level) { return "No harm done - back to Level " + Text(own_level) + "."; }

std::string JumpAhead::SkippedMedalLine(int medal_level, int shown_level) {
  // The medal's boundary picks the name, while shown_level is only printed, so the two may differ.
  // A level below the first boundary has no name and falls back to "A medal".
  const std::string_view name = MedalArc::NameFor(medal_level);
  return "You skipped past Level " + Text(shown_level) + ". " + std::string(name.empty() ? "A medal" : name) +
         " is yours.";
}

}  // namespace QV::Policy
