// What the engine and the game take, without drawing.
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <filesystem>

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
  const auto path = std::filesystem::temp_directory_path() / "engine_bench_store";
  Launch({}, path.string());
  for (int i = 0; i < state.range(0); ++i)
    Store::Get().set("some_key_of_the_player_" + std::to_string(i), "a stored value");
  int round = 0;
  for (auto _ : state) {
    Store::Get().set("changing", std::to_string(++round));
    Store::Get().Save();
  }
  App::Quit();
  std::filesystem::remove(path);
}
BENCHMARK(SaveStore)->Arg(600);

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
