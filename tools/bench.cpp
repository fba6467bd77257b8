// What the engine and the game take, without drawing.
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <filesystem>

#include "base/date_stamps.h"
#include "tests/phone.h"
#include "tools/turning_ring.h"

namespace {

using namespace engine;

void Launch(std::function<void()> boot, const std::string& store = {}) {
  App::Options options;
  options.store_path = store;
  options.boot = std::move(boot);
  options.sound = false;
  options.seed = 1;
  App::Launch(std::move(options));
}

void TurningRing(benchmark::State& state) {
  Launch([&] { turning_ring::Build(static_cast<int>(state.range(0))); });
  for (int i = 0; i < 10; ++i) App::Frame(Time::fixed_step);
  for (auto _ : state) App::Frame(Time::fixed_step);
  App::Quit();
}
BENCHMARK(TurningRing)->Arg(60)->Arg(240);

void RebuildRing(benchmark::State& state) {
  Launch([] { turning_ring::Build(60); });
  for (auto _ : state) {
    turning_ring::Rebuild(60);
    App::Frame(Time::fixed_step);
  }
  App::Quit();
}
BENCHMARK(RebuildRing);

void Tweens(benchmark::State& state) {
  Launch([&] {
    for (int i = 0; i < state.range(0); ++i)
      Tween::MoveLocalY(Object::Make("Moving"), 1, 0.5f).Ease(Ease::InOutSine).PingPong();
  });
  for (auto _ : state) App::Frame(1 / 60.0);
  App::Quit();
}
BENCHMARK(Tweens)->Arg(1000);

void SaveStore(benchmark::State& state) {
  const QV::Scratch scratch("bench");
  Launch({}, scratch.File("player"));
  for (int i = 0; i < state.range(0); ++i)
    Store::Get().set("some_key_of_the_player_" + std::to_string(i), "a stored value");
  int round = 0;
  for (auto _ : state) {
    Store::Get().set("changing", std::to_string(++round));
    Store::Get().Save();
  }
  App::Quit();
}
BENCHMARK(SaveStore)->Arg(600);

// What a save costs the frame it is asked in, of a player who has counted something every day for so many years.
void SavePlayersFile(benchmark::State& state) {
  SetConsole(false);
  QV::Phone phone;
  phone.Launch(QV::Phone::kToMenu);
  const auto began = Clock::Local();
  const int days = static_cast<int>(state.range(0)) * 365;
  std::string dates;
  for (int day = 0; day < days; ++day) {
    const auto date = began.AddDays(day);
    const std::string stamp = QV::Policy::DateStamps::Day(date);
    for (const std::string& key : {"levels_passed_" + stamp, "xp_cap_daily_" + stamp, "xp_cap_dots_" + stamp,
                                   "d" + std::to_string(day) + "_ad_phasing"})
      QV::ZSecurePrefs::SetInt(key, day);
    dates += QV::Policy::FormatDate(date, "MM_dd_yyyy,");
  }
  QV::ZSecurePrefs::SetString("played_dates", dates);
  QV::ZSecurePrefs::Save();
  Clock::Set(began.AddDays(days), 0);
  phone.Launch(QV::Phone::kToMenu);
  int level = 0;
  for (auto _ : state) {
    QV::ZSecurePrefs::SetInt("currentLevel", ++level);
    QV::ZSecurePrefs::Save();
    Store::Get().SaveWhenDue();
    state.PauseTiming();
    Store::Get().Settle();
    state.ResumeTiming();
  }
  state.counters["values"] = static_cast<double>(Store::Get().values().size());
}
BENCHMARK(SavePlayersFile)->Arg(0)->Arg(3)->Unit(benchmark::kMicrosecond);

// The frame in which the next attempt at a level replaces the last.
void NewAttempt(benchmark::State& state) {
  SetConsole(false);
  QV::Phone phone;
  phone.Launch(QV::Phone::kToMenu);
  phone.state().first_session = false;
  phone.state().current_level = static_cast<int>(state.range(0));
  for (auto _ : state) {
    state.PauseTiming();
    phone.Play(0.1);
    Scenes::Load("Game");
    state.ResumeTiming();
    App::Frame(QV::Phone::kFrame);
  }
}
BENCHMARK(NewAttempt)->Arg(1)->Arg(10)->Arg(40)->Unit(benchmark::kMillisecond);

void StartToFirstFrame(benchmark::State& state) {  // a whole process, from its start to its end
  const std::string ring = std::filesystem::read_symlink("/proc/self/exe").replace_filename("ring").string();
  const std::string command = "FRAMES=1 exec '" + ring + "' >/dev/null";
  for (auto _ : state)
    if (std::system(command.c_str()) != 0) state.SkipWithError("build/ring does not run");
}
BENCHMARK(StartToFirstFrame)->UseRealTime()->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
