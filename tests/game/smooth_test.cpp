// Nothing stands still, jumps or falls apart while time goes by.
#include "engine/screen/context.h"
#include "engine/screen/screen.h"
#include "game/outcome/outcome.h"
#include "game/pulse.h"
#include "tests/game/table.h"

namespace QV {
namespace {

class Smooth : public LevelTable {
 protected:
  void TearDown() override { engine::App::SetPainter(nullptr); }  // else the tests after it paint each frame

  void Frame() {
    constexpr int kMaking = 12;  // the first frames of a scene make it
    phone.Play(Phone::kFrame);
    since = std::exchange(scene, engine::Scenes::Current()) == scene ? since + 1 : 0;
    const std::size_t before = std::exchange(drawn, engine::ThePainter().drawn());
    if (since >= kMaking) most = std::max(most, drawn - before);
  }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) Frame();
  }
  // Taps, holds and drags without looking, until that ends the attempt.
  void Lose() {
    for (int i = 0; i < 200 && !game().game_over; ++i) {
      engine::Input::Press(0, {642, 900});
      for (const float x : {700, 800, 900, 800, 700, 600}) engine::Input::MoveTo(0, {x, 900}), Frames(2);
      engine::Input::Release(0);
      Frames(6);
    }
    ASSERT_TRUE(game().game_over);
  }
  void Go_Home() {
    for (int i = 0; i < 1500 && engine::Scenes::Current() != "Menu"; ++i) Frame();
    ASSERT_EQ(engine::Scenes::Current(), "Menu");
    Frames(120);
  }

  std::string scene;
  int since = 0;
  std::size_t drawn = 0, most = 0;  // pixels so far, and for one frame
};

// What the processor draws takes it milliseconds.
TEST_F(Smooth, NothingLargeIsDrawnWhileTheCameraMoves) {
  constexpr std::size_t kMost = 250'000;  // a medal and a few words, in about a millisecond
  phone.Launch(Phone::kToMenu);
  if (!engine::OpenOffscreen(32, 64)) GTEST_SKIP() << "no OpenGL ES here";
  for (const Kind way : Every_Way()) {
    SCOPED_TRACE(Policy::JJ2Ladder::NameOf(way));
    const int level = Levels_Of(way).back();
    Begin(level);
    Lose();
    Go_Home();
    Begin(level);
    game().outcome->Level_Passed();
    Go_Home();
    EXPECT_LE(std::exchange(most, 0), kMost);
  }
  EXPECT_GT(drawn, kMost);
}

// As floats, large angles grow in steps of their own, and dots drift into one another.
TEST_F(Smooth, ABoardLeftOpenKeepsItsAnglesSmall) {
  for (const Kind way : Every_Way()) {
    Begin(Levels_Of(way).back());
    phone.Play(40);
    for (const auto& info : ring().dots_circulating)
      EXPECT_LE(std::fabs(info->angle), engine::kFullTurn) << Policy::JJ2Ladder::NameOf(way);
  }
}

// The time comes in one frame. Threads would cut it into too many steps; a time limit would end it.
TEST_F(Smooth, ABoardThatMovesStillDoesAfterHours) {
  constexpr float kHours = 2 * 3600;
  const auto moves = [this] {
    const auto places = [] {
      std::vector<engine::Vec3> at;
      for (const auto& piece : engine::FindAll<engine::Renderer>())
        at.push_back(piece->object().world_position() + piece->object().world_rotation() * engine::Vec3{1, 0, 0});
      return at;
    };
    const auto before = places();
    for (double t = 0; t < 10; t += 0.5) {
      phone.Play(0.5);
      if (places() != before) return true;
    }
    return false;
  };
  int moved = 0;
  for (int level = 1; level <= Policy::JJ2Ladder::kLevels; ++level) {
    Begin(level);
    phone.Play(4);  // until the card is still
    if (game().timeLimit || game().mechanic->draws() || !moves()) continue;
    ++moved;
    engine::Time::max_delta = engine::Time::fixed_step = kHours;
    engine::App::Frame(kHours);
    phone.Play(0.5);  // what smooths the frames has forgotten it
    engine::Time::max_delta = 0.1f, engine::Time::fixed_step = 0.0167f;
    EXPECT_TRUE(moves()) << level;
  }
  EXPECT_GT(moved, 400);
}

TEST_F(Smooth, TheHubBreathesOnWhateverItsBeatDoes) {
  Begin(Levels_Of(Kind::JJ).back());
  CentreRythmicPulse& pulse = *game().centreRythmicPulse1;
  phone.state().first_session = false;  // on the first day it is still
  pulse.set_enabled(true);
  float size = pulse.object().scale().x, deepest = 0;
  for (int i = 0; i < 900; ++i) {
    if (i % 90 == 0) pulse.Begin(10, i / 90 + 1);  // the last but one quickens it, the last once more
    phone.Play(Phone::kFrame);
    const float before = std::exchange(size, pulse.object().scale().x);
    EXPECT_NEAR(size / before, 1, 0.01) << i;
    deepest = std::max(deepest, size / pulse.original_scale.x);
  }
  EXPECT_GT(deepest, 1.1);
}

TEST_F(Smooth, TheCloseUpComesWithoutAJerk) {
  for (const Kind way : Every_Way()) {
    Begin(Levels_Of(way).back());
    Lose();
    float size = 0, pace = 0;  // it may be under way already
    for (const int scene = engine::Scenes::changes(); engine::Scenes::changes() == scene; phone.Play(Phone::kFrame)) {
      const float before = std::exchange(size, game().View_Camera()->size),
                  was = std::exchange(pace, before > 0 ? size / before : 0);
      if (was > 0) EXPECT_NEAR(pace / was, 1, 0.03) << Policy::JJ2Ladder::NameOf(way);
    }
  }
}

}  // namespace
}  // namespace QV
