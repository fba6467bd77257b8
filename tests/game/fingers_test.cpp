// Boards that are held or drawn on heed whichever finger is still down.
#include "game/mechanics/thread/thread_mechanic.h"
#include "game/mechanics/yv/yv_mechanic.h"
#include "tests/game/table.h"

namespace QV {
namespace {

using engine::Input;

class Fingers : public LevelTable {};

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

}  // namespace
}  // namespace QV
