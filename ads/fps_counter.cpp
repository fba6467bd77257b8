#include "ads/fps_counter.h"

#include "ads/advertising_manager.h"
#include "core/preferences.h"
#include "engine/device.h"
#include "engine/scenes.h"
#include "engine/time.h"
#include "policy/rules/frame_pacing.h"
#include "progress/play_time_manager.h"
#include "remote/firebase_manager.h"

namespace QV {
namespace {

constexpr float kPeriod = 0.2f, kGoodRatio = 0.9f;
constexpr float kSettled = 20;  // seconds in levels since the launch: until then much still loads

struct Limits {
  float low_ratio = 0.15f, low_seconds = 0.4f, good_seconds = 0.4f;
};

Limits LimitsFor(const QVPreferences& state) {
  Limits limits;
  const bool past_start = state.current_level > state.app_open_enabled_trigger && !state.first_session;
  if (past_start || !state.On_Own_Level()) limits = {0, 1.6f, 0.2f};  // never low
  if (state.qv_play_time_manager && state.qv_play_time_manager->game_play_time < kSettled) limits.low_seconds = 2.2f;
  return limits;
}

bool In_Game() { return engine::Scenes::Current() == "Game"; }

// Periods add up in single precision: 0.2 + 0.2 has reached 0.4.
bool Reached(float seconds, float limit) { return seconds > limit - kPeriod / 2; }

void Tell(const Ref<QVPreferences>& state, std::string_view event) {
  if (state->qv_firebase_manager) state->qv_firebase_manager->LogFirebaseAnalyticsEvent(event, event);
}

}  // namespace

void QVFPSCounter::OnStart() {
  Check_QVP();
  period_ends_ = engine::Time::real_now() + kPeriod;
}

// The time away is no slow period.
void QVFPSCounter::Away(bool away) {
  if (std::exchange(away_, away) == away) return;
  const double now = engine::Time::real_now();
  if (away)
    left_at_ = now;
  else
    period_ends_ += now - left_at_;
}

void QVFPSCounter::OnFrame() {
  if (!qvP || away_) return;
  if (qvP->last_scene == 0) {
    in_game_ = 0;
    return;
  }
  in_game_ = qvP->last_scene == 2 ? in_game_ + engine::Time::delta() : 0;
  ++frames_;
  if (engine::Time::real_now() <= period_ends_) return;
  const auto fps = static_cast<float>(static_cast<int>(static_cast<float>(std::exchange(frames_, 0)) / kPeriod));
  period_ends_ += kPeriod;
  const float expected = Policy::QVFramePacing::ExpectedFps(static_cast<float>(engine::Device::Get().refresh_rate),
                                                            engine::Time::target_fps);
  Judge(Policy::QVFramePacing::FpsRatio(fps, expected));
}

void QVFPSCounter::Judge(float ratio) {
  const Limits limits = LimitsFor(*qvP);
  if (ratio < limits.low_ratio && in_game_ > kPeriod && In_Game()) {
    good_seconds_ = 0;
    low_ = awaits_recovery_ = true;
    low_seconds_ += kPeriod;
  }
  if (awaits_recovery_ && ratio >= kGoodRatio) {
    good_seconds_ += kPeriod;
    if (Reached(good_seconds_, limits.good_seconds)) {
      Forget_Low();
      Check_Reset_Banner_View(false);
    }
  }
  const auto& ads = qvP->qv_advertising_manager;
  const bool plays = In_Game() && !qvP->level_failed && !qvP->level_passed && ads && !ads->showing_app_open_ad;
  if (low_ && !hidden_banner_game_view && plays && Reached(low_seconds_, limits.low_seconds)) {
    hidden_banner_game_view = true;
    ads->Hide_Banners();
    Tell(qvP, "low_fps_banner_off");
  }
  Check_Reset_Banner_View(true);
}

void QVFPSCounter::Forget_Low() {
  low_ = awaits_recovery_ = false;
  low_seconds_ = good_seconds_ = 0;
}

void QVFPSCounter::Check_Reset_Banner_View(bool check_scene) {
  if (!qvP || (check_scene && In_Game())) return;
  if (!hidden_banner_game_view) {
    if (!In_Game()) Forget_Low();
    return;
  }
  if (awaits_recovery_) return;
  hidden_banner_game_view = false;
  if (qvP->qv_advertising_manager) qvP->qv_advertising_manager->Show_Banners();
  Tell(qvP, "low_fps_banner_back_on");
  Forget_Low();
}

}  // namespace QV
