// Which fingers count, and when.
#include "game/mechanics/thread/thread_mechanic.h"
#include "game/mechanics/yv/yv_mechanic.h"
#include "game/outcome/game_hud.h"
#include "tests/game/table.h"

namespace QV {
namespace {

using engine::Input;

class Fingers : public LevelTable {
 protected:
  int Shots_Of(std::initializer_list<int> fingers, double apart = 0) {
    const int before = phone.state().dots_shot;
    for (const int finger : fingers) {
      Input::Press(finger, {642, 700});
      if (apart > 0) phone.Play(apart);
    }
    phone.Play(Phone::kFrame);
    for (const int finger : fingers) Input::Release(finger);
    phone.Play(Phone::kFrame);
    return phone.state().dots_shot - before;
  }
};

TEST_F(Fingers, AHoldEndsWithTheLastOne) {
  Begin(Kind::YV, 2);
  for (const int leaves_first : {1, 0}) {
    for (const int finger : {0, 1}) Input::Press(finger, {642, 700}), phone.Play(0.1);
    Input::Release(leaves_first);
    phone.Play(0.1);
    EXPECT_TRUE(Played<YVMechanic>().yv_holding) << leaves_first;
    Input::Release(1 - leaves_first);
    phone.Play(0.1);
    EXPECT_FALSE(Played<YVMechanic>().yv_holding) << leaves_first;
  }
}

TEST_F(Fingers, OneThatLandsAsAnotherLeavesDrawsOn) {
  Begin(Kind::T77, 1);
  phone.Play(1);
  Input::Press(0, {642, 900});
  phone.Play(0.1);
  Input::Release(0);
  Input::Press(1, {500, 900});
  phone.Play(0.1);
  const double before = Played<ThreadMechanic>().thread_run.Y;
  Input::MoveTo(1, {500, 860});
  phone.Play(0.1);
  Input::Release(1);
  EXPECT_LT(Played<ThreadMechanic>().thread_run.Y, before);
}

// An impatient second tap was meant for the board before.
TEST_F(Fingers, ANewBoardTakesNoShotAtOnceButIsHeldAndDrawnOn) {
  Begin(1);
  for (const Kind way : {Kind::JJ, Kind::PP, Kind::KK, Kind::VV, Kind::ZE, Kind::YV, Kind::T77}) {
    phone.state().current_level = Levels_Of(way).front();
    phone.state().LoadNextSceneAsync("Game");
    while (phone.state().isReloading()) phone.Play(Phone::kFrame);
    Input::Press(0, {642, 700});
    phone.Play(2 * Phone::kFrame);
    table = engine::FindAny<DotGameManager>();
    EXPECT_EQ(game().first_touch, way == Kind::YV || way == Kind::T77) << int(way);
    Input::Release(0);
    phone.Play(0.3);
    EXPECT_FALSE(game().game_over);
    Tap();
    EXPECT_TRUE(game().first_touch) << int(way);
  }
}

TEST_F(Fingers, TheEdgeOfAHandFiresOnceWhereASecondDotWouldMeetTheFirst) {
  for (const Kind way : {Kind::JJ, Kind::PP}) {
    Begin(Levels_Of(way).front());
    EXPECT_EQ(Shots_Of({0, 1}), 1);
    Begin(Levels_Of(way).front());
    EXPECT_EQ(Shots_Of({0, 1}, 0.05), 2) << "two thumbs";
  }
}

TEST_F(Fingers, WhoSlidesOffTheLogoStays) {
  Begin(20);
  const auto logo = game().hud->jj_logo_rect->on_screen().centre();
  for (const bool slides : {true, false}) {
    Input::Press(0, logo);
    phone.Play(0.2);
    if (slides) Input::MoveTo(0, {642, 1400}), phone.Play(0.2);
    Input::Release(0);
    phone.Play(1);
    EXPECT_EQ(static_cast<bool>(engine::FindAny<DotGameManager>()), slides);
  }
}

}  // namespace
}  // namespace QV
