/*
 * Times the stay on a failed level: how long it holds, when it cuts away, and whether a zoom out
 * still fits before the cut. A hold in seconds feeds CutSeconds, which may take off the impact
 * beat, and CutCeiling, which limits how late a zoom out may push that cut. The adapt functions
 * turn skips, long fails and quits into a damping factor. No state is kept here; streaks and cuts
 * are passed in and handed back, and tuning is read through OrShipped, which accepts a null
 * record.
 */
#include <algorithm>
#include <cmath>

#include "game/outcome/rules/fail_cinematic.h"
#include "game/rules/core_feel.h"
#include "policy/rules/core/fail.h"

namespace QV::Policy {
namespace {

// PlanZoomOut and CutAtFor must both count this pause, or the shortened plan would no longer end
// on the ceiling.
constexpr float kCutAfterZoom = 0.3f;

}  // namespace

float FailHold::Clamp01(float value) { return FailCinematic::Clamp01(value); }
float FailHold::Clamp(float value, float low, float high) { return FailCinematic::Clamp(value, low, high); }
float FailHold::Lerp(float a, float b, float t) { return FailCinematic::Lerp(a, b, Clamp01(t)); }

float FailHold::OfferHoldSeconds(const FailCore* core) {
  const float seconds = OrShipped(core).continue_offer_hold_seconds;
  // NaN is caught first because it fails every ordered comparison, so range limits can't be relied
  // on to remove it.
  return std::isnan(seconds) ? OrShipped<FailCore>(nullptr).continue_offer_hold_seconds
                             : Clamp(seconds, FailLimits::LeastOffer, 8);
}

float FailHold::SimpleHoldSeconds(int level, bool timed_out, bool offer_pending, const FailCore* core, bool last_dot) {
  const FailCore& record = OrShipped(core);
  float hold = record.fail_hold_early_seconds;
  // Early levels keep their own hold and get no last dot bonus.
  if (level > FailLimits::LastEarlyLevel)
    hold = record.fail_hold_seconds + (last_dot ? std::max(0.f, record.fail_hold_last_dot_seconds) : 0);
  if (timed_out) hold = std::max(hold, record.fail_hold_max_seconds);
  // The minimum is applied after the maximum, so Shortest wins if the two conflict. The offer hold
  // comes later still and may exceed the maximum: a hold of 2.5 capped to 2.2 becomes 4 when the
  // offer needs 4.
  hold = std::max(std::min(hold, record.fail_hold_max_seconds), FailLimits::Shortest);
  return offer_pending ? std::max(hold, OfferHoldSeconds(core)) : hold;
}

float FailHold::ClassicHoldSeconds(const FailCinematic::Fail& fail, float zoom_closeness, float offer_floor) {
  const bool early = fail.Level <= FailLimits::LastEarlyLevel;
  float hold;
  if (fail.Closeness < zoom_closeness) {
    // With closeness at 0 or more, this branch implies a positive zoom_closeness, so the division
    // can't be by zero.
    const float t = Clamp01(fail.Closeness / zoom_closeness);
    hold = early ? 0.45f + 0.85f * t : 0.85f + 2.15f * t;
  } else {
    hold = ZoomDwellSeconds(fail.Closeness) + fail.ImpactBeat + fail.ShakeSeconds + ZoomTravelSeconds(fail.Closeness);
  }
  if (early) hold = std::min(hold, 1.2f);
  const float floor = fail.OfferPending ? std::max(offer_floor, FailLimits::LeastOffer) : 0;
  // Taper shortens the hold but not the offer's floor, which also overrides the early cap of 1.2.
  // A hold of 3 at taper 0.5 gives 1.5, yet a floor of 2 keeps it at 2.
  return Clamp(std::max(hold * fail.Taper, floor), 0.45f, FailLimits::Longest);
}

// Squaring saves the long moves for near misses: closeness 0.5 gives 0.8 + 3.4 * 0.25 = 1.65 s,
// and 1 gives 4.2 s.
float FailHold::ZoomTravelSeconds(float closeness) { return 0.8f + 3.4f * std::min(closeness * closeness, 1.f); }
float FailHold::ZoomDwellSeconds(float closeness) { return 0.6f + 4.7f * std::min(closeness * closeness, 1.f); }

float FailHold::CutSeconds(bool fast_hold, float hold, float impact_beat, bool offer_pending) {
  return std::max(fast_hold && !offer_pending ? hold : hold - impact_beat, FailLimits::Shortest);
}

float FailHold::CutCeiling(bool fast_hold, int level, float hold) {
  return fast_hold || level <= FailLimits::LastEarlyLevel ? hold : FailLimits::Longest;
}

// Tries the full dwell first, then shortens it to fit the ceiling. Start 1, travel 2, dwell 3 and
// out 0.8 arrive at 3 and cut at 7.1. Under a ceiling of 6 the room is 1.9, so the zoom out starts
// at 4.9 and the cut lands on 6. With less than 0.2 s of room it is dropped and the start is -1.
// The current cut is never brought forward.
FailHold::ZoomOut FailHold::PlanZoomOut(float zoom_start, float travel, float dwell, float out_seconds,
                                        float current_cut, float ceiling) {
  const float arrive = zoom_start + travel, back = arrive + dwell;
  const float cut = FailZoom::CutAtFor(back, out_seconds, current_cut);
  if (cut <= ceiling) return {true, back, cut};
  const float room = ceiling - (arrive + out_seconds + kCutAfterZoom);
  if (room < 0.2f) return {false, -1, current_cut};
  const float shortened = arrive + room;
  return {true, shortened, std::max(current_cut, shortened + out_seconds + kCutAfterZoom)};
}

// A null feel refuses the skip, and the install day needs its own switch on top of the general
// one.
bool FailHold::TapSkipAllowed(const CoreFeel* feel, const Tap& tap) {
  return feel && feel->TapToSkip && (!tap.InstallDay || feel->TapToSkipInstallDay) && tap.LevelFailed &&
         tap.CutPending && !tap.OfferShown && !tap.OfferPending && !tap.WatchingAd &&
         tap.SecondsSinceFail >= FailLimits::Shortest;
}

bool FailHold::DeclineCutsNow(const CoreFeel* feel, bool declined, bool cut_pending, bool watching_continue_ad) {
  return feel && feel->ContinueDeclineCuts && declined && cut_pending && !watching_continue_ad;
}

bool FailZoom::ShouldZoomOut(bool zoomed_in, float taper, bool speed_up) {
  return EnabledByDefault && zoomed_in && taper >= 0.5f && !speed_up;
}

float FailZoom::OutSecondsFor(float taper) { return FailHold::Clamp(0.8f * taper, 0.35f, 0.8f); }

float FailZoom::CutAtFor(float stages_end_seconds, float out_seconds, float current_cut_seconds) {
  return std::max(current_cut_seconds, stages_end_seconds + out_seconds + kCutAfterZoom);
}

float FailAdapt::Damp(const FailCore* core, int skip_streak, int session_long_fails, int session_quits) {
  const FailCore& record = OrShipped(core);
  if (!record.fail_adapt_enabled) return 1;
  if (record.fail_rage_quit_limit > 0 && session_quits >= record.fail_rage_quit_limit) return 0;
  // Forces 1 <= soft <= hard, so a streak of 0 isn't damped whatever the record holds.
  const int soft = std::max(1, record.fail_skip_streak_soft), hard = std::max(soft, record.fail_skip_streak_hard);
  const float damp = skip_streak >= hard ? 0.25f : skip_streak >= soft ? 0.5f : 1;
  const bool long_session =
      record.fail_session_long_budget >= 1 && session_long_fails >= record.fail_session_long_budget;
  // Both causes multiply: a streak at the soft limit in a long session gives 0.5 / 2 = 0.25.
  return long_session ? damp / 2 : damp;
}

int FailAdapt::NextSkipStreak(int streak, bool was_long, bool skipped) {
  // The streak is clamped before the step as well, so an extreme input can't overflow. A short
  // fail leaves it alone, and a long one watched to the end lowers it by one.
  return std::clamp(std::clamp(streak, 0, 20) + (!was_long ? 0 : skipped ? 1 : -1), 0, 20);
}

bool FailAdapt::IsLong(float final_cut_seconds, const FailCore* core) {
  return final_cut_seconds >= OrShipped(core).fail_long_seconds;
}

bool FailAdapt::IsQuickRetry(bool zoomed, float seconds_since_cut) {
  return zoomed && seconds_since_cut >= 0 && seconds_since_cut <= 5;
}

bool FailAdapt::IsQuitAfterFail(float seconds_since_fail, bool attempt_started_since, bool ad_or_overlay) {
  return seconds_since_fail >= 0 && seconds_since_fail <= 10 && !attempt_started_since && !ad_or_overlay;
}

int FailAdapt::RedPulses(const FailCore* core, float intensity, bool zoom, float moment) {
  if (intensity <= 0 || !OrShipped(core).fail_red_pulse) return 0;
  // The top moment earns two pulses even without a zoom, so it is tested first.
  if (moment >= 0.95f) return 2;
  return zoom || moment >= 0.6f ? 1 : 0;
}

float FailAdapt::ImpactBeatSeconds(int level, float closeness, float overlap_severity, float taper) {
  if (level <= FailLimits::LastEarlyLevel || closeness < 0.34f) return 0;
  // Ranges from 0.1 to 0.32 s before taper; severity 0.5 gives 0.21.
  return (0.1f + 0.22f * FailHold::Clamp01(overlap_severity)) * taper;
}

}  // namespace QV::Policy
