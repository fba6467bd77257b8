#pragma once
#include <climits>
#include <string_view>

namespace QV::Policy {

struct InterstitialPolicy;
struct WallPolicy;

// A natural break of the game, and the player who comes to it.
struct InterstitialBreak {
  int Counter = 0;                 // breaks since the last interstitial, this one included
  int SecondsSinceLast = INT_MAX;  // never shown
  float SessionSeconds = 0;
  int FailsThisSession = 0;
  int DayOfLife = 0;
  bool DayFirstSession = false;
  int PlayStreak = 0;
  int CurrentLevel = 0;
  int FailCount = 0;
  bool Returner = false;
  bool LevelPassed = false;
  int AdsThisSession = 0;
  bool FirstSession = false;
  bool DeclinedContinue = false;
  bool CollapsibleJustShown = false;
  int DaysPlayedIndex = 0;
};

// Holds that keep interstitials away from players who would mind them most.
struct InterstitialGates {
  enum class Hold { None, InstallDayLevel, InstallDayCap, LevelFails, ReturningCap };
  static std::string_view Name(Hold hold);

  static Hold HoldFor(const InterstitialPolicy* policy, const InterstitialBreak& now, int interval);
  // Fails without an ad, more of them in the first session of a day.
  static int DayRunwayGrace(const InterstitialPolicy* policy, int grace, bool day_first_session, int play_streak);
};

// Whether an interstitial is due at a natural break of the game.
struct InterstitialLoop {
  using Input = InterstitialBreak;
  enum class Outcome {
    Show,
    HeldMinGap,
    HeldWarmup,
    HeldGrace,
    HeldDeclinedContinue,
    HeldMinLevel,
    HeldInterval,
    HeldLevelPassed,
    HeldSessionCap,
    HeldPeakRestore,
    HeldAfterCollapsible
  };
  struct Result {
    InterstitialLoop::Outcome Outcome = InterstitialLoop::Outcome::Show;
    int Grace = 0;
    int Warmup = 0;    // seconds
    int MinGap = 0;    // seconds
    int Interval = 0;  // breaks; 0 before the gate
    InterstitialGates::Hold PeakHold = InterstitialGates::Hold::None;
    bool ReachedGate = false;
  };
  static std::string_view Name(Outcome outcome);

  static Result Decide(const InterstitialPolicy* policy, const WallPolicy* wall, const Input& input);
  // The interval on a played day: a little shorter once the journey is long enough.
  static int JourneyInterval(const InterstitialPolicy* policy, int interval, int days_played_index);
};

}  // namespace QV::Policy
