#pragma once

namespace QV::Policy {

struct FailCore;
struct CoreFeel;

// What all fails keep to, in seconds, and the last level whose fails are quick.
struct FailLimits {
  static constexpr float Shortest = 0.15f, Longest = 10.5f, LeastOffer = 4.5f;
  static constexpr int LastEarlyLevel = 10;
};

// How long a failed board is held, and how the camera goes to the collision. Times in seconds from the fail.
struct FailCinematic {
  struct Plan {
    float Intensity = 0;  // 0..1, growth of the fail animation
    float Moment = 0;     // extra closeness from the moment's weight
    bool FastHold = false;
    float Hold = 0;
    float Cut = 0;
    float Ceiling = 0;  // the latest the cut may move to
    bool Zoom = false;
    float Travel = 0;
    float Dwell = 0;
    float Depth = 0;  // 0..1 of the full close-up
    bool CardPush = false;
  };

  struct Fail {
    int Level = 1;
    float Intensity = 1, Moment = 0;  // 0..1, in simple mode alone
    float Closeness = 0;              // 0..1
    float ImpactBeat = 0, ShakeSeconds = 0, Taper = 1;
    bool SimpleMode = false, OfferPending = false, TimedOut = false, LastDot = false;
  };

  static float Intensity(bool simple_mode, const FailCore* core, int days_played_index);
  static Plan For(const FailCore* core, const Fail& fail);
  static Plan Maze(Plan plan, const Fail& fail);

  static float MomentWeight(bool last_dot, bool record, bool graze, bool stakes);
  static bool IsStakesLevel(int level);
  static bool IsRecord(int stored_level, int stored_dots, int level, int dots_landed);
  static int NextRecordDots(int stored_level, int stored_dots, int level, int dots_landed);
  static float ZoomThreshold(float intensity, const FailCore* core);
  static float JourneyMaxSeconds(const FailCore* core);
  static bool Arrives(const Plan& plan, float impact_beat, float shake_seconds, float taper);
  static float Finish(float total, bool offer_pending, float offer_floor);
  static float BandHoldSeconds(int level, float closeness, float taper);
  static float Strength(float intensity);
  static float Clamp01(float value);
  static float Clamp(float value, float low, float high);
  static float Lerp(float a, float b, float t);  // does not clamp t
};

struct FailHold {
  struct ZoomOut {
    bool Planned = false;
    float ReturnAt = -1;
    float CutAt = 0;
  };

  static float OfferHoldSeconds(const FailCore* core);
  static float SimpleHoldSeconds(int level, bool timed_out, bool offer_pending, const FailCore* core, bool last_dot);
  static float ClassicHoldSeconds(const FailCinematic::Fail& fail, float zoom_closeness, float offer_floor);
  static float ZoomTravelSeconds(float closeness);
  static float ZoomDwellSeconds(float closeness);
  static float CutSeconds(bool fast_hold, float hold, float impact_beat, bool offer_pending);
  static float CutCeiling(bool fast_hold, int level, float hold);
  static ZoomOut PlanZoomOut(float zoom_start, float travel, float dwell, float out_seconds, float current_cut,
                             float ceiling);
  struct Tap {
    float SecondsSinceFail = 0;
    bool InstallDay = false, LevelFailed = true, CutPending = true;
    bool OfferShown = false, OfferPending = false, WatchingAd = false;  // a continue
  };
  static bool TapSkipAllowed(const CoreFeel* feel, const Tap& tap);
  static bool DeclineCutsNow(const CoreFeel* feel, bool declined, bool cut_pending, bool watching_continue_ad);
  static float Clamp01(float value);
  static float Clamp(float value, float low, float high);
  static float Lerp(float a, float b, float t);  // clamps t; asleep
};

struct FailZoom {
  static constexpr bool EnabledByDefault = true;
  static bool ShouldZoomOut(bool zoomed_in, float taper, bool speed_up);
  static float OutSecondsFor(float taper);
  static float CutAtFor(float stages_end_seconds, float out_seconds, float current_cut_seconds);
};

// Shortens the beat for players who keep skipping it or leave after fails.
struct FailAdapt {
  static float Damp(const FailCore* core, int skip_streak, int session_long_fails, int session_quits);
  static int NextSkipStreak(int streak, bool was_long, bool skipped);
  static bool IsLong(float final_cut_seconds, const FailCore* core);
  static bool IsQuickRetry(bool zoomed, float seconds_since_cut);
  static bool IsQuitAfterFail(float seconds_since_fail, bool attempt_started_since, bool ad_or_overlay);
  static int RedPulses(const FailCore* core, float intensity, bool zoom, float moment);
  static float ImpactBeatSeconds(int level, float closeness, float overlap_severity, float taper);
};

}  // namespace QV::Policy
