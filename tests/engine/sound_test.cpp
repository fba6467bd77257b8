// Sounds by the game's clock, and what the speaker makes of them.
#define AL_ALEXT_PROTOTYPES
#include <AL/alc.h>
#include <AL/alext.h>

#include <atomic>
#include <cmath>
#include <thread>

#include "engine/screen/speaker.h"
#include "engine/terminal.h"
#include "tests/engine/playing.h"

namespace engine {
namespace {

ClipPtr Even(float value, int length, int rate = 44100) {
  return std::make_shared<Clip>([=] { return std::vector<float>(static_cast<std::size_t>(length), value); }, rate);
}

class Sounds : public Playing {
 protected:
  void SetUp() override {
    Playing::SetUp();
    object = Object::Make("Sounds");
  }
  AudioSource& Source(ClipPtr clip) {
    AudioSource& source = object->add<AudioSource>();
    source.clip = std::move(clip);
    return source;
  }
  Ref<Object> object;
};

TEST_F(Sounds, KeepToTheGamesClockWithoutASpeaker) {
  AudioSource& source = Source(Even(0.5f, 1000, 1000));
  source.Play(200);
  source.pitch = 2;
  Frames(1, 0.25);
  EXPECT_EQ(source.sample(), 700);
  EXPECT_TRUE(source.playing());
  App::Pause(true);
  Frames(1, 10);
  App::Pause(false);
  Frames(1, 10);
  EXPECT_NEAR(source.sample(), 733, 1);  // one usual frame later
  Frames(1, 0.25);
  EXPECT_FALSE(source.playing());

  source.loop = true, source.pitch = 1;
  source.Play();
  Frames(1, 2.25);
  EXPECT_EQ(source.sample(), 250);
  object->set_active(false);
  EXPECT_FALSE(source.playing());
  const auto played = TakePlayedSounds();
  ASSERT_EQ(played.size(), 2u);
  EXPECT_EQ(played[0].from_sample, 200);
  EXPECT_EQ(played[0].clip, source.clip);
}

// A device that gives its sound to the test.
class Heard : public Sounds {
 protected:
  void SetUp() override {
    Sounds::SetUp();
    Open();
  }
  void Open() {
    device = alcLoopbackOpenDeviceSOFT(nullptr);
    if (!device) GTEST_SKIP() << "no loopback device";
    constexpr ALCint kMono[] = {
        ALC_FORMAT_CHANNELS_SOFT, ALC_MONO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, ALC_FREQUENCY, 44100, 0};
    auto speaker = SpeakerOn(device, kMono);
    ASSERT_TRUE(speaker);
    SetSpeaker(std::move(speaker));
  }
  void TearDown() override {
    SetSpeaker(nullptr);
    Sounds::TearDown();
  }
  std::vector<float> Listen(int samples) {
    std::vector<float> heard(static_cast<std::size_t>(samples));
    alcRenderSamplesSOFT(device, heard.data(), samples);
    return heard;
  }
  ALCdevice* device = nullptr;
};

TEST_F(Heard, VolumePitchAndPlaceReachTheSpeaker) {
  AudioSource& source = Source(Even(0.5f, 44100));
  source.volume = 0.5f;
  source.Play(44100 / 2);
  const float level = Listen(4410).back();
  EXPECT_GT(level, 0.1f);
  Listener::set_volume(0.5f);
  Frames(1);
  EXPECT_NEAR(Listen(4410).back(), level / 2, 0.01f);
  Listen(44100 / 2);
  EXPECT_NEAR(Listen(100).back(), 0, 1e-4f);  // it began halfway
}

TEST_F(Heard, AStoppedWaveDoesNotClickAndANewOnePlaysBeside) {
  AudioSource& source = Source(Even(0.5f, 44100 * 10));
  source.Play();
  float last = Listen(4410).back();
  const float full = last;
  source.Stop();
  float steepest = 0;
  for (int frame = 0; frame < 6; ++frame) {
    for (const float now : Listen(735)) steepest = std::max(steepest, std::fabs(now - std::exchange(last, now)));
    Frames(1);
  }
  EXPECT_NEAR(last, 0, 1e-4f);
  EXPECT_LT(steepest, full / 20);
  source.Play();
  Frames(3);
  EXPECT_NEAR(Listen(4410).back(), full, 0.01f);
}

TEST_F(Heard, WhoLeavesAndComesBackHearsNoClickFromABusyDevice) {
  constexpr int kLate = 3;  // frames that it makes at once
  Source(Even(0.5f, 44100 * 10)).Play();
  float last = Listen(4410).back(), steepest = 0;
  const float full = last;
  for (const bool away : {true, false}) {
    App::Pause(away);
    for (int i = 0; i < 5; ++i) {
      Frames(kLate);
      for (const float now : Listen(kLate * 735))
        steepest = std::max(steepest, std::fabs(now - std::exchange(last, now)));
    }
    EXPECT_NEAR(last, away ? 0 : full, 0.01f);
  }
  EXPECT_LT(steepest, full / 20);
}

TEST_F(Heard, WhatPlaysGoesOnOnTheNextDevice) {
  AudioSource& source = Source(std::make_shared<Clip>([] {
    std::vector<float> falls(44100, 0.5f);
    falls.resize(2 * 44100, 0.25f);
    return falls;
  }));
  source.Play();
  const float full = Listen(4410).back();
  SetSpeaker(nullptr);
  Frames(12, 0.1);
  Open();
  EXPECT_NEAR(Listen(4410).back(), full / 2, 0.01f);
}

// Devices come and go.
class Devices : public Sounds {
 protected:
  struct Found : Speaker {
    std::int64_t Play(const ClipPtr&, int, How) override { return 1; }
    void Change(std::int64_t, How) override {}
    void Stop(std::int64_t) override {}
    void Tend(float, bool) override {}
    bool Connected() const override { return there; }
  };
  static inline std::atomic<bool> there, slow;
  static inline std::atomic<int> tries;
  static std::unique_ptr<Speaker> Look() {
    for (int i = 0; slow && i < 1000; ++i) Wait();
    return ++tries, there ? std::make_unique<Found>() : nullptr;
  }
  static void Wait() { std::this_thread::sleep_for(std::chrono::milliseconds(1)); }
  bool Until(const std::function<bool()>& holds) {
    for (int i = 0; i < 5000 && !holds(); ++i) Play();
    return holds();
  }
  void Play() {
    sounding.Watch();
    Frames(1, 0.5);
    Wait();
  }
  Sounding sounding{Look};
};

TEST_F(Devices, ThatAreLookedForCostNoWordOfTheGame) {
  testing::internal::CaptureStderr();
  {
    const Hush hush;
    std::fputs("noise\n", stderr);
    Say("saved");
  }
  Say("on");
  EXPECT_EQ(testing::internal::GetCapturedStderr(), "saved\non\n");
}

TEST_F(Devices, AreLookedForBesideTheGameAFewTimesAndAgainWhenThePlayerIsBack) {
  there = false, slow = true, tries = 0;
  sounding.Watch();
  EXPECT_EQ(tries, 0) << "no frame waits for it";
  slow = false;
  EXPECT_TRUE(Until([] { return tries == 5; }));
  for (int i = 0; i < 100; ++i) Play();
  EXPECT_EQ(tries, 5);
  there = true;
  sounding.Back();
  EXPECT_TRUE(Until(SpeakerConnected));
  there = false;  // unplugged
  EXPECT_TRUE(Until([] { return tries == 8; }));
  there = true;
  EXPECT_TRUE(Until(SpeakerConnected));
}

}  // namespace
}  // namespace engine
