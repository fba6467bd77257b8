// Touches, keys, clocks and chance.
#include <set>

#include "tests/engine/playing.h"

namespace engine {
namespace {

using Inputs = Playing;
using QV::Policy::DateTime;

TEST_F(Inputs, ATouchBeginsMovesAndEndsInSeparateFrames) {
  auto& owner = Object::Make("Owner").add<Quiet>();
  Input::Watch(owner, [](const Touch& t) { notes().push_back(t.phase == Touch::Phase::Began ? "down" : "up"); });
  Input::Press(0, {10, 20});
  Input::MoveTo(0, {30, 20});
  Input::Release(0);
  Input::Press(0, {1, 1});  // a second tap before the first was seen
  const Touch::Phase phases[] = {Touch::Phase::Began, Touch::Phase::Ended, Touch::Phase::Began, Touch::Phase::Still};
  Lines seen;
  for (const auto phase : phases) {
    Frames(1);
    ASSERT_EQ(Input::Touches().size(), 1u);
    EXPECT_EQ(Input::Find(0)->phase, phase);
  }
  EXPECT_EQ(TakeNotes(), (Lines{"down", "up", "down"}));
  Input::MoveTo(0, {4, 5});
  Frames(1);
  EXPECT_EQ(Input::Find(0)->delta(), (Vec2{3, 4}));
  Input::CancelAllTouches();
  Frames(1);
  EXPECT_EQ(Input::Find(0)->phase, Touch::Phase::Cancelled);
  Frames(1);
  EXPECT_TRUE(Input::Touches().empty());
}

TEST_F(Inputs, AKeyIsPressedInOneFrame) {
  Input::PutKey(Key::Space, true);
  Frames(1);
  EXPECT_TRUE(Input::KeyPressed(Key::Space) && Input::KeyHeld(Key::Space));
  Input::PutKey(Key::Space, true);  // repeated by the keyboard
  Frames(1);
  EXPECT_TRUE(!Input::KeyPressed(Key::Space) && Input::KeyHeld(Key::Space));
}

TEST_F(Inputs, TheClockCanBeSet) {
  Clock::Set(DateTime::Of(2026, 3, 6, 23, 30), 60);
  Frames(10, 1);
  EXPECT_EQ(Clock::Utc(), DateTime::Of(2026, 3, 6, 23, 30, 10));
  EXPECT_EQ(Clock::Local(), DateTime::Of(2026, 3, 7, 0, 30, 10));
  EXPECT_EQ(Clock::OffsetMinutes(), 60);
  Clock::Reset();
  for (const auto& [zone, minutes] : {std::pair{"UTC-9", 540}, {"UTC+10", -600}}) {  // the player flies while it runs
    setenv("TZ", zone, 1);
    EXPECT_EQ(Clock::OffsetMinutes(), minutes);
  }
  unsetenv("TZ");
  EXPECT_GT(Clock::Utc().Year(), 2020);
}

TEST_F(Inputs, FixedStepsKeepPaceWithTime) {
  struct Counting : Component {
    int steps = 0;
    Routine Count() {
      for (;; ++steps) co_await PhysicsStep{};
    }
    void OnStart() override { Run(Count()); }
  };
  auto& counting = Object::Make("Steps").add<Counting>();
  Frames(1);
  Frames(600);
  EXPECT_NEAR(counting.steps, 10 / 0.0167, 1);
}

TEST_F(Inputs, ChanceExcludesTheUpperEndAndRepeatsWithItsSeed) {
  std::set<int> seen;
  for (int i = 0; i < 200; ++i) seen.insert(Random::Range(-1, 2));
  EXPECT_EQ(seen, (std::set{-1, 0, 1}));
  EXPECT_EQ(Random::Range(3, 3), 3);
  Random::Seed(5);
  const std::string guid = Random::Guid();
  Random::Seed(5);
  EXPECT_EQ(Random::Guid(), guid);
  EXPECT_EQ(guid.size(), 36u);
  EXPECT_EQ(guid[14], '4');
}

}  // namespace
}  // namespace engine
