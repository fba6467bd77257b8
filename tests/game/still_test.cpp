// A frame of a level in which nobody taps takes no memory, drawing included.
#include "engine/screen/screen.h"
#include "tests/allocations.h"
#include "tests/game/table.h"

#ifndef __SANITIZE_ADDRESS__
namespace QV {
namespace {

TEST_F(LevelTable, AFrameWithoutATapTakesNoMemory) {
  phone.Launch(Phone::kToMenu);
  engine::OpenOffscreen(64, 128);
  for (const int level : {1, 10, 30, 40}) {  // on four sides, of sticks, classic, with two circles
    Begin(level);
    phone.Play(5);  // until the card is still
    const long before = allocations;
    phone.Play(1);
    EXPECT_EQ(allocations, before) << "level " << level;
  }
  engine::App::SetPainter(nullptr);  // else the tests after it in one process paint each frame
}

}  // namespace
}  // namespace QV
#endif
