// Sounds, haptics and the streak of a shot.
#include <gtest/gtest.h>

#include <map>

#include "core/audio_manager.h"
#include "core/preferences.h"
#include "core/vibration_manager.h"
#include "game/shot_streak.h"
#include "tests/game/table.h"
#include "tests/player/player.h"

namespace QV {
namespace {

class Cues : public testing::Test {
 protected:
  void SetUp() override {
    phone.Launch(Phone::kToMenu);
    engine::CancelAll();  // else the first level starts by itself
    audio = phone.state().qv_audio_manager;
    haptics = phone.state().qv_vibration_manager;
    engine::TakePlayedSounds();
    engine::Haptics::TakePlayed();
  }
  static std::vector<float> Pitches() {
    std::vector<float> pitches;
    for (const auto& played : engine::TakePlayedSounds()) pitches.push_back(played.pitch);
    return pitches;
  }
  Phone phone;
  Ref<QVAudioManager> audio;
  Ref<QVVibrationManager> haptics;
};

TEST_F(Cues, FourDotsSoundTogetherAndTheFifthTakesTheOldest) {
  for (int i = 0; i < 4; ++i) {
    audio->Play_Dot_Shot(1);
    phone.Play(0.02);
  }
  for (const auto& voice : audio->dot_voices) EXPECT_TRUE(voice->playing());
  const int second = audio->dot_voices[1]->sample();
  audio->Play_Dot_Landed(0);
  EXPECT_EQ(audio->audioSource1->sample(), 0);
  EXPECT_EQ(audio->dot_voices[1]->sample(), second);
  EXPECT_EQ(Pitches(), (std::vector{1.08f, 1.08f, 1.08f, 1.08f, 1.0f}));
}

class Volleys : public LevelTable {};

TEST_F(Volleys, ThatLandTogetherSoundAsOneDot) {
  for (const int level : {2, 63, 98}) {
    Begin(level);
    player::Player player;
    int heard = 0;
    for (int i = 0; i < 600 && !game().game_over; ++i) {
      player.Act();
      engine::TakePlayedSounds();
      phone.Play(Phone::kFrame);
      std::map<float, int> sounds;  // by their volume: the one of a shot, the one of a landing
      for (const auto& played : engine::TakePlayedSounds())
        if (played.clip == phone.state().qv_audio_manager->dot_sound) ++heard, ++sounds[played.volume];
      for (const auto& [volume, count] : sounds) EXPECT_EQ(count, 1) << "level " << level << ", volume " << volume;
    }
    EXPECT_GT(heard, 0) << level;
  }
}

TEST_F(Cues, TheSilenceBeforeAClipIsSkippedOnceItIsLoaded) {
  audio->fail_sound = std::make_shared<engine::Clip>(
      [] {
        std::vector<float> late(4000);
        late.resize(5000, 0.5f);
        return late;
      },
      1000);
  audio->menu_sound = std::make_shared<engine::Clip>(
      [] {
        std::vector<float> late(100);
        late.resize(5000, 0.5f);
        return late;
      },
      1000);
  for (int i = 0; i < 2; ++i) audio->Play_Fail_Sound(), audio->Play_Menu_Sound();
  std::vector<int> from;
  for (const auto& played : engine::TakePlayedSounds()) from.push_back(played.from_sample);
  EXPECT_EQ(from, (std::vector{0, 0, 0, 98}));  // a quarter of a second is looked through
}

TEST_F(Cues, TheMusicFadesAndGoesOnWhereItStopped) {
  audio->Play_Background_Sound(true);
  EXPECT_EQ(audio->audioSource5->sample(), 0);
  phone.Play(1);
  audio->Set_Background_Level(0);
  phone.Play(0.1);
  EXPECT_NEAR(audio->audioSource5->volume, 0.6f, 0.1f);
  phone.Play(0.2);
  EXPECT_EQ(audio->audioSource5->volume, 0);
  audio->Stop_Background_Sound();
  phone.Play(1);
  audio->Play_Background_Sound(true);
  EXPECT_EQ(audio->audioSource5->volume, 1);
  EXPECT_NEAR(audio->audioSource5->sample() / 22050.0, 1.3, 0.05);
  audio->Play_Background_Sound(false);
  EXPECT_EQ(audio->audioSource5->sample(), 0);
}

TEST_F(Cues, APassSoundsLowerAfterManyFailsAndNothingSoundsWhenOff) {
  for (const auto& [fails, pitch] : {std::pair{0, 1.06f}, {10, 0.98f}, {25, 0.9f}, {-3, 1.06f}}) {
    audio->Play_Success_Sound(fails);
    EXPECT_FLOAT_EQ(Pitches().front(), pitch);
  }
  phone.state().sound_on = phone.state().vibrate_on = false;
  audio->Play_Dot_Sound(), audio->Play_Dot_Shot(0), audio->Play_Dot_Landed(0), audio->Play_Fail_Sound();
  audio->Play_Success_Sound(), audio->Play_New_Level_Sound(), audio->Play_Menu_Sound(),
      audio->Play_Background_Sound(true);
  haptics->Dot_Shot(), haptics->Level_Failed(3), haptics->Level_Passed();
  EXPECT_TRUE(engine::TakePlayedSounds().empty());
  EXPECT_TRUE(engine::Haptics::TakePlayed().empty());
}

TEST_F(Cues, PulsesMarkAFailAndAPass) {
  const auto pulses = [&](int expected_pattern) {
    phone.Play(5);
    const auto played = engine::Haptics::TakePlayed();
    for (const int pattern : played) EXPECT_EQ(pattern, expected_pattern);
    return played.size();
  };
  QVPreferences& state = phone.state();
  state.last_scene = 2;
  for (const auto& [asked, given] : {std::pair{-1, 1u}, {0, 1u}, {3, 3u}, {7, 4u}}) {
    haptics->Level_Failed(asked);
    EXPECT_EQ(pulses(3), given) << asked;
  }
  struct Case {
    int level, fails;
    std::size_t pulses;
  };
  for (const Case& c : {Case{9, 0, 3}, {9, 20, 5}, {14, 8, 8}, {24, 20, 14}, {39, 19, 18}, {45, 25, 26}}) {
    state.current_level = c.level, state.fail_count = c.fails;
    haptics->Level_Passed();
    EXPECT_EQ(pulses(7), c.pulses) << c.level;
  }
  EXPECT_FALSE(haptics->vibrate_runner);

  haptics->Dot_Shot();
  haptics->Level_Failed(4);
  EXPECT_EQ(engine::Haptics::TakePlayed(), std::vector{8});  // not at once after another
  phone.Play(0.1);
  state.last_scene = 1;  // the game scene is left
  EXPECT_EQ(pulses(3), 1u);
}

TEST_F(Cues, TheStreakFollowsOneDotAtATime) {
  engine::Object& parent = engine::Object::Make("Game");
  const auto dot = [](engine::Vec3 at) -> engine::Object& {
    engine::Object& made = engine::Object::Make("Dot_Queue");
    made.set_position(at);
    auto& sprite = made.add<engine::Sprite>();
    sprite.colour = {1, 0, 0, 0.5f};
    sprite.size = {2, 2};
    return made;
  };
  QVShotStreak& streak = QVShotStreak::Create(parent);
  engine::Object &first = dot({0, -4}), &second = dot({3, -4});
  streak.Follow(first, 0.2f);
  for (float y = -4; y < -3; y += 0.2f) first.set_y(y), phone.Play(Phone::kFrame);
  EXPECT_GE(streak.trail->points.size(), 2u);
  EXPECT_EQ(streak.trail->start_colour, (engine::Colour{1, 0, 0, 0.14f}));
  EXPECT_FLOAT_EQ(streak.trail->start_width, 1.1f);
  streak.Follow(second, 0.2f);
  phone.Play(0.02);
  for (const engine::Vec3& point : streak.trail->points) EXPECT_EQ(point.x, 3);  // no line between the two
  second.Destroy();
  phone.Play(0.02);
  EXPECT_FALSE(streak.trail->emitting);
  streak.Follow(first, 0);
  phone.Play(0.01);
  EXPECT_FALSE(streak.trail->emitting || streak.target);
}

}  // namespace
}  // namespace QV
