#pragma once
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "core/boot.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "engine/app.h"
#include "engine/time.h"
#include "platform/stand_ins.h"
#include "policy/device/firebase_manager.h"
#include "policy/device/policy_bridge.h"

namespace QV {

// The game on a phone whose services answer: launched as often as a test likes, with the player's file kept.
class OnlineTest : public testing::Test {
 protected:
  OnlineTest() {
    Set_Time(2026, 3, 6, 9);
    service.remote_config.services = "Available";
  }
  ~OnlineTest() override {
    Quit();
    std::filesystem::remove(store_);
    engine::Clock::Reset();
  }

  static void Set_Time(int year, int month, int day, int hour = 9, int minute = 0) {
    engine::Clock::Set(Policy::DateTime::Of(year, month, day, hour, minute), 0);
  }
  void Launch(double seconds = 2) {  // time enough for a fetch
    Quit();
    engine::App::Launch({.store_path = store_, .boot = Boot, .sound = false, .seed = 1});
    Play(seconds);
  }
  static void Play(double seconds) {
    // Time moves in whole frames, so 2 seconds are about 120 calls.
    for (double t = 0; t < seconds; t += kFrame) engine::App::Frame(kFrame);
  }
  static void Quit() {
    if (engine::App::running()) engine::App::Quit();
  }
  // What the next fetch finds.
  void Configure(std::map<std::string, std::string> values) { service.remote_config.remote = std::move(values); }

  static QVPreferences& state() { return *FindPreferences(); }
  static QVFirebaseManager& client() { return *state().qv_firebase_manager; }
  static const Policy::CorePolicy& core() { return *QVPolicyBridge::CoreFor(state()); }

  // Set up before the constructor's body runs, which already uses it; Renew comes first so no test
  // inherits another's services.
  platform::StandIns service = [] {
    platform::Services::Get().Renew();
    return platform::StandIns::Get();
  }();

 private:
  static constexpr double kFrame = 1 / 60.0;
  // The process id keeps test runs side by side from sharing a file.
  const std::string store_ = std::filesystem::temp_directory_path() / ("jj2-online-" + std::to_string(getpid()));
};

}  // namespace QV
