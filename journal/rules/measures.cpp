#include "journal/rules/measures.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "base/numbers.h"
#include "journal/rules/codes.h"

namespace QV::Policy {

double ActiveTime::Credit(double credited_this_attempt, double segment_seconds) {
  constexpr double kMostForAnAttempt = 600;
  return std::max(0.0, std::min(segment_seconds, kMostForAnAttempt - std::max(0.0, credited_this_attempt)));
}

int ActiveTime::Bank(int banked, double credit) {
  banked = std::max(0, banked);
  return credit > 0 ? SaturatingAdd(banked, RoundHalfAway(credit)) : banked;
}

int ActiveTime::AtPass(bool record_is_for_level, int banked) { return record_is_for_level ? std::max(0, banked) : -1; }

int ActiveTime::ReportedCurrent(bool record_is_for_level, int banked, double running_credit,
                                bool wall_clock_is_for_level, int fail_count) {
  if (record_is_for_level) return Bank(banked, running_credit);
  return fail_count > 0 || wall_clock_is_for_level ? -1 : 0;
}

int FrameRate::BucketFor(float frame_seconds) {
  constexpr int kLast = BucketMaxSeconds.size() - 1;
  int bucket = 0;
  while (bucket < kLast && !(frame_seconds <= BucketMaxSeconds[bucket])) ++bucket;
  return bucket;
}

int FrameRate::SustainedFps(std::span<const int> histogram) {
  histogram = histogram.first(std::min(histogram.size(), BucketFps.size()));
  std::int64_t total = 0, seen = 0;
  for (int count : histogram) total += std::max(0, count);
  if (total == 0) return 0;
  std::size_t bucket = 0;
  while ((seen += std::max(0, histogram[bucket])) < (total + 1) / 2) ++bucket;
  return BucketFps[bucket];
}

std::string_view FirstPlayable::Classify(float first_tap, float ad_shown, float ad_dismissed, float menu_interactive,
                                         float now, float menu_settle_seconds) {
  if (first_tap >= 0) return "played";
  if (ad_shown >= 0 && ad_dismissed < 0) return "ad_blocked";
  if (menu_interactive < 0 || (now >= 0 && now - menu_interactive < menu_settle_seconds)) return "load_stall";
  return "looked_and_left";
}

std::string_view InputProvenance::Classify(bool space_key, float seconds_since_pointer_down, float window) {
  if (space_key) return "keyboard";
  return seconds_since_pointer_down >= 0 && seconds_since_pointer_down <= window ? "touch" : "none";
}

std::string InputProvenance::ShotKey(std::string_view code) { return "shotsrc_" + std::string(code); }
std::string InputProvenance::FailKey(std::string_view code) { return "failsrc_" + std::string(code); }
bool InputProvenance::IsKnown(std::string_view code) { return Holds(All, code); }

std::string AdRequestOutcome::Key(std::string_view format, std::string_view code) {
  return "adreq_" + std::string(format) + "_" + std::string(code);
}
bool AdRequestOutcome::IsKnownOutcome(std::string_view code) { return Holds(All, code); }

bool SessionRules::StartsNewSession(double seconds_away, bool from_overlay, bool day_changed) {
  return seconds_away < 0 || day_changed || seconds_away >= (from_overlay ? 1800 : 60);
}

SessionRules::ResumeAction SessionRules::OnResume(bool pause_seen, double seconds_away, bool from_overlay,
                                                  bool day_changed, bool session_open, bool can_continue) {
  if (!pause_seen) return ResumeAction::None;
  if (StartsNewSession(seconds_away, from_overlay, day_changed)) return ResumeAction::NewSession;
  if (session_open) return ResumeAction::None;
  return can_continue ? ResumeAction::Continue : ResumeAction::NewSession;
}

int SessionMode::Resolve(bool replay_mode, bool plus_mode, bool daily_mode, bool face_mode) {
  return plus_mode ? 2 : face_mode ? 4 : daily_mode ? 3 : replay_mode ? 1 : 0;
}

int SessionMode::FromRecord(std::span<const std::string> fields) {
  const int mode = fields.size() < 7 ? 0 : ParseInt(fields[6]).value_or(0);
  return mode >= 0 && mode <= 3 ? mode : 0;
}

}  // namespace QV::Policy
