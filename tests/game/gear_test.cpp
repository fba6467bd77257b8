// Climbs between turning pieces, as they are played.
#include <gtest/gtest.h>

#include "core/secure_prefs.h"
#include "game/mechanics/gear/gear_mechanic.h"
#include "game/outcome/game_hud.h"
#include "game/pulse.h"
#include "tests/game/table.h"
#include "tests/player/player.h"

namespace QV {
namespace {

class Climbs : public LevelTable {
 protected:
  GearMechanic& gear() { return Played<GearMechanic>(); }
  void Play_On() {
    player::Player player({.scatter = 0});
    player.Play(60);
  }
  // Without another tap the dot falls back onto its gear, or too far.
  void Fall() {
    gear().gear_flight.WaitAt(gear().gear_board->Y(1) - 1);
    gear().gear_flight.Mark = 9;  // of no piece: the next one stops it
    Tap();
    for (int i = 0; i < 120 && !game().game_over; ++i) phone.Play(Phone::kFrame);
  }
};

TEST_F(Climbs, AreWonWithTaps) {
  for (const int source : {1, 5, 12, 25, 33, 43, 57, 63, 72, 82, 97}) {
    Begin(Kind::VV, source);
    Play_On();
    EXPECT_TRUE(Passed()) << source;
    EXPECT_EQ(game().totalDots, 0);
    phone.Play(0.3);
    EXPECT_TRUE(gear().gear_dot_stick->points.front() == gear().gear_dot->world_position()) << "the dance leaves it";
  }
}

TEST_F(Climbs, BringTheirFirstWordsToWhoJumpsAheadToThem) {
  Begin(Kind::VV, 1);
  const std::string words = game().hud->instruction_text->text();
  phone.state().Choose_Attempt(Whose::JumpAhead, 54);
  Begin(9);
  EXPECT_EQ(game().jj2_row.Level, 54);
  EXPECT_EQ(game().hud->instruction_text->text(), words);
  EXPECT_NE(words, "");
  Play_On();
  EXPECT_TRUE(Passed());
  EXPECT_EQ(game().centre_label->text(), "54") << "not the tries that were left";
}

TEST_F(Climbs, GoOnBelowTheObstacleThatStoppedThem) {
  Begin(Kind::VV, 5);
  const float home = game().camera_obj->size;
  Fall();
  ASSERT_TRUE(Failed() && gear().Can_Retry());
  const double clock = gear().gear_clock;
  phone.Play(0.5);
  const auto mark = gear().gear_contact->find<engine::Sprite>();
  EXPECT_TRUE(mark->enabled());
  gear().Retry();
  EXPECT_FALSE(mark->enabled()) << "what stopped it is no longer marked";
  EXPECT_EQ(gear().gear_flight.Mark, gear().gear_level->StartMark);
  EXPECT_FALSE(Failed() || game().game_over);
  EXPECT_NEAR(gear().gear_clock, std::max(0.0, clock - 1), 1e-9);
  EXPECT_EQ(game().totalDots, gear().gear_level->Hops());
  EXPECT_FLOAT_EQ(game().camera_obj->size, home);
  const double height = gear().gear_flight.Y;
  EXPECT_LT(height, gear().gear_board->Y(1) - 1);
  phone.Play(1);
  EXPECT_EQ(gear().gear_flight.Y, height);  // it waits
  Tap();
  EXPECT_GT(gear().gear_flight.Y, height) << "below it there may be no room to fall";
  Play_On();
  if (Failed()) phone.Play(0.5), gear().Retry(), Play_On();  // by a piece that it had not seen yet
  EXPECT_TRUE(Passed());
}

TEST_F(Climbs, SayOnTheHubThatTheyFailedWhereTheViewKeepsIt) {
  phone.Launch(Phone::kToMenu);
  for (const bool in_3d : {true, false}) {
    ZSecurePrefs::SetInt("view_3d", in_3d);
    Begin(Kind::VV, 2);
    Fall();
    EXPECT_EQ(game().hud->verdict_card->active(), in_3d);
    EXPECT_EQ(game().centre_label_2->text(), in_3d ? "LEVEL" : "FAILED");
  }
}

TEST_F(Climbs, TurnAlikeAtEveryFrameRate) {
  Begin(Kind::VV, 3);
  Tap();
  phone.Play(0.2);
  const double clock = gear().gear_clock, height = gear().gear_flight.Y;
  Begin(Kind::VV, 3);
  engine::Input::Press(0, {642, 700});
  while (gear().gear_clock < clock - 1e-6) engine::App::Frame(1 / 600.0);
  engine::Input::Release(0);
  EXPECT_NEAR(gear().gear_clock, clock, 1e-9);
  EXPECT_NEAR(gear().gear_flight.Y, height, 1e-9);
}

TEST_F(Climbs, KeepTheMostStarsOfEachLevel) {
  Begin(Kind::VV, 3);
  const std::string key = "vv_stars_level_48";
  const auto bank = [&](std::uint64_t taken) {
    gear().gear_flight.Taken = taken;
    gear().Passed();
  };
  bank(0b0001100);  // parts 2 and 3
  EXPECT_EQ(ZSecurePrefs::GetInt(key), 2);
  bank(0b0000100);
  EXPECT_EQ(ZSecurePrefs::GetInt(key), 2);
  phone.state().Choose_Attempt(Whose::Replay, 48);
  phone.state().current_level = 60;
  bank(0b0101100);
  EXPECT_EQ(ZSecurePrefs::GetInt(key), 3);
  EXPECT_EQ(ZSecurePrefs::GetInt("vv_stars_total"), 3);
  EXPECT_EQ(ZSecurePrefs::GetInt("vv_stars_level_60"), 0);
}

}  // namespace
}  // namespace QV
