/*
 * Declares the game's policy questions as static functions that keep no state of their own: the
 * caller passes in the remote record and the player's counters, and updates those counters itself.
 * Records come as pointers, and null is an ordinary input with an answer of its own, which isn't
 * "no" for every question. Some questions build on others: the deep wall needs wall mode, the
 * spacing of ads looks at the deep wall, and showing an app-open ad looks at its daily cap. The
 * policy structs are only declared here, so their fields need their own headers.
 */
#pragma once
#include <array>
#include <span>
#include <string>
#include <string_view>

#include "ads/rules/allocator.h"
#include "base/dates.h"
#include "policy/rules/level_norm.h"
#include "progress/rules/streak_rewards.h"

namespace QV::Policy {

struct WallPolicy;
struct AppOpenPolicy;
struct SkipPolicy;
struct StreakPolicy;
struct XpPolicy;
struct SharePolicy;
struct PromoPolicy;
struct LegendPolicy;

// Yes-or-no questions the game asks before it interrupts, helps or rewards a player. Every record may be absent.
struct PolicyDecisions : StreakDecisions {
  // Walls and the spacing of interstitials on them.
  static bool IsInWallMode(const WallPolicy* wall, int current_level, int fail_count);
  // A narrower case of wall mode: where IsInWallMode is false, this is false too.
  static bool IsInDeepWall(const WallPolicy* wall, int current_level, int fail_count, bool is_returner);
  // Answers normal_interval outside a wall and never less than that inside one.
  static int IntervalFor(const WallPolicy* wall, int current_level, int fail_count, int normal_interval,
                         bool is_returner);
  static int MinSecondsBetweenFor(const WallPolicy* wall, int current_level, int fail_count, bool is_returner,
                                  int normal_seconds);

  // Rewarded continues and forgiven near misses.
  struct FailedAttempt {
    int CurrentLevel = 0, FailCount = 0;
    // ExtraContinues is added to the cap per level, not to the one per session.
    int ContinuesThisLevel = 0, ContinuesThisSession = 0, ExtraContinues = 0;
    int FailsSinceOffer = 0, Declines = 0;
    float Closeness = 0;
    // Lets the offer skip the wait between offers, but only where continue_record_skips_spacing is
    // on.
    bool Record = false;         // it landed more than any before
    bool SameShotRebuy = false;  // it missed the shot that was bought back
    bool CapsArm = false;
  };
  static bool ShouldOfferRewardedContinue(const WallPolicy* wall, const FailedAttempt& attempt);
  static bool SameShotRebuyDue(const WallPolicy* wall, bool missed_the_bought_shot, int times_bought);
  // Answers the count to use now: a new day can lower the stored one, so that offers come back.
  static int ContinueDeclinesToday(const WallPolicy* wall, int stored_declines, std::string_view last_decline_day,
                                   std::string_view today);
  static bool ShouldForgiveNearMiss(const WallPolicy* wall, int current_level, int forgiven_this_attempt,
                                    int forgiven_this_session, int fails_on_this_level, float level_progress);

  // App-open ads and the automatic start.
  static bool AllowsAppOpen(const AppOpenPolicy* app_open, int total_play_dates, int current_level, int shown_today);
  static int AppOpenCapFor(const AppOpenPolicy* app_open, int total_play_dates);  // below 1: no cap
  // True when the record is absent or off; a negative time passes too.
  static bool AppOpenGapPasses(const AppOpenPolicy* app_open, double seconds_since_last_shown);
  // Asks whether to fetch an ad, which may be yes before AllowsAppOpen would let one be shown.
  static bool AppOpenLoadWanted(const AppOpenPolicy* app_open, int total_play_dates, int current_level, int shown_today,
                                bool ad_free);
  static float AppOpenRetrySeconds(const AppOpenPolicy* app_open, int consecutive_failures);
  static bool AppOpenNeedsFreshAd(const AppOpenPolicy* app_open, bool held, double held_age_minutes);
  // Without an enabled record the answer is true.
  static bool SkipsFirstOpenToday(const AppOpenPolicy* app_open, int day_of_life);
  // Outside replay and plus mode, a first session is decided by its level alone and needs no
  // record.
  static bool ShouldAutoStart(const AppOpenPolicy* app_open, bool first_session, int current_level,
                              int first_session_max_level, bool menu_has_something_to_show, bool replay_or_plus_mode);

  // Level skips. Triggers are fail counts.
  static int RewardedSkipTrigger(const SkipPolicy* skip, int algorithm_trigger);
  static bool OffersRewardedSkip(const SkipPolicy* skip, int fail_count, int granted_today, int algorithm_trigger);
  static bool AllowsOfferOnInstallDay(const SkipPolicy* skip, int current_level);
  // last_granted_level stops a second grant on the level that got the last one.
  static bool ShouldGrantReturnSkip(const StreakPolicy* streak, int current_level, int fail_count,
                                    int last_granted_level, int algorithm_trigger, bool is_android);
  static int EffectiveGrantTrigger(const StreakPolicy* streak, int algorithm_trigger);
  // Asleep until a LevelNorm has data.
  static int EffectiveGrantTrigger(const StreakPolicy* streak, int algorithm_trigger, int level, bool is_android);
  static int ReturnGrantRung(const StreakPolicy* streak, int level, bool is_android);
  // Turns a target time into a number of fails. The clamps apply to the computed number, not to
  // fixed_fallback.
  static int RungFromTargetSeconds(int target_seconds, int secs_per_attempt_deci, int fixed_fallback, int clamp_min,
                                   int clamp_max);

  // Experience points.
  static constexpr std::array XpRankThresholds{0, 1500, 5000, 12000, 25000, 45000, 75000, 120000, 200000};
  // Lined up with XpRankThresholds by position, so both lists have to grow together.
  static constexpr std::array<std::string_view, 9> XpRankNames{
      "Newcomer", "Steady", "Sharp", "Precise", "Relentless", "Formidable", "Masterful", "Legendary", "Untouchable"};
  static int XpForLevelCleared(const XpPolicy* xp, int fails_on_this_level, bool cleared_a_wall);
  static int XpForDayPlayed(const XpPolicy* xp, int play_streak);
  static int XpForStreakMilestone(const XpPolicy* xp, const StreakPolicy* streak, int streak_days);
  static int XpRank(int xp);
  static int XpToNextRank(int xp);  // 0 at the top
  static bool XpIsVisible(const XpPolicy* xp, int max_level, int days_played);

  // Asks after a pass.
  static int MedalTierIndex(std::span<const int> medal_levels, int level);  // -1: no medal level
  struct ShareAsks {
    bool AlreadyShared = false, IsInstallDay = false;
    // A tier is a position in medal_levels, so gaps between asks count medals and not levels.
    int SoFar = 0, LastTier = -1;  // the medal it was last asked at, -1: none
  };
  static bool ShouldOfferMedalShare(const SharePolicy* share, std::span<const int> medal_levels, int level_just_passed,
                                    const ShareAsks& asks);
  struct RatingMoment {
    int LevelJustPassed = 0, Fails = 0;
    bool ClearedAWall = false, IsInstallDay = false;
    int DaysPlayed = 0;
    // A negative day count is what marks "never asked"; AsksSoFar and LastAskLevel are not used
    // for that.
    int AsksSoFar = 0, LastAskLevel = 0, DaysSinceLastAsk = -1;  // -1: never asked
  };
  static bool ShouldOfferRating(const SharePolicy* share, const RatingMoment& now);
  static Allocator::Decision PreferredAskVia159Explained(bool rate_available, bool share_available,
                                                         const Allocator::Limits& limits);
  static bool AllowsPositiveMomentPromo(const PromoPolicy* promo, bool level_passed);  // asleep
  static bool ShouldArmOfferPending(bool sink_configured, bool shown_queued);

  // How stuck players are: "no_norm", "playing", "at_wall" or "stuck".
  struct Stuckness {
    std::string Grade;
    // Copied from the norm's IsFallback, and false as well where the norm has no data.
    bool FromBandFallback = false;
  };
  static Stuckness GradeStuckness(const LevelNorm::Norm& norm, int fails_on_this_level);
  static std::string GradeStuckness(int level, bool is_android, int fails_on_this_level);

  // Content and remote level configuration.
  static constexpr std::array ProtectedWallLevels{31, 35};
  enum class LevelFieldKind { Unknown, Number, Bool, Text };
  struct LevelConfigFields {
    // The sizes are written out, so each definition has to fill its array: an unfilled place would
    // be an empty name, and KindOf would match an empty field to it.
    static const std::array<std::string_view, 15> Numbers, Bools;
    static const std::array<std::string_view, 3> Texts;
    static LevelFieldKind KindOf(std::string_view field);
  };
  static bool HasExhaustedContent(int current_level, int last_level);
  static std::string ExhaustedWinbackTitle(int current_level, int last_level);  // empty: the usual title
  static bool ShouldOpenEndOfContentPicker(const LegendPolicy* legend, int current_level, int last_level);
  static bool IsProtectedWall(int level);
  // Takes the key as text, and refuses one that isn't a number.
  static bool AllowsRemoteLevelConfig(std::string_view level_key);
  static bool ShouldStampPlayHour(DateTime last_stamp_at, DateTime now, double min_gap_seconds);
};

struct ReturnerAssist {
  // Looks at closeness and the days spent on the level, but doesn't require wall mode.
  static bool ShouldGrantExtraContinue(const WallPolicy* wall, int days_on_this_level, bool failed_since_returning,
                                       float closeness, bool already_granted_comeback_this_level);
};

}  // namespace QV::Policy
