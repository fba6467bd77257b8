// What players are told about a touch, and when.
#include "core/preferences.h"
#include "game/outcome/game_hud.h"
#include "game/outcome/outcome.h"
#include "tests/game/table.h"

namespace QV {
namespace {

class Lessons : public LevelTable {
 protected:
  std::string Told_In_Daily(int own_level, int level) {
    if (!engine::App::running()) phone.Launch(Phone::kToMenu);
    phone.state().Choose_Attempt(Whose::Daily, level);
    Begin(own_level);
    return game().hud->instruction_card->active() ? game().hud->instruction_text->text() : "";
  }
  bool Sign() { return game().kk_choose_symbol && game().kk_choose_symbol->object().active(); }
};

TEST_F(Lessons, ABeginnerIsToldOnEveryBoardWhatToTouch) {
  for (int level = 1; level <= Policy::JJ2Ladder::kLevels; ++level) {
    const std::string told = Told_In_Daily(4, level);
    const bool chooses = game().mechanic->chooses(game().jj2_row.Source);
    const Kind kind = game().mechanic->kind();
    EXPECT_EQ(Sign(), chooses) << level;
    if (kind != Kind::JJ && (kind != Kind::KK || chooses)) EXPECT_NE(told, "") << level;
    EXPECT_EQ(told.starts_with("TAP A ") || told.starts_with("HOLD A "), chooses || kind == Kind::GV) << level << told;
  }
}

TEST_F(Lessons, WhatADailyTaughtIsKept) {
  EXPECT_EQ(Told_In_Daily(4, 133), "TAP A CIRCLE TO FILL IT!");
  game().outcome->Level_Failed();
  phone.Play(3);
  EXPECT_EQ(Told_In_Daily(4, 168), "TAP A CIRCLE TO FILL IT!");
  game().outcome->Level_Passed();
  phone.Play(Phone::kFrame);
  phone.Kill();
  EXPECT_EQ(Told_In_Daily(4, 186), "");
  EXPECT_TRUE(Sign());
  EXPECT_EQ(Told_In_Daily(4, 92), "TAP A SIDE TO FIRE IT!") << "another way";
}

TEST_F(Lessons, TheSameIsNewOnce) {
  const auto told = [this](int level) { return Begin(level), game().hud->instruction_text->text(); };
  phone.Launch(Phone::kToMenu);
  EXPECT_EQ(told(18), "NEW! AVOID THE RING DOTS!");
  EXPECT_EQ(told(16), "NEW! AVOID THE RING DOTS!");
  game().outcome->Level_Passed();
  phone.Play(1);
  EXPECT_EQ(told(18), "AVOID THE RING DOTS!") << "seen on another way's board";
}

}  // namespace
}  // namespace QV
