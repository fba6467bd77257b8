/*
 * Records how the install day went as small stored values, saved as they are noted.
 * Note_First_Launch stamps the start from which the first pass and first fail are timed. Counts,
 * timings, fail screen stays and exits go through On_Install_Day, which drops them on later days.
 * The getters read the stored values on any day, so the results outlast the day itself.
 */
#include "journal/first_session_state.h"

#include <algorithm>
#include <cstdint>

#include "base/numbers.h"
#include "core/install.h"
#include "core/preferences.h"
#include "core/stored.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "journal/rules/codes.h"

namespace QV {
namespace {

using Policy::FirstSession;
using State = QVFirstSessionState::State;

// Kept as text because milliseconds since 1970 do not fit a 32-bit integer.
constexpr Stored<std::string> kLaunch{"d0_launch_ms"}, kHoldStart{"d0_hold_start_ms"};  // since 1970
constexpr Stored<int> kFirstPass{"d0_secs_first_pass", -1}, kFirstFail{"d0_secs_first_fail", -1};
constexpr Stored<int> kRounds{"d0_rounds", -1}, kAds{"d0_ads_seen", -1}, kInterruptions{"d0_interruptions", -1};
constexpr Stored<int> kHoldTotal{"d0_hold_total_ms", -1}, kHoldMax{"d0_hold_max_ms", -1};  // -1: never counted
constexpr Stored<std::string> kExit{"d0_exit_reason"};

std::int64_t NowMs() {  // since 1970
  static const Policy::DateTime kEpoch = Policy::DateTime::FromDayNumber(0);
  // The tick difference is divided by the ticks in one millisecond.
  return (engine::Clock::Utc().ticks - kEpoch.ticks) / (Policy::DateTime::kSecond / 1000);
}

// Runs on the real install day alone, whatever day a tester stages.
template <class Fn>
void On_Install_Day(State state, const char* site, Fn&& fn) {
  engine::Guard(site, [&] {
    // A null state records nothing, just like a later day.
    if (state && FirstSession::IsInstallDay(QVInstall::Day_Of_Life())) fn();
  });
}

// A clock set back before the launch also gives -1. Otherwise 95,400 milliseconds make 95 seconds,
// and a huge span is capped before the cast so that it cannot wrap.
int Seconds_Since_Launch() {  // -1: unknown
  const auto launch = Policy::ParseLong(kLaunch.Get());
  if (!launch || NowMs() < *launch) return -1;
  return FirstSession::ClampSeconds(static_cast<int>(std::min<std::int64_t>((NowMs() - *launch) / 1000, INT32_MAX)));
}

void Count(State state, const char* site, const Stored<int>& value) {
  On_Install_Day(state, site, [&] {
    // A value never counted is -1 and is lifted to 0 first, so the first event stores 1 and not 0.
    value.Set(FirstSession::ClampCount(Policy::SaturatingAdd(std::max(value.Get(), 0), 1)));
    ZSecurePrefs::Save();
  });
}

void Note_First_Timing(State state, const char* site, const Stored<int>& value) {
  On_Install_Day(state, site, [&] {
    // The first time stands; later passes or fails leave it alone.
    if (value.Has()) return;
    const int seconds = Seconds_Since_Launch();
    // With the time unknown nothing is stored, so a later event can still fill the value.
    if (seconds < 0) return;
    value.Set(seconds);
    ZSecurePrefs::Save();
  });
}

}  // namespace

void QVFirstSessionState::Note_First_Launch() {
  engine::Guard("QVFirstSessionState.Note_First_Launch", [] {
    // Later calls must not move the start, or the timings would shrink.
    if (kLaunch.Has()) return;
    kLaunch.Set(Policy::Text(NowMs()));
    ZSecurePrefs::Save();
  });
}

void QVFirstSessionState::Note_Round(State state) { Count(state, "QVFirstSessionState.Note_Round", kRounds); }
void QVFirstSessionState::Note_Ad_Seen(State state) { Count(state, "QVFirstSessionState.Note_Ad_Seen", kAds); }
void QVFirstSessionState::Note_Interruption(State state) {
  Count(state, "QVFirstSessionState.Note_Interruption", kInterruptions);
}
void QVFirstSessionState::Note_First_Pass(State state) {
  Note_First_Timing(state, "QVFirstSessionState.Note_First_Pass", kFirstPass);
}
void QVFirstSessionState::Note_First_Fail(State state) {
  Note_First_Timing(state, "QVFirstSessionState.Note_First_Fail", kFirstFail);
}

// A new showing replaces a start that was never closed by Note_Fail_Screen_Left.
void QVFirstSessionState::Note_Fail_Screen_Shown(State state) {
  On_Install_Day(state, "QVFirstSessionState.Note_Fail_Screen_Shown", [] {
    kHoldStart.Set(Policy::Text(NowMs()));
    ZSecurePrefs::Save();
  });
}

void QVFirstSessionState::Note_Fail_Screen_Left(State state) {
  On_Install_Day(state, "QVFirstSessionState.Note_Fail_Screen_Left", [] {
    const std::string shown = kHoldStart.Get();
    if (shown.empty()) return;
    // Cleared before the text is parsed, so an unreadable start or a clock set back drops the stay
    // instead of leaving it for next time.
    kHoldStart.Set("");  // a stay counts once
    const auto start = Policy::ParseLong(shown);
    if (start && NowMs() > *start) {
      // Within the limits, shown at 1,000 and left at 5,000 is a stay of 4,000: a total of 6,000
      // becomes 10,000, and the longest stay changes if it was shorter.
      const int stay = FirstSession::ClampHoldMs(static_cast<int>(std::min<std::int64_t>(NowMs() - *start, INT32_MAX)));
      const int total = Policy::SaturatingAdd(std::max(kHoldTotal.Get(), 0), stay);
      kHoldTotal.Set(FirstSession::ClampHoldMs(total));
      kHoldMax.Set(std::max(stay, kHoldMax.Get()));
    }
    ZSecurePrefs::Save();
  });
}

// Unknown reasons are ignored; a later known one replaces the earlier.
void QVFirstSessionState::Note_Exit(State state, std::string_view reason) {
  if (!FirstSession::IsKnownExit(reason)) return;
  On_Install_Day(state, "QVFirstSessionState.Note_Exit", [&] {
    kExit.Set(reason);
    ZSecurePrefs::Save();
  });
}

int QVFirstSessionState::Secs_To_First_Pass() { return kFirstPass.Get(); }
int QVFirstSessionState::Secs_To_First_Fail() { return kFirstFail.Get(); }
int QVFirstSessionState::Rounds() { return kRounds.Get(); }
int QVFirstSessionState::Ads_Seen() { return kAds.Get(); }
int QVFirstSessionState::Interruptions() { return kInterruptions.Get(); }
int QVFirstSessionState::Hold_Total_Ms() { return kHoldTotal.Get(); }
int QVFirstSessionState::Hold_Max_Ms() { return kHoldMax.Get(); }
std::string QVFirstSessionState::Exit_Reason() { return kExit.Get(); }

}  // namespace QV
