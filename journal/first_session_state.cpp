#include "journal/first_session_state.h"

#include <algorithm>
#include <cstdint>

#include "base/numbers.h"
#include "core/install.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "telemetry/rules/codes.h"

namespace QV {
namespace {

using Policy::FirstSession;
using State = QVFirstSessionState::State;

constexpr const char *kLaunch = "d0_launch_ms", *kFirstPass = "d0_secs_first_pass", *kFirstFail = "d0_secs_first_fail",
                     *kRounds = "d0_rounds", *kAds = "d0_ads_seen", *kInterruptions = "d0_interruptions",
                     *kHoldStart = "d0_hold_start_ms", *kHoldTotal = "d0_hold_total_ms", *kHoldMax = "d0_hold_max_ms",
                     *kExit = "d0_exit_reason";

std::int64_t NowMs() {  // since 1970
  static const Policy::DateTime kEpoch = Policy::DateTime::FromDayNumber(0);
  return (engine::Clock::Utc().ticks - kEpoch.ticks) / (Policy::DateTime::kSecond / 1000);
}

// Runs on the real install day alone, whatever day a tester stages.
template <class Fn>
void On_Install_Day(State state, const char* site, Fn&& fn) {
  engine::Guard(site, [&] {
    if (state && FirstSession::IsInstallDay(QVInstall::Day_Of_Life())) fn();
  });
}

int Seconds_Since_Launch() {  // -1: unknown
  const auto launch = Policy::ParseLong(ZSecurePrefs::GetString(kLaunch));
  if (!launch || NowMs() < *launch) return -1;
  return FirstSession::ClampSeconds(static_cast<int>(std::min<std::int64_t>((NowMs() - *launch) / 1000, INT32_MAX)));
}

void Count(State state, const char* site, const char* key) {
  On_Install_Day(state, site, [&] {
    ZSecurePrefs::SetInt(key, FirstSession::ClampCount(Policy::SaturatingAdd(ZSecurePrefs::GetInt(key), 1)));
    ZSecurePrefs::Save();
  });
}

void Note_First_Timing(State state, const char* site, const char* key) {
  On_Install_Day(state, site, [&] {
    if (ZSecurePrefs::HasKey(key)) return;
    const int seconds = Seconds_Since_Launch();
    if (seconds < 0) return;
    ZSecurePrefs::SetInt(key, seconds);
    ZSecurePrefs::Save();
  });
}

int Read(const char* key) { return ZSecurePrefs::HasKey(key) ? ZSecurePrefs::GetInt(key) : -1; }

}  // namespace

void QVFirstSessionState::Note_First_Launch(State) {
  engine::Guard("QVFirstSessionState.Note_First_Launch", [] {
    if (ZSecurePrefs::HasKey(kLaunch)) return;
    ZSecurePrefs::SetString(kLaunch, Policy::Text(NowMs()));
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

void QVFirstSessionState::Note_Fail_Screen_Shown(State state) {
  On_Install_Day(state, "QVFirstSessionState.Note_Fail_Screen_Shown", [] {
    ZSecurePrefs::SetString(kHoldStart, Policy::Text(NowMs()));
    ZSecurePrefs::Save();
  });
}

void QVFirstSessionState::Note_Fail_Screen_Left(State state) {
  On_Install_Day(state, "QVFirstSessionState.Note_Fail_Screen_Left", [] {
    const std::string shown = ZSecurePrefs::GetString(kHoldStart);
    if (shown.empty()) return;
    ZSecurePrefs::SetString(kHoldStart, "");  // a stay counts once
    const auto start = Policy::ParseLong(shown);
    if (start && NowMs() > *start) {
      const int stay = FirstSession::ClampHoldMs(static_cast<int>(std::min<std::int64_t>(NowMs() - *start, INT32_MAX)));
      const int total = Policy::SaturatingAdd(ZSecurePrefs::GetInt(kHoldTotal), stay);
      ZSecurePrefs::SetInt(kHoldTotal, FirstSession::ClampHoldMs(total));
      ZSecurePrefs::SetInt(kHoldMax, std::max(stay, ZSecurePrefs::GetInt(kHoldMax)));
    }
    ZSecurePrefs::Save();
  });
}

void QVFirstSessionState::Note_Exit(State state, std::string_view reason) {
  if (!FirstSession::IsKnownExit(reason)) return;
  On_Install_Day(state, "QVFirstSessionState.Note_Exit", [&] {
    ZSecurePrefs::SetString(kExit, reason);
    ZSecurePrefs::Save();
  });
}

int QVFirstSessionState::Secs_To_First_Pass() { return Read(kFirstPass); }
int QVFirstSessionState::Secs_To_First_Fail() { return Read(kFirstFail); }
int QVFirstSessionState::Rounds() { return Read(kRounds); }
int QVFirstSessionState::Ads_Seen() { return Read(kAds); }
int QVFirstSessionState::Interruptions() { return Read(kInterruptions); }
int QVFirstSessionState::Hold_Total_Ms() { return Read(kHoldTotal); }
int QVFirstSessionState::Hold_Max_Ms() { return Read(kHoldMax); }
std::string QVFirstSessionState::Exit_Reason() { return ZSecurePrefs::GetString(kExit); }

}  // namespace QV
