// The classic ring with its modifiers, and the levels that shoot outward.
#include "ads/advertising_manager.h"
#include "base/numbers.h"
#include "core/audio_manager.h"
#include "core/preferences.h"
#include "game/mechanics/out/out_mechanic.h"
#include "game/outcome/game_hud.h"
#include "game/pulse.h"
#include "game/rules/core_feel.h"
#include "game/sticks.h"
#include "remote/firebase_manager.h"
#include "tests/game/table.h"

namespace QV {
namespace {

class ClassicBoard : public LevelTable {
 protected:
  ~ClassicBoard() override { DotGameManager::row_under_test.reset(); }

  void Begin_Row(int classic) {
    DotGameManager::row_under_test = {.Level = 100, .Mechanic = Kind::JJ, .Source = classic};
    Begin(100);
  }
  void Begin_Override(const std::string& entry) {
    if (!engine::App::running()) phone.Launch(Phone::kToMenu);
    phone.state().qv_firebase_manager->level_config_1_50 = R"({"16": )" + entry + "}";
    Begin_Row(16);
  }
  void Wait(double seconds) { phone.Play(seconds); }
  int On_Ring() { return static_cast<int>(ring().dots_circulating.size()); }
  float Blank_Scale() { return ring().blank_dots.front()->scale().x; }
};

TEST_F(ClassicBoard, EveryModifierDoesWhatItsCardSays) {
  Begin_Row(122);  // a blank drops each second
  Wait(2.7);
  EXPECT_EQ(On_Ring(), 3);

  Begin_Row(91);  // and here with each shot
  Tap(), Wait(0.3);
  EXPECT_EQ(On_Ring(), 2);

  Begin_Row(71);
  const float blank = Blank_Scale();
  Wait(1.8);
  EXPECT_FLOAT_EQ(Blank_Scale(), 1.5f * blank);
  Wait(2);
  EXPECT_FLOAT_EQ(Blank_Scale(), blank);

  Begin_Row(310);  // goes on at the first beat, stands from the second to the third
  Wait(0.5);
  EXPECT_FALSE(ring().stopRotating);
  Wait(0.75);
  EXPECT_TRUE(ring().stopRotating);
  Wait(0.75);
  EXPECT_FALSE(ring().stopRotating);

  Begin_Row(710);
  Wait(4.5);
  EXPECT_NEAR(ring().radius, 1.75f, 0.01f);

  Begin_Row(235);  // flies half a second
  Tap(), Wait(0.4);
  EXPECT_EQ(On_Ring(), 5);
  Wait(0.1);
  EXPECT_EQ(On_Ring(), 6);

  Begin_Row(240);  // each second shot does
  Tap(), Wait(0.1);
  EXPECT_EQ(On_Ring(), 1);
  Wait(1), Tap(), Wait(0.4);
  EXPECT_EQ(On_Ring(), 1);

  Begin_Row(300);
  Wait(0.8);
  EXPECT_TRUE(game().fade_cover->active());
  Wait(1);
  EXPECT_FALSE(game().fade_cover->active());

  Begin_Row(55);
  Wait(11.4);
  EXPECT_FALSE(Failed());
  Wait(0.2);
  EXPECT_TRUE(Failed());
  EXPECT_EQ(game().hud->time_card_text->text(), "TIMED OUT!");
}

TEST_F(ClassicBoard, HoldingSpeedsTheRingUpWhileTheQueueComesByItself) {
  Begin_Row(158);
  const float waits = game().dot_queue.front()->position().y;
  Wait(1);
  EXPECT_EQ(game().dot_queue.front()->position().y, waits);  // for the first touch
  engine::Input::Press(0, {642, 700});
  Wait(0.5);
  EXPECT_NEAR(ring().rot_speed, 70, 4);
  Wait(1.6);
  EXPECT_EQ(ring().rot_speed, 250);
  engine::Input::Release(0);
  Wait(0.5);
  EXPECT_NEAR(ring().rot_speed, 235, 2);
  EXPECT_NEAR(game().dot_queue.front()->position().y, waits + 2.6f * 0.6f, 0.05f);
}

// Who holds as long as the dot that comes would meet another wins.
TEST_F(ClassicBoard, HoldingAtTheRightMomentsWins) {
  Begin_Row(158);
  const auto would_meet = [&] {
    float speed = ring().rot_speed, turned = 0;
    const float bottom = -ring().radius;
    for (float y = game().dot_queue.front()->position().y; y < bottom + 0.1f;
         y += game().tapAndHoldForSpeed_move_time) {
      turned += speed / 60;
      speed = std::max(speed - 0.5f, 10.0f);
      for (const auto& info : ring().dots_circulating) {
        const float angle = info->angle + turned * engine::kDegrees;
        const auto dot = ring().CalculateNewPosition({}, angle, ring().radius);
        if (engine::Distance(dot, {0, std::min(y, bottom)}) < 0.33f) return true;
      }
    }
    return false;
  };
  Tap();
  for (double t = 0; t < 60 && !game().game_over; t += Phone::kFrame) {
    if (const bool hold = would_meet(); hold && game().fingers.empty())
      engine::Input::Press(0, {642, 700});
    else if (!hold && !game().fingers.empty())
      engine::Input::Release(0);
    Wait(Phone::kFrame);
  }
  EXPECT_TRUE(Passed()) << game().totalDots << " left";
}

// Nothing that a fail cuts short may stay as it was.
TEST_F(ClassicBoard, ARetryFindsTheBoardAsItBegan) {
  Begin_Row(122);
  const auto first = game().blank_top_dot_queue.front();
  const auto queue = game().dot_queue;
  const auto places = [&] {
    std::vector<float> heights{first->position().y};
    for (const auto& dot : queue) heights.push_back(dot->position().y);
    return heights;
  };
  const auto before = places();
  while (game().blanks_dropping.empty()) Wait(Phone::kFrame);
  Tap(), Tap();  // both still fly
  game().Dots_Collided(*game().last_shot_dot, *first);
  game().mechanic->Retry();
  EXPECT_EQ(game().blank_top_dot_queue.front(), first);
  EXPECT_EQ(game().dot_queue, queue);
  EXPECT_EQ(places(), before);
  EXPECT_EQ(game().totalDots, 16);
  EXPECT_FALSE(game().centreRythmicPulse1->game_over);

  Begin_Row(71);
  const float size = Blank_Scale();
  for (int i = 0; i < 3; ++i) {
    Wait(1.6);  // they swell
    Tap();
    game().Dots_Collided(*game().last_shot_dot, *ring().blank_dots.front());
    const float swollen = Blank_Scale();
    game().mechanic->Retry();
    EXPECT_EQ(Blank_Scale(), swollen) << "no dot changes its size within one frame";
    Wait(0.3);
    EXPECT_FLOAT_EQ(Blank_Scale(), size);
  }
}

TEST_F(ClassicBoard, TheLastLevelTeachesAgainWhatStaysThroughARetry) {
  Begin_Row(1033);
  const auto rules = [&] { return game().directionChangeTap + game().slowTimeTap + game().expandBlanks; };
  for (const int taught : {0, 1, 2, 3}) {
    EXPECT_EQ(rules(), taught);
    Tap();
    game().Dots_Collided(*game().last_shot_dot, *ring().blank_dots.front());
    game().mechanic->Retry();
    Wait(0.3);
    EXPECT_EQ(rules(), taught);
    for (int i = 0; i < 3; ++i) game().Count_Landing(game().Take_Queue_Head());
  }
  EXPECT_TRUE(Passed());
}

TEST_F(ClassicBoard, WhatALevelDoesToItsRingItDoesToEveryOne) {
  Begin_Override(R"({"totalDots": 3, "blankDots": 1, "currentSpeed": 40, "directionChangeTap": true})");
  auto& second = game().Add_Ring("Second", {0, 4});
  second.start = {60, 1, true};
  game().Start_Rings();
  second.Add_Blank_Dots(1);
  const auto dot = second.blank_dots.front();
  Wait(0.5);
  const float before = second.dots_circulating.front()->angle;
  Tap();
  EXPECT_TRUE(ring().normalDirection);
  EXPECT_FALSE(second.normalDirection);
  game().Count_Landing(dot);
  EXPECT_EQ(second.object().find<CentreRythmicPulse>()->dots_landed, 1);
  EXPECT_EQ(game().centreRythmicPulse1->dots_landed, 0);

  Wait(0.05);
  game().Dots_Collided(*game().last_shot_dot, *dot);
  EXPECT_EQ(second.rot_speed, 0);
  game().mechanic->Retry();
  EXPECT_FLOAT_EQ(second.dots_circulating.front()->angle, before);
  EXPECT_EQ(second.rot_speed, 60);
  EXPECT_FALSE(ring().normalDirection);
  EXPECT_TRUE(second.normalDirection);
}

TEST_F(ClassicBoard, ATapThatSlowsByNothingChangesNothing) {
  Begin_Row(16);
  game().slowTimeTap = true;
  for (const float ratio : {0.0f, -2.0f}) {
    game().slowDownRatio = ratio;
    Tap();
    EXPECT_EQ(ring().rot_speed, 50);
  }
}

TEST_F(ClassicBoard, AStickThatCannotBeMadeMovesNoOther) {
  Begin_Row(16);
  auto& sticks = *game().dot_line_manager;
  const auto home = sticks.line_renderer_parent.ref();
  const auto dot = [&] { return Ref<engine::Object>(game().Make_Dot("Dot_Queue", {5, 5})); };
  sticks.line_renderer_parent = engine::Object::Make("Lost");
  sticks.line_renderer_parent->Destroy();
  sticks.AddDot(dot(), false);
  sticks.line_renderer_parent = home;
  const auto next = dot();
  sticks.AddDot(next, false);
  sticks.UpdateLines();
  EXPECT_EQ(sticks.lineRenderers.back()->points[0], next->world_position());
  EXPECT_EQ(sticks.lineRenderers.size(), sticks.dots.size());
}

TEST_F(ClassicBoard, TouchesAndTheSpaceKeyShootButTheTopOfTheScreenDoesNot) {
  Begin_Row(400);  // an empty ring
  const auto shots = [&] { return phone.state().dots_shot; };
  Tap({642, 2770});
  EXPECT_EQ(shots(), 0);
  phone.state().face_mode = true;
  Tap();
  phone.state().face_mode = false;
  EXPECT_EQ(shots(), 0);
  Tap();
  EXPECT_EQ(shots(), 1);
  EXPECT_EQ(game().last_shot_provenance, "touch");
  Wait(0.5);
  const auto space = [&] {
    engine::Input::PutKey(engine::Key::Space, true), Wait(Phone::kFrame);
    engine::Input::PutKey(engine::Key::Space, false), Wait(Phone::kFrame);
  };
  phone.state().qv_advertising_manager->full_screen_up = true;
  space();
  EXPECT_EQ(shots(), 1);
  phone.state().qv_advertising_manager->full_screen_up = false;
  space();
  EXPECT_EQ(shots(), 2);
  EXPECT_EQ(game().last_shot_provenance, "keyboard");

  Tap(game().hud->jj_logo_rect->on_screen().centre()), Wait(1);
  EXPECT_EQ(shots(), 2);
  EXPECT_EQ(engine::Scenes::Current(), "Menu");
}

TEST_F(ClassicBoard, ALandingThatFailsIsNotHeard) {
  Begin_Row(400);  // an empty ring
  game().core_feel->ClassicDotFeel = false;
  for (const bool fails : {false, true}) {
    const int before = On_Ring();
    Wait(0.5), Tap();
    while (On_Ring() == before) Wait(Phone::kFrame);
    engine::TakePlayedSounds();
    if (fails) game().Dots_Collided(*game().last_shot_dot, *ring().dots_circulating.front()->sprite);
    Wait(0.05);
    const auto heard = engine::TakePlayedSounds();
    const auto landing = [&](const engine::PlayedSound& sound) {
      return sound.clip == phone.state().qv_audio_manager->dot_sound;
    };
    EXPECT_EQ(std::any_of(heard.begin(), heard.end(), landing), !fails);
  }
}

TEST_F(ClassicBoard, ADotLeavesInTheFrameOfItsTouch) {
  const auto moves_at_once = [&](const char* board) {
    const auto dot = game().dot_queue.front();
    const auto at = dot->world_position();
    engine::Input::Press(0, {642, 700});
    Wait(Phone::kFrame);
    EXPECT_GT(engine::Distance(dot->world_position(), at), 0.05f) << board;
    engine::Input::Release(0);
  };
  Begin(Kind::KK, 1), moves_at_once("KK");
  Begin(Kind::PP, 3), moves_at_once("PP");
  Begin_Row(16), moves_at_once("classic");
  Begin_Override(R"({"totalDots": 6, "outMode": true})"), moves_at_once("out");
}

TEST_F(ClassicBoard, TheCountdownGoesOnAfterALanding) {
  Begin_Override(R"({"totalDots": 5, "blankDots": 0, "timeLimit": true, "countdown": 8})");
  Tap(), Wait(1);
  ASSERT_EQ(game().totalDots, 4);
  const float before = game().countdown;
  Wait(1);
  EXPECT_NEAR(before - game().countdown, 1, 0.05);
}

// --- a second ring that crosses the first

class TwoRings : public ClassicBoard {
 protected:
  static constexpr float kApart = 0.31f;  // a dot's width and a hair

  void Play_On() {
    for (double t = 0; t < 60 && !game().game_over; t += Phone::kFrame) Room() ? Tap(), Wait(0.2) : Wait(Phone::kFrame);
  }

  // Would a dot that is fired now never meet one of either ring?
  bool Room() {
    for (const auto& info : ring().dots_circulating)
      if (Apart(In(game().moveInTime, info->angle), 270) < 10) return false;
    const float lands = game().moveInTime - static_cast<float>(Phone::kFrame);  // and turns in that frame
    const engine::Vec3 crossing{0, 4};
    for (const engine::Object* blank : game().dot_parent->children()) {
      if (blank->name() != "Dot_Overlap_Blank") continue;
      const engine::Vec3 from = blank->world_position() - crossing;
      const float angle = std::atan2(from.y, from.x);
      for (float t = lands; t < 36; t += static_cast<float>(Phone::kFrame)) {
        const float turned = (ring().normalDirection ? 1 : -1) * ring().rot_speed * (t - lands);
        const auto dot = ring().CalculateNewPosition({}, (270 + turned) * engine::kDegrees, ring().radius);
        const auto other = ring().CalculateNewPosition(
            crossing, angle + static_cast<float>(game().overlappingSpeed) * t * engine::kDegrees, 3);
        if (engine::Distance(dot, other) < kApart) return false;
      }
    }
    return true;
  }
};

TEST_F(TwoRings, LeaveRoomForEveryDot) {
  Begin_Row(400);
  Play_On();
  EXPECT_TRUE(Passed()) << game().totalDots << " left";
}

// The first dot is fired into the other ring's way; it meets it when more have landed.
TEST_F(TwoRings, GiveBackTheShotThatFailsLateAndStayInStep) {
  Begin_Row(400);
  while (Room()) Wait(Phone::kFrame);
  const auto first = game().dot_queue.front();
  Tap(), Wait(0.2);
  Play_On();
  ASSERT_TRUE(Failed());
  EXPECT_EQ(game().last_shot_dot, first);
  const int left = game().totalDots;
  game().mechanic->Retry();
  EXPECT_EQ(game().dot_queue.front(), first);
  EXPECT_EQ(game().totalDots, left + 1);
  EXPECT_EQ(first->find_in_children<engine::Text>()->text(), Policy::Text(left + 1));
  Play_On();
  EXPECT_TRUE(Passed()) << game().totalDots << " left";
}

// --- shooting outward

class ShootOut : public ClassicBoard {
 protected:
  void SetUp() override { Begin_Override(R"({"totalDots": 6, "blankDots": 8, "currentSpeed": 60, "outMode": true})"); }
  // Degrees between the dot in the hand, which flies straight on, and what sits nearest to its way.
  float Room() {
    const engine::Vec3 hand = game().dot_queue.front()->world_position() - game().centre_dot->world_position();
    float room = 360;
    for (const auto& info : ring().dots_circulating)
      room = std::min(room, Apart(info->angle / engine::kDegrees, std::atan2(hand.y, hand.x) / engine::kDegrees));
    return room;
  }
};

TEST_F(ShootOut, FillsTheCircleAndPasses) {
  for (double t = 0; t < 60 && !game().game_over; t += Phone::kFrame) {
    if (Room() > 15) Tap(), Wait(0.2);
    Wait(Phone::kFrame);
  }
  EXPECT_TRUE(Passed()) << game().totalDots << " left";
}

TEST_F(ShootOut, FailsOnWhatSitsThereAndNotOnItsOwnHand) {
  Wait(7);  // more than a whole turn
  EXPECT_FALSE(Failed());
  while (Room() > 1) Wait(Phone::kFrame);
  Tap(), Wait(0.15);
  EXPECT_TRUE(Failed());
  EXPECT_EQ(game().totalDots, 6);
}

}  // namespace
}  // namespace QV
