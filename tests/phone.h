#pragma once
#include <fstream>
#include <iterator>
#include <string>

#include "app/boot.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "engine/engine.h"
#include "platform/services.h"
#include "tests/scratch.h"

namespace QV {

// A phone of one test: the game is launched on it as often as the test likes, and the player's file is kept in between.
class Phone {
 public:
  Phone() {
    platform::Services::Get().Renew();
    engine::Device::Get().built_on = Policy::DateTime::Of(2025, 1, 1).DayNumber();
    Set_Time(2026, 3, 6, 9);
  }
  ~Phone() {
    Quit();
    engine::Clock::Reset();
    engine::Screen::Set(1284, 2778);
    engine::Device::Get().built_on = 0;
  }

  static void Set_Time(int year, int month, int day, int hour = 9, int minute = 0) {
    engine::Clock::Set(Policy::DateTime::Of(year, month, day, hour, minute), 0);
  }
  void Launch(double seconds = 0) {
    Quit();
    engine::App::Launch({.store_path = store_, .boot = Boot, .sound = false, .seed = 1});
    Play(seconds);
  }
  static void Play(double seconds) {
    for (double t = 0; t < seconds; t += kFrame) {
      engine::App::Frame(kFrame);
      engine::Store::Get().Settle();  // a frame is long for a disk, but here it takes no time
    }
  }
  static void Quit() {
    if (engine::App::running()) engine::App::Quit();
  }
  // The system ends the game without a word: only what was saved by then is kept.
  void Kill() {
    const std::string saved = File();
    Quit();
    std::ofstream(store_, std::ios::binary) << saved;
  }
  std::string File() const {
    std::ifstream file(store_, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
  }
  static QVPreferences& state() { return *FindPreferences(); }

  static constexpr double kFrame = 1 / 60.0;
  static constexpr double kToMenu = 1;  // seconds from the launch until it is up

 private:
  const Scratch scratch_{"phone"};
  const std::string store_ = scratch_.File("player");
};

}  // namespace QV
