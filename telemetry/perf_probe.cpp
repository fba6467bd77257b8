#include "telemetry/perf_probe.h"

#include "base/numbers.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/secure_prefs.h"
#include "engine/device.h"
#include "engine/guard.h"
#include "engine/interface.h"
#include "engine/scenes.h"
#include "engine/time.h"
#include "platform/device.h"
#include "platform/services.h"
#include "policy/rules/frame_pacing.h"
#include "progress/own_level.h"
#include "remote/boot_pacing.h"
#include "telemetry/rules/frame_stats.h"
#include "telemetry/supabase_sync.h"

namespace QV {
namespace {

using engine::Guard, engine::Time;
using Policy::Fixed, Policy::Text;

constexpr std::size_t kCapacity = 4096;

Ref<QVPerfProbe> live;

void Write(const std::string& line) {
  engine::SetConsole(true);
  engine::Log(line);
}

}  // namespace

void QVPerfProbe::Install(const Ref<QVPreferences>& state) {
  if (!probe_enabled || live) return;
  engine::Object::Build("QVPerfProbe", {}, [&](engine::Object& object) {
    object.Keep();
    auto& probe = object.add<QVPerfProbe>();
    probe.qvP = state;
    live = probe;
  });
}

void QVPerfProbe::Mark_Input() {
  if (!live) return;
  live->input_at_ = Time::real_now();
  live->input_frame_ = Time::frame();
}

void QVPerfProbe::State(std::string_view why) {
  if (live) live->Write_State(why);
}

void QVPerfProbe::OnCreate() {
  QVTestLog::Enable();
  samples_.reserve(kCapacity);
  next_report_ = Time::real_now() + report_seconds;
  if (force_level_on_launch >= 1) Guard("QVPerfProbe.Force_Level", [this] { Force_Level(); });
  Guard("QVPerfProbe.Header", [this] { Write_Header(); });
  Write_State("launch");
}

void QVPerfProbe::Force_Level() {
  QVOwnLevel::Move_To(qvP, force_level_on_launch);
  qvP->Choose_Attempt(Whose::OwnLevel);
  Write("QVPERF|FORCED| current_level set to " + Text(force_level_on_launch) +
        " and replay/plus cleared. THIS IS A MEASUREMENT BUILD — progress on this device has been overwritten.");
}

void QVPerfProbe::Write_Header() {
  const engine::Device& device = engine::Device::Get();
  const platform::Device& phone = *platform::Services::Get().device;
  Write(std::string("QVPERF|HEADER|platform=") + (device.ios() ? "IPhonePlayer" : "Android") +
        " device=" + device.model + " os=" + phone.System() + " gpu=" + phone.Graphics() +
        " screen=" + Text(engine::Screen::width()) + "x" + Text(engine::Screen::height()) +
        " refresh=" + Text(device.refresh_rate) + " targetFps=" + Text(Time::target_fps) + " vSync=1 bootPinned=" +
        (QVBootPacing::At_Boot().Pinned_At_Boot ? "yes" : "NO") + " version=" + device.app_version);
}

void QVPerfProbe::Write_State(std::string_view why) {
  Guard("QVPerfProbe.Emit_State", [&] {
    const QVPreferences& s = *qvP;
    const engine::Device& device = engine::Device::Get();
    const std::string country = QVSupabaseSync::Device_Country();
    std::string line = "QVSTATE|" + std::string(why) + "| version=" + device.app_version +
                       " level=" + Text(s.current_level) + " fail_count=" + Text(s.fail_count) +
                       " fail_count_final=" + Text(s.fail_count_final) +
                       " levels_passed_today=" + Text(s.levels_passed_today) + " skips=" + Text(s.skip_level_count) +
                       " streak=" + Text(s.play_streak) + " mode=" +
                       (s.replay_mode    ? "REPLAY (nothing is recorded)"
                        : s.jj_plus_mode ? "PLUS (nothing is recorded)"
                                         : "normal") +
                       " replaying_level=" + Text(s.replaying_level) + " last_outcome=" +
                       (s.level_failed   ? "failed"
                        : s.level_passed ? "passed"
                                         : "-") +
                       " country=" + (country.empty() ? "null" : country) + " mgdRegion=" + device.region;
    State_Asked(line);
    Write(line);
  });
}

void QVPerfProbe::Watch_Progress() {
  if (qvP->current_level < 1) return;
  const std::array now{qvP->fail_count, qvP->fail_count_final, qvP->levels_passed_today};
  const auto before = std::exchange(progress_, now);
  if (before[0] < 0 || before == now) return;
  const auto change = [&](std::size_t i) { return Text(before[i]) + "->" + Text(now[i]); };
  Write_State("CHANGE fail_count " + change(0) + " final " + change(1) + " passed_today " + change(2));
}

void QVPerfProbe::OnFrame() {
  const float ms = Time::real_delta() * 1000;
  if (samples_.size() < kCapacity)
    samples_.push_back(ms);
  else
    samples_[next_++ % kCapacity] = ms;
  if (input_at_ >= 0) {
    input_ms_ = (Time::real_now() - input_at_) * 1000;
    input_frames_ = Time::frame() - input_frame_;
    input_at_ = -1;
  }
  Watch_Progress();
  if (Time::real_now() < next_report_) return;
  next_report_ = Time::real_now() + report_seconds;
  Guard("QVPerfProbe.Emit", [this] { Report(); });
  samples_.clear();
  next_ = 0;
  input_ms_ = -1;
}

void QVPerfProbe::Report() {
  const auto s = Policy::FrameStats::Summarise(samples_);
  const std::string input =
      input_ms_ < 0 ? "" : " lastInput=" + Fixed(input_ms_, 1) + "ms/" + Text(input_frames_) + "f";
  const int off_clock = Policy::QVFramePacing::CountImpossibleAt(samples_, s.Count, 60);
  Write("QVPERF|" + Text(++report_index_) + "|level=" + Text(qvP->current_level) +
        " scene=" + engine::Scenes::Current() + " banner=" + (qvP->qv_advertising_manager ? "possible" : "unknown") +
        " n=" + Text(s.Count) + " meanFps=" + Fixed(s.MeanFps, 1) + " mean=" + Fixed(s.MeanMs, 2) + " median=" +
        Fixed(s.MedianMs, 2) + " p90=" + Fixed(s.P90Ms, 2) + " p95=" + Fixed(s.P95Ms, 2) + " p99=" + Fixed(s.P99Ms, 2) +
        " max=" + Fixed(s.MaxMs, 2) + " janky=" + Fixed(s.JankyPct, 1) + "% severe=" + Fixed(s.SeverePct, 1) + "%" +
        input + " offClock60=" + Text(off_clock) + " | " + std::string(Policy::FrameStats::Verdict(s)));
  Write_State("periodic");
}

}  // namespace QV
