#pragma once
#include <gtest/gtest.h>

#include "core/build_settings.h"
#include "core/launch.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "engine/app.h"
#include "engine/time.h"

namespace QV {

// A player's state without a game around it: an empty store, a set clock, and the state object switched off.
class PlayerTest : public testing::Test {
 protected:
  void SetUp() override {
    engine::App::Launch({.store_path = "", .boot = [] {}, .sound = false, .seed = 1});
    ++launches;
    ZSecurePrefs::Initialize(Build::kStorePassword, Build::kStoreSalt);
    state = engine::Object::Make("player").add_off<QVPreferences>();
  }
  void TearDown() override {
    engine::App::Quit();
    engine::Clock::Reset();
  }

  void At(Policy::DateTime utc, int minutes_east = 0) { engine::Clock::Set(utc, minutes_east); }
  void Play(double seconds) { engine::App::Frame(seconds); }  // real time passes

  Ref<QVPreferences> state;
};

}  // namespace QV
