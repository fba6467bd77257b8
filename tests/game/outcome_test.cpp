// How attempts end: fails, passes, and shots taken back.
#include <map>
#include <set>

#include "core/alert_view.h"
#include "core/alert_view_manager.h"
#include "core/audio_manager.h"
#include "core/card_view.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "game/outcome/dot_passed_movement.h"
#include "game/outcome/fail_staging.h"
#include "game/outcome/game_hud.h"
#include "game/outcome/highlight_overlap.h"
#include "game/outcome/pass_staging.h"
#include "game/outcome/retry_view.h"
#include "game/outcome/skip_road.h"
#include "game/rules/core_feel.h"
#include "menu/views/announce_view.h"
#include "menu/views/jj_plus_view.h"
#include "platform/stand_ins.h"
#include "policy/rules/core_policy.h"
#include "progress/days.h"
#include "remote/policy_bridge.h"
#include "tests/game/table.h"

namespace QV {
namespace {

class Endings : public LevelTable {
 protected:
  static constexpr int kClassic = 30;  // a master level: 12 dots for a slow ring

  bool Clear() {
    for (const auto& info : ring().dots_circulating)
      if (Apart(In(game().moveInTime, info->angle), 270) < 11) return false;
    return true;
  }
  void Land(int dots) {
    for (double t = 0; t < 60 && dots > 0 && !game().game_over; t += Phone::kFrame) {
      if (Clear())
        Tap(), phone.Play(0.35), --dots;
      else
        phone.Play(Phone::kFrame);
    }
  }
  void Win() {
    Land(game().totalDots);
    ASSERT_TRUE(Passed()) << game().totalDots << " left";
  }
  void Lose() {
    for (int taps = 0; taps < 30 && !game().game_over; ++taps) Tap(), phone.Play(0.05);
    ASSERT_TRUE(Failed());
  }
  // Seconds until the scene has changed, and how often it did until all was quiet.
  double Leave(int* changes = nullptr) {
    const int before = engine::Scenes::changes();
    double seconds = 0;
    while (seconds < 20 && engine::Scenes::changes() == before) phone.Play(Phone::kFrame), seconds += Phone::kFrame;
    phone.Play(2);
    if (changes) *changes = engine::Scenes::changes() - before;
    return seconds;
  }
  static long Sent(std::string_view event) {
    const auto& events = platform::StandIns::Get().analytics.events;
    return std::count_if(events.begin(), events.end(), [&](const auto& one) { return one.name == event; });
  }
  Outcome& ends() { return *game().outcome; }
  std::string Hub() { return game().centre_label_2->text(); }
  QVPreferences& state() { return phone.state(); }
};

TEST_F(Endings, AFailLeadsOnOnceWhateverHappensMeanwhile) {
  platform::StandIns::Get().remote_config.services = "Available";
  struct Case {
    int level;
    bool replay;
    const char* scene;
    int banked;
  };
  for (const Case& c :
       {Case{2, false, "Game", 1}, {17, false, "Game", 1}, {kClassic, false, "Menu", 1}, {2, true, "Menu", 0}}) {
    Begin(c.level);
    state().fail_count = 0;
    if (c.replay) state().Choose_Attempt(Whose::Replay, c.level);
    Lose();
    engine::CancelAll();
    ends().Level_Failed({.close = true});
    ends().Level_Passed();
    EXPECT_GT(Sent("level_failed"), 0);
    EXPECT_EQ(Sent("level_passed"), 0);
    int changes = 0;
    EXPECT_LT(Leave(&changes), 1.6) << c.level;
    EXPECT_EQ(changes, 1) << c.level;
    EXPECT_EQ(engine::Scenes::Current(), c.scene) << c.level;
    EXPECT_EQ(state().fail_count, c.banked) << c.level;
    state().Choose_Attempt(Whose::OwnLevel);
  }
}

TEST_F(Endings, ATapSkipsTheBeatButNotAtOnce) {
  for (const bool install_day : {false, true}) {  // which shows it whole
    Begin(2);
    state().first_session = install_day;
    Lose();
    Tap();
    phone.Play(0.1);
    EXPECT_NE(ends().fail->fail_cut_id, -1);
    Tap();
    EXPECT_EQ(Leave() > 0.5, install_day);
  }
}

TEST_F(Endings, AnErrorOnTheWayOutStillEndsTheLevel) {
  Begin(2);
  game().hud->instruction_card->Destroy();
  phone.Play(Phone::kFrame);
  Lose();
  EXPECT_LT(Leave(), 0.8);
  EXPECT_EQ(state().fail_count, 1);

  Begin(1);
  game().hud->instruction_card->Destroy();
  phone.Play(Phone::kFrame);
  for (int taps = 0; taps < 3 && !game().game_over; ++taps) Tap(), phone.Play(0.4);
  ASSERT_TRUE(Passed());
  EXPECT_LT(Leave(), 2);
}

TEST_F(Endings, AShotTakenBackLetsTheLevelBeWon) {
  Begin(kClassic);
  Land(3);
  Lose();
  const int left = game().totalDots;
  EXPECT_EQ(Hub(), "FAILED");
  phone.Play(0.3);
  game().mechanic->Retry();
  EXPECT_FALSE(game().game_over || Failed());
  EXPECT_EQ(Hub(), "LEVEL");
  EXPECT_EQ(game().totalDots, static_cast<int>(game().dot_queue.size()));
  EXPECT_GE(game().totalDots, left);
  const auto waiting = game().dot_queue.size();
  Tap();
  EXPECT_EQ(game().dot_queue.size(), waiting) << "nobody means a tap that comes that soon";
  phone.Play(0.3);
  EXPECT_EQ(game().hud->instruction_text->text(), "RETRY LAST SHOT!");
  EXPECT_EQ(engine::Scenes::Current(), "Game");
  Win();
}

TEST_F(Endings, NoModifierFailsTheRetry) {
  for (int level = 1; level <= Policy::JJ2Ladder::kLevels; ++level) {
    if (Policy::JJ2Ladder::For(level).Mechanic != Kind::JJ) continue;
    Begin(level);
    for (int taps = 0; taps < 60 && !game().game_over; ++taps) Tap(), phone.Play(0.05);
    if (!Failed()) continue;
    phone.Play(0.1);
    game().mechanic->Retry();
    phone.Play(1);
    EXPECT_FALSE(game().game_over && !game().timeLimit) << level << " plays " << game().jj2_row.Source;
    EXPECT_EQ(game().totalDots, static_cast<int>(game().dot_queue.size())) << level;
  }
}

// What meets here has been counted before: the shot comes back all the same, and the count with it.
TEST_F(Endings, ANearMissIsForgivenWithoutACut) {
  Begin(kClassic);
  Land(2);
  const int queued = game().totalDots, changes = engine::Scenes::changes();
  ends().fail->Grant_Last_Shot();
  ends().Level_Failed({.close = true});
  engine::CancelAll();
  phone.Play(0.5);
  EXPECT_TRUE(game().game_over);
  phone.Play(0.2);
  EXPECT_FALSE(game().game_over || game().retry_last_dot);
  EXPECT_EQ(game().totalDots, queued + 1);
  EXPECT_EQ(game().dot_queue.size(), static_cast<std::size_t>(queued + 1));
  phone.Play(3);
  EXPECT_EQ(engine::Scenes::changes(), changes);
}

TEST_F(Endings, TheRecordCountsOnceInAFailsCloseness) {
  Begin(kClassic);
  game().totalDotsInitial = 10;
  ends().fail->what.severity = 1;
  game().totalDots = 6;
  EXPECT_FLOAT_EQ(ends().fail->Feedback_Closeness(false), 4 / 9.0f * 0.7f);
  game().totalDots = 4;
  EXPECT_FLOAT_EQ(ends().fail->Feedback_Closeness(false), 6 / 9.0f * 0.7f + 0.15f);
  EXPECT_FLOAT_EQ(ends().fail->Feedback_Closeness(false), 6 / 9.0f * 0.7f);
  EXPECT_FLOAT_EQ(ends().fail->Feedback_Closeness(true), 6 / 9.0f * (0.3f * 0.75f + 0.7f));
}

TEST_F(Endings, TheMarkBlinksUntilTheCut) {
  Begin(kClassic);
  Lose();
  int turns = 0;
  const double cut = ends().fail->fail_cut_due_at;
  double last_turn = 0;
  for (bool shown = game().highlight_overlap->visible; ends().fail->fail_cut_id != -1; phone.Play(Phone::kFrame))
    if (std::exchange(shown, game().highlight_overlap->visible) != shown) ++turns, last_turn = engine::Time::now();
  EXPECT_GE(turns, 10);
  EXPECT_NEAR(cut - last_turn, 0.2 * 1.3, 0.1);  // it fills four fifths of the hold
}

TEST_F(Endings, APassAdvancesSaysSoAndLeadsToTheMenu) {
  platform::StandIns::Get().remote_config.services = "Available";
  struct Case {
    int fails, in_a_row;
    bool classic_labels;
    const char* word;
  };
  for (const Case& c : {Case{0, 0, false, "FIRST TRY"},
                        {7, 2, false, "PASSED"},
                        {7, 3, false, "4 IN A ROW"},
                        {8, 3, false, "EARNED"},
                        {20, 0, false, "FINALLY"},
                        {20, 0, true, "PASSED"}}) {
    Begin(1);
    game().core_feel->ClassicLabels = c.classic_labels;
    state().fail_count = c.fails;
    state().consec_passes = c.in_a_row;
    ends().Level_Passed();
    EXPECT_EQ(Hub(), c.word);
    EXPECT_GT(Sent("level_passed"), 0);
    EXPECT_EQ(state().current_level, 2);
    ends().Level_Passed();
    ends().Level_Failed();
    engine::CancelAll();
    int changes = 0;
    EXPECT_NEAR(Leave(&changes), 1.75, 0.15);
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(engine::Scenes::Current(), "Menu");
    EXPECT_EQ(state().current_level, 2);
  }
}

TEST_F(Endings, TheInstallDayIsSummedUpOnce) {
  for (const bool first : {true, false}) {
    Begin(kClassic);
    game().core_feel->Simple = game().core_feel->FlatPassHold = false;
    ends().Level_Passed();
    const auto sum = game().hud->object().child("D0_Recap");
    ASSERT_EQ(static_cast<bool>(sum), first);
    if (first) {
      EXPECT_EQ(sum->find_in_children<engine::Text>()->text().find("Level " + std::to_string(kClassic)), 0u);
    }
    Leave();
  }
}

TEST_F(Endings, ThePassDancesEvenlyAndNeverTwiceAlike) {
  Begin(kClassic);
  Win();
  engine::Cancel(ends().pass->pass_exit_id);
  auto& dance = *game().dot_passed_movement;
  EXPECT_FALSE(dance.sorted_pass) << "it is new on the second day";
  dance.sorted_pass = true;
  dance.Begin();
  phone.Play(dance.hold_seconds);
  std::vector<float> angles;
  for (const auto& info : ring().dots_circulating) {
    angles.push_back(std::remainder(info->angle, 2 * engine::kPi));
    const float x = game().View_Camera()->WorldToScreen(info->sprite->world_position()).x;
    EXPECT_NEAR(x, 642, 642) << "out of the picture";
  }
  std::sort(angles.begin(), angles.end());
  const float apart = 2 * engine::kPi / static_cast<float>(angles.size());
  for (std::size_t i = 1; i < angles.size(); ++i) EXPECT_NEAR(angles[i] - angles[i - 1], apart, 0.01f);

  int last = dance.last_style;
  std::set<int> styles;
  for (int i = 0; i < 30; ++i) {
    dance.Begin();
    phone.Play(Phone::kFrame);
    EXPECT_NE(dance.last_style, last);
    styles.insert(last = dance.last_style);
  }
  EXPECT_EQ(styles, (std::set{1, 2, 3, 4}));
}

// The scene opens it; no setting does yet.
TEST_F(Endings, TheRoadPastTheMenuLeadsToTheNextAttempt) {
  const auto begin = [this](bool passes, int waited) {  // as if no card had come for so many attempts
    Begin(2);
    state().fail_count = 0;
    state().promo_break_up = state().promo_custom_colors_counter = waited;
    passes ? ends().Level_Passed() : ends().Level_Failed();
    ends().able_to_speed_up = true;
  };
  for (const bool passes : {true, false}) {
    begin(passes, 0);
    Tap();
    Tap();
    int changes = 0;
    EXPECT_LT(Leave(&changes), 0.2);
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(engine::Scenes::Current(), "Game");
    EXPECT_EQ(state().current_level, passes ? 3 : 2);
    EXPECT_EQ(state().fail_count, passes ? 0 : 1);
  }

  begin(true, 999);
  state().current_level = 40;
  Phone::Set_Time(2026, 3, 7);
  QVDays::Save_Today_Play_Date(state());
  state().first_session = false;
  Tap();
  phone.Play(1);
  const auto card = engine::FindAny<CardView>();
  ASSERT_TRUE(card) << "a promotion of our own comes between";
  EXPECT_EQ(ZSecurePrefs::GetString("promo_custom_color_shown"), "true");
  EXPECT_EQ(engine::Scenes::Current(), "Game");
  card->Close_View();
  Leave();
  EXPECT_EQ(engine::Scenes::Current(), "Game");

  Begin(2);
  ends().Level_Passed();
  state().reload_game_after_view = true;  // as that road has it
  state().qv_alert_view_manager->Show_Jj_Plus_View();
  phone.Play(0.5);
  engine::FindAny<QVJjPlusView>()->Play_JJ_Plus_Pressed();
  phone.Play(1);
  EXPECT_EQ(engine::Scenes::Current(), "Dudi");
  EXPECT_EQ(state().plus_current_score, 0) << "that pass was no round";

  begin(false, 0);
  state().first_session = true;
  ends().skip_road->End_Level_Skip();
  EXPECT_EQ(engine::FindAny<RetryViewManager>()->label->text(), "retry in 2...");
  EXPECT_NEAR(Leave(), 2, 0.2);
}

TEST_F(Endings, AVerdictIsReadOverTheBoardWhereItsHubIsOutOfSight) {
  for (const bool climbs : {false, true}) {
    climbs ? Begin(Kind::VV, 60) : Begin(kClassic);
    ends().Level_Failed();
    EXPECT_EQ(game().hud->verdict_card->active(), climbs);
    EXPECT_EQ(game().hud->verdict_text->text(), climbs ? "FAILED" : "");
    EXPECT_EQ(Hub(), climbs ? "LEVEL" : "FAILED") << "a verdict is told once";
    const auto music = state().qv_audio_manager->audioSource5;
    EXPECT_FALSE(music->playing());
    ends().Resume_Play();
    EXPECT_TRUE(music->playing());
    EXPECT_FALSE(game().hud->verdict_card->active());
    Leave();
  }
}

TEST_F(Endings, AShortScreenShowsWhatHangsFromItsEdge) {
  engine::Screen::Set(1284, 2283);
  Begin(kClassic);
  phone.Play(Phone::kFrame);
  for (const auto& rect : {game().hud->jj_logo_rect.ref(), game().hud->time_card->find<engine::Rect>()})
    EXPECT_LT(rect->on_screen().y + rect->on_screen().height, 2283);
  engine::Screen::Set(1284, 2778);
}

TEST_F(Endings, WordsThatComeAndGoLieOnNoOthers) {
  for (const int height : {2283, 2778})
    for (const Kind way : {Kind::JJ, Kind::KK}) {  // of the two heights from which boards are seen
      engine::Screen::Set(1284, height);
      phone.Launch(Phone::kToMenu);
      state().qv_alert_view_manager->Show_Announce_View("500th dot landed!");  // goes with who starts at once
      Begin(Levels_Of(way).back());
      game().hud->Set_Instruction_Card("NEW!", 0, false);
      state().qv_alert_view_manager->Show_Toast("Ad left early:\nno reward this time.");
      phone.Play(0.6);
      std::map<float, float> words;  // from one height to another
      for (const auto& one :
           {engine::FindAny<QV_Announce_View>()->card_view.ref(),
            state().qv_alert_view_manager->alert_view->in_game_hud.ref(), game().hud->instruction_card.ref()}) {
        const auto place = one->find<engine::Rect>()->on_screen();
        words[place.y] = place.y + place.height;
      }
      float below = 0;
      for (const auto& [from, to] : words) EXPECT_GT(from, std::exchange(below, to)) << height;
      EXPECT_EQ(words.size(), 3u);
    }
  engine::Screen::Set(1284, 2778);
}

TEST_F(Endings, AToastHidesNoHubThatReachesUpToTheHeader) {
  for (const int height : {2283, 2778}) {
    engine::Screen::Set(1284, height);
    Begin(Levels_Of(Kind::VV).front());
    state().qv_alert_view_manager->Show_Toast("Last try!");
    phone.Play(1);
    const auto& camera = *game().View_Camera();
    const engine::Object& hub = *game().centre_dot;
    const engine::Vec3 up{0, hub.find<engine::Sprite>()->world_radius(), 0};
    const float top = camera.WorldToScreen(hub.world_position() + camera.object().world_rotation() * up).y;
    EXPECT_GT(state().qv_alert_view_manager->alert_view->in_game_hud->find<engine::Rect>()->on_screen().y, top);
  }
}

TEST_F(Endings, AToastHidesNothingOfAFlatBoardThatFillsTheScreen) {
  phone.Launch(Phone::kToMenu);
  ZSecurePrefs::SetInt("view_3d", 0);
  for (const int height : {2283, 2778})
    for (const Kind way : {Kind::ZE, Kind::T77}) {
      engine::Screen::Set(1284, height);
      Begin(Levels_Of(way).front());
      state().qv_alert_view_manager->Show_Toast("Ad left early:\nno reward this time.");
      phone.Play(0.6);
      const float toast = state().qv_alert_view_manager->alert_view->in_game_hud->find<engine::Rect>()->on_screen().y;
      for (const Reach& one : game().mechanic->In_Reach())
        EXPECT_LT(game().View_Camera()->WorldToScreen(one.at + engine::Vec2{0, one.radius}).y, toast) << height;
    }
  engine::Screen::Set(1284, 2778);
}

TEST_F(Endings, TheCardTeachesAndMakesRoomForTheNext) {
  Begin(kClassic);
  const auto& card = *game().hud->instruction_card;
  const auto says = [&](std::string_view given, bool once = false) {
    game().hud->instruction_card->set_active(false);
    game().hud->Set_Instruction_Card(given, 1, once);
    return card.active_self() ? game().hud->instruction_text->text() : "";
  };
  EXPECT_EQ(says("LEVEL 650!  RADIUS CHANGES!"), "RADIUS CHANGES!");
  EXPECT_EQ(says("LEVEL 1,050! BEYOND GOOD!"), "");
  state().fail_count = 1;
  EXPECT_EQ(says("DOTS GET SMALLER!", true), "");
  EXPECT_EQ(says("A LINE SO LONG THAT IT WOULD NOT FIT THE SCREEN"), "A LINE SO LONG THAT IT WOULD NOT FIT THE SCREEN");
  const auto rect = card.find<engine::Rect>();
  EXPECT_NEAR(rect->size().x * card.scale().x, 0.94f * 1284, 0.5f);
  phone.Play(0.8);
  game().hud->Set_Instruction_Card("DOTS GET SMALLER!", 1, false);
  phone.Play(0.7);  // the first one's time is over, not this one's
  EXPECT_TRUE(card.active_self());
  EXPECT_EQ(game().hud->instruction_text->text(), "DOTS GET SMALLER!");
  EXPECT_NEAR(card.position().x, 0, 1);
  phone.Play(0.7);
  EXPECT_FALSE(card.active_self());
}

TEST_F(Endings, AForgivenMissIsNoFirstTry) {
  for (const bool forgiven : {false, true}) {
    Begin(20);
    state().fail_count = state().first_try_passes = 0;
    ends().fail->forgiven_this_attempt = forgiven;
    ends().Level_Passed();
    EXPECT_EQ(Hub() == "FIRST TRY", !forgiven);
    EXPECT_EQ(state().first_try_passes, forgiven ? 0 : 1);
    Leave();
  }
}

}  // namespace
}  // namespace QV
