#pragma once
#include <array>
#include <limits>
#include <span>
#include <string>
#include <string_view>

namespace QV::Policy {

// Seconds really played on a level: at most 600 for each attempt.
struct ActiveTime {
  static bool MeasuresFromFirstEntry(int fails_at_first_entry) { return fails_at_first_entry < 1; }
  static double Credit(double credited_this_attempt, double segment_seconds);
  static int Bank(int banked, double credit);
  static int AtPass(bool record_is_for_level, int banked);  // -1: not measured
  static int ReportedCurrent(bool record_is_for_level, int banked, double running_credit, bool wall_clock_is_for_level,
                             int fail_count);
};

// A histogram of frame times.
struct FrameRate {
  static constexpr std::array<float, 8> BucketMaxSeconds{0.0085f, 0.0125f, 0.0185f, 0.025f,
                                                         0.035f,  0.055f,  0.11f,   std::numeric_limits<float>::max()};
  static constexpr std::array<int, 8> BucketFps{120, 90, 60, 45, 30, 20, 10, 5};

  static int BucketFor(float frame_seconds);
  static int SustainedFps(std::span<const int> histogram);  // the median frame's; 0 without frames
};

// How the first minutes of a launch went. Marks are seconds since the process started, -1 until set.
struct FirstPlayable {
  static constexpr std::array<std::string_view, 4> All{"played", "load_stall", "ad_blocked", "looked_and_left"};

  static std::string_view Classify(float first_tap, float ad_shown, float ad_dismissed, float menu_interactive,
                                   float now, float menu_settle_seconds);
};

// What a shot came from.
struct InputProvenance {
  static constexpr std::array<std::string_view, 3> All{"touch", "keyboard", "none"};

  static std::string_view Classify(bool space_key, float seconds_since_pointer_down, float window);
  static std::string ShotKey(std::string_view code);
  static std::string FailKey(std::string_view code);
  static bool IsKnown(std::string_view code);
};

// Requested, filled, failed, held back.
struct AdRequestOutcome {
  static constexpr std::array<std::string_view, 4> All{"r", "f", "x", "s"};

  static std::string Key(std::string_view format, std::string_view code);
  static bool IsKnownOutcome(std::string_view code);
};

struct SessionRules {
  enum class ResumeAction { None = 0, Continue = 1, NewSession = 2 };

  static bool StartsNewSession(double seconds_away, bool from_overlay, bool day_changed);
  static ResumeAction OnResume(bool pause_seen, double seconds_away, bool from_overlay, bool day_changed,
                               bool session_open, bool can_continue);
};

struct SessionMode {  // 0 normal, 1 replay, 2 rounds, 3 daily, 4 face
  static int Resolve(bool replay_mode, bool plus_mode, bool daily_mode, bool face_mode);
  static int FromRecord(std::span<const std::string> fields);
};

}  // namespace QV::Policy
