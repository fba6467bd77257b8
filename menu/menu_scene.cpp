/*
 * Builds the menu's objects in code and hands references to them to the rooms that work them.
 * Build_Menu_Scene makes the root, then the manager with its rooms, because the group builders
 * write into those rooms. The builders then make the balls, buttons, strips and header, and tie
 * each press to a method of a room. Measures are meant for a canvas 2778 high; on other screens
 * Squeeze() scales the places of the groups.
 */
#include "menu/menu_scene.h"

#include <algorithm>

#include "ads/banner_room.h"
#include "core/icons.h"
#include "core/preferences.h"
#include "core/scene_exit.h"
#include "core/testers.h"
#include "core/widgets.h"
#include "engine/engine.h"
#include "menu/announcements.h"
#include "menu/arrival_cards.h"
#include "menu/ball.h"
#include "menu/buttons.h"
#include "menu/cold_launch.h"
#include "menu/daily_entry.h"
#include "menu/fail_screen.h"
#include "menu/jump_ahead.h"
#include "menu/medals.h"
#include "menu/menu_manager.h"
#include "menu/menu_touch_manager.h"
#include "menu/pass_screen.h"
#include "menu/play.h"
#include "menu/promotions.h"
#include "menu/replay.h"
#include "menu/settings.h"
#include "menu/skips.h"
#include "menu/social_buttons.h"
#include "menu/stage.h"
#include "menu/streak.h"
#include "menu/views/medal_progress.h"
#include "menu/views/promo_view.h"
#include "menu/views/streak_icon.h"

namespace QV {
namespace {

using engine::Align, engine::Vec2;
using Ink = Widgets::Ink;
using Theme::Type;

constexpr float kUsualHeight = 2778;
// At a squeeze of 1 the ball's centre stands 700 - 325 = 375 above the middle of the canvas.
// Build_Heroes and Ball_And_Lines both rest on this sum.
constexpr float kHeroes = 700, kHero = -325, kNav = -350;  // places of groups, in their parents
constexpr float kBall = 680, kNumberUp = 44, kWordBelow = 162;
constexpr Vec2 kStroke{96, 8};
// The lines are measured down from the ball's lower edge. They are 208 - 140 = 68 apart, one
// line's height, so they touch without overlapping.
constexpr float kStrokeBelow = 66, kFirstLine = 140, kSecondLine = 208, kLineHeight = 68, kLineWidth = 1100;
// The disc of 176 at -342 ends at -254 and the pill of 664 at 110 begins at -222, which leaves 32
// between them.
constexpr Vec2 kPlay{664, 176}, kPlayAt{110, 0}, kScoresAt{-342, 0};
constexpr float kScores = 176, kSmallRow = -251;
constexpr float kTestStep = 96, kHeader = 1153, kHeaderEdge = Theme::kContent / 2, kHeaderCaption = -112;
constexpr Vec2 kSkip{720, 130}, kHeaderWords{360, 72}, kMedalWords{560, 72};
constexpr float kRankBelow = 36, kRankHalf = 30, kGoalBelow = 48;
constexpr float kBadge = 28, kDailyBadge = 60, kDailyTick = 44, kStripY = -375;
constexpr Vec2 kStrip{720, 112}, kReplayStrip{kStrip.x + kStrip.y, kStrip.y};
constexpr float kStripEnd = 56, kStripIcon = 48;
constexpr float kMedalRing = 132, kMedal = 100, kLock = 72, kStreakBadge = 127, kStreakNumber = 54;

// The launch mark lands on the ball: the hero's rectangle is as wide as the mark is then, its pivot on the ball's
// centre.
constexpr Vec2 kMark{1199, 822}, kMarkCentre{252, 66};

// What the builders pass around. It is gone when Build_Menu_Scene returns, so a press handler must
// hold the manager or a room, not this struct.
struct Menu {
  MenuManager& manager;
  Widgets widgets;
};

// A ball with its number and a word under it.
struct Drawn_Ball {
  engine::Object& hero;
  engine::Text &number, &word;
};
// Number and word hang under hero, so moving or hiding hero takes them along. The references
// returned are to scene objects, which the caller stores in the rooms.
Drawn_Ball Add_Ball(const Widgets& widgets, std::string_view name, Vec2 at, Ink colour, std::string_view word,
                    Type word_type) {
  engine::Object& hero = widgets.Box(name, at, {kBall, kBall});
  const Widgets on = widgets.Under(hero);
  on.Plate("Sphere", {}, {kBall, kBall}, colour).ball = true;
  // On a ball of ink the print takes the ground's colour, or it would vanish; on the red and green
  // balls it is white.
  const Ink print = colour == Ink::Ink ? Ink::Ground : Ink::White;
  return {hero, on.Words("Number", "", {0, kNumberUp}, Type::HeroNumber, print),
          on.Words("Word", word, {0, -kWordBelow}, word_type, print)};
}

// Its scale undoes the group's: at a squeeze of 0.8 it is 1.25, and 0.8 * 1.25 = 1. Only the size
// is undone; y is still shrunk by the parent, so callers divide it by the squeeze first.
engine::Text& Line_Below(const Widgets& widgets, std::string_view name, float y) {
  auto& line = widgets.Words(name, "", {0, y}, Type::Text, Ink::Ink, 1, kLineWidth);
  line.object().set_scale(1 / Squeeze());  // the ball's shrinking is not theirs
  line.object().find<engine::Rect>()->set_size({kLineWidth, kLineHeight});
  line.object().add<engine::Group>();
  return line;
}

void Build_Heroes(const Menu& menu) {
  MenuManager& m = menu.manager;
  const float squeeze = Squeeze();
  // The scale acts on what is inside the box, not on the box's own place, so the place is
  // multiplied by hand.
  engine::Object& all = menu.widgets.Box("Heroes", {0, kHeroes * squeeze}, {});
  all.set_scale(squeeze);
  const Widgets heroes = menu.widgets.Under(all);
  constexpr float kUnder = -kBall / 2;
  // Divided because the group multiplies again: at 0.8 the first line is put at 140 / 0.8 = 175,
  // which is 140 on the canvas.
  const float first = kFirstLine / squeeze, second = kSecondLine / squeeze;

  engine::Object& hero = heroes.Box("Hero_Main", {}, kMark);
  auto& rect = *hero.find<engine::Rect>();
  // The ball's centre as a share of the rectangle: 0.5 - 252 / 1199 is about 0.29, and 0.5 - 66 /
  // 822 about 0.42. The ball is put at (-252, -66) from the rectangle's middle, the same point, so
  // scaling the hero leaves the ball's centre where it is.
  rect.set_pivot({0.5f - kMarkCentre.x / kMark.x, 0.5f - kMarkCentre.y / kMark.y});
  rect.set_position({0, kHero});
  const Drawn_Ball main = Add_Ball(heroes.Under(hero), "Ball", kMarkCentre * -1, Ink::Ink, "LEVEL", Type::HeroWord);
  m.ball->hero_main = hero;
  m.ball->level_label_text = main.number;
  m.ball->level_label_word = main.word;

  const Drawn_Ball failed = Add_Ball(heroes, "Hero_Failed", {0, kHero}, Ink::Red, "KEEP GOING!", Type::HeroWordLong);
  const Widgets below = heroes.Under(failed.hero);
  below.Plate("Fail_Stroke", {0, kUnder - kStrokeBelow}, kStroke, Ink::Red);
  m.ball->hero_failed = failed.hero;
  m.fail_screen->level_failed_number = failed.number;
  m.fail_screen->fail_text_2 = failed.word;
  m.fail_screen->level_failed_timestamp = Line_Below(below, "Level_Failed_Timestamp", kUnder - first);
  m.fail_screen->level_failed_counter = Line_Below(below, "Level_Failed_Counter", kUnder - second);

  const Drawn_Ball passed = Add_Ball(heroes, "Hero_Passed", {0, kHero}, Ink::Green, "LEVEL", Type::HeroWord);
  m.ball->hero_passed = passed.hero;
  m.pass_screen->level_hero = passed.number;
  m.pass_screen->level_hero_word = passed.word;
  // The card's centre lies midway between the lines. At a squeeze of 1 that is 174 under the ball,
  // and the lines, 34 above and below it, land on 140 and 208 as they do after a fail.
  const float lines = (first + second) / 2, apart = second - first;
  engine::Object& card = heroes.Box("Card_Passed", {0, kHero + kUnder - lines}, {kLineWidth, 2 * apart});
  m.ball->card_passed = card;
  m.pass_screen->level_passed_timestamp = Line_Below(heroes.Under(card), "Level_Passed_Timestamp", apart / 2);
  m.pass_screen->level_passed_counter = Line_Below(heroes.Under(card), "Level_Passed_Counter", -apart / 2);
  // The three balls share one place, so only the main one starts active.
  for (const auto& hidden : {m.ball->hero_failed.ref(), m.ball->hero_passed.ref(), m.ball->card_passed.ref()})
    hidden->set_active(false);
}

engine::Image& Badge_On(const Widgets& widgets, engine::Object& disc, std::string_view name, float size) {
  // 0.354 is half the cosine of 45 degrees. On a disc of 176 it gives 62.3 each way, which is 88,
  // the radius, from the centre. The disc must have its size by now.
  const float corner = disc.find<engine::Rect>()->size().x * 0.354f;  // where the disc's edge turns
  return widgets.Under(disc).Plate(name, {corner, corner}, {size, size}, Ink::Red);
}

engine::Object& Notice(const Widgets& widgets, engine::Object& on, std::string_view name) {
  // Starts hidden; whoever holds the reference switches it on, as PassScreen::Note_Share_Moment
  // does with the share button's.
  engine::Object& badge = Badge_On(widgets, on, name, kBadge).object();
  badge.set_active(false);
  return badge;
}

void Build_Daily_Badge(const Menu& menu, const Widgets& buttons) {
  DailyEntry& m = *menu.manager.daily;
  // Reads daily_button, so Build_Buttons must have assigned it. Countdown and tick lie on one
  // spot, each with its own reference, so that one can be shown without the other.
  auto& badge = Badge_On(buttons, *menu.manager.buttons->daily_button, "Daily_Badge", kDailyBadge);
  const Widgets on = buttons.Under(badge.object());
  auto& open = on.Words("Countdown", "!", {}, Type::Row, Ink::White);
  open.style.size = 36;
  open.style.weight = 800;
  m.daily_badge = badge;
  m.daily_badge_open = open.object();
  m.daily_badge_tick = on.Picture("Status_Tick", Icon("tick"), {}, {kDailyTick, kDailyTick}, Ink::White).object();
}

}  // namespace

std::pair<float, float> Ball_And_Lines() {
  // With a squeeze of 1 on a canvas 2778 high, the centre is 1389 - 375 = 1014 from the top and
  // the lower bound 1014 + 340 + 208 + 34 = 1596. The lines' share is not squeezed, in keeping
  // with Line_Below.
  const float squeeze = Squeeze(), middle = engine::Screen::canvas().y / 2 - (kHeroes + kHero) * squeeze,
              radius = kBall / 2 * squeeze;
  return {middle - radius - MenuBall::kLinesLift * squeeze, middle + radius + kSecondLine + kLineHeight / 2};
}

namespace {

// Between the fail lines and the Play row: a skip in hand, or ads that earn one. skips.cpp places them.
void Build_Skips(const Menu& menu, const Widgets& nav) {
  MenuSkips& m = *menu.manager.skips;
  // Pills and badges are made at their parents' origin and overlap until they are placed, so the
  // cluster is left inactive at the end.
  engine::Object& cluster = nav.Box("Skips", {}, {});
  const Widgets on = nav.Under(cluster);
  // The room gets only the disc; the count has to be found beneath it.
  const auto badge = [&](engine::Button& button, std::string_view name) {
    engine::Object& disc = on.Under(button.object()).Plate(name, {}, {kDailyBadge, kDailyBadge}, Ink::Red).object();
    on.Under(disc).Words("Count", "", {}, Type::Row, Ink::White).style.size = 32;
    return Ref(disc);
  };
  auto& use = on.Pill("Use_Skip", "USE A SKIP", {}, kSkip, [&m] { m.Skip_Level_Action_Pressed(); });
  auto& watch = on.Pill("Watch_Ads", "WATCH ADS TO SKIP", {}, kSkip, [&m] { m.Watch_Ad_To_Skip(); });
  use.costs = watch.costs = true;
  m.new_skip_menu = cluster;
  m.skip_level_action = use.object();
  m.watch_ad_skip = watch.object();
  m.skip_level_badge = badge(use, "Notif");
  m.ads_left_badge = badge(watch, "Ads_Left_Badge");
  cluster.set_active(false);
}

// Of the small buttons, from the Play row: below the rank there.
float Small_Row() { return std::min(kSmallRow * Squeeze(), -kScores / 2 - kRankBelow - kRankHalf - Theme::kDisc / 2); }

// On a short screen it stands higher: who presses what a small button is named by must not meet the banner.
float Play_Row() {
  // The banner's upper edge, counted from the middle of the canvas, hence the half height taken
  // off.
  const float banner = BannerRoom::kStrip + BannerRoom::Phone_Bar() - engine::Screen::canvas().y / 2;
  // The small discs' centre is this row plus Small_Row(). Half a disc and the caption below that
  // centre must still clear the banner; solved for the row, that is the second bound. Small_Row()
  // is negative, so subtracting it lifts the row.
  return std::max(2 * kNav * Squeeze(), banner + Widgets::kCaptionHigh + Theme::kDisc / 2 - Small_Row());
}

void Build_Buttons(const Menu& menu) {
  MenuManager& m = menu.manager;
  // The row keeps its place in the group, which other code moves.
  const Widgets nav = menu.widgets.Under(menu.widgets.Box("Nav", {0, Play_Row() - kNav}, {}));
  // The offsets cancel out: if Play_Row() is -700, the group stands at -350 and the row at -350
  // within it, which is -700 again.
  engine::Object& row = nav.Box("Core_Buttons", {0, kNav}, {});
  const Widgets buttons = nav.Under(row);
  m.buttons->core_buttons = row;
  row.add<engine::Group>();

  // ab_test_skill is read at the press, not while building, so a later change to it still counts.
  const auto open_scores = [&m] {
    m.qvP->ab_test_skill == 2 ? m.social->Leaders_Pressed_2() : m.social->Leaders_Pressed();
  };
  m.buttons->scores_button = buttons.Disc("Scores_Button", "scores", kScoresAt, kScores, open_scores).object();
  // The notice and the rank are both hung on scores_button, so it must be assigned first.
  m.social->leaders_notif = Notice(buttons, *m.buttons->scores_button, "Leaders_Notif");
  m.social->scores_label =
      buttons.Under(*m.buttons->scores_button)
          .Words("Rank", "", {0, -kScores / 2 - kRankBelow}, Type::Caption, Ink::Ink, Theme::kSecondText);
  m.buttons->play_button =
      buttons.Blue("Play_Button", "PLAY", kPlayAt, kPlay, [&m] { m.play->Play_Pressed(true); }).object();
  m.buttons->level_text = m.buttons->play_button->find_in_children<engine::Text>();

  // The six small buttons all start at x 0 on one height; their places along the row are not
  // settled here.
  const auto small = [&](std::string_view name, std::string_view icon, std::string_view caption, auto act) {
    return Ref(buttons.Disc(name, icon, {0, Small_Row()}, Theme::kDisc, act, caption).object());
  };
  m.buttons->share_button = small("Share_Button", "share", "SHARE", [&m] { m.social->Share_Pressed(); });
  m.buttons->discord_button = small("Discord_Button", "chat", "CHAT", [&m] { m.buttons->Discord_Button_Pressed(); });
  m.buttons->daily_button = small("Daily_Button", "calendar", "DAILY", [&m] { m.daily->Start_Daily_Challenge(); });
  Build_Daily_Badge(menu, buttons);
  // The controller is added only once the button exists; the handler looks it up at the press, by
  // which time it is there.
  m.buttons->promo_button = small("Promo_Button", "bell", "NEWS", [&m] {
    m.buttons->promo_button->find<PromoButtonController>()->Promo_Button_Pressed();
  });
  m.buttons->promo_button->add<PromoButtonController>();
  m.buttons->face_button = small("Face_Button", "face", "FACE", [&m] { m.buttons->Start_Face_Mode(); });
  m.buttons->rate_button = small("Rate_Button", "star", "RATE", [&m] { m.social->Rate_Pressed(); });
  // The loop goes through each reference to its Button, so all five must be assigned above.
  for (const auto* leads_out : {&m.buttons->scores_button, &m.buttons->share_button, &m.buttons->discord_button,
                                &m.buttons->promo_button, &m.buttons->rate_button})
    (*leads_out)->find<engine::Button>()->costs = true;
  m.social->share_promo_notif = Notice(buttons, *m.buttons->share_button, "Share_Promo_Notif");
  m.social->rate_promo_notif = Notice(buttons, *m.buttons->rate_button, "Rate_Promo_Notif");
  Build_Skips(menu, nav);
}

// What a disc is named by is pressed as often as the disc.
void Catch_Touches(engine::Text& caption, Vec2 size, float pivot) {
  auto& rect = *caption.object().find<engine::Rect>();
  // The pivot settles which way the box grows from the text's place: 0.5 to both sides, 0 to the
  // right only.
  rect.set_pivot({pivot, 0.5f});
  rect.set_size(size);
  caption.style.wraps = false;
  caption.catches_touches = true;
}

void Build_Medal(const Menu& menu, const Widgets& header) {
  engine::Object& slot = header.Box("Medal", {}, {kMedalRing, kMedalRing});
  const Widgets on = header.Under(slot);
  const Vec2 ring{kMedalRing, kMedalRing};
  auto& words = on.Words("Medal_Level", "", {0, kHeaderCaption}, Type::Caption, Ink::Ink, Theme::kSecondText);
  Catch_Touches(words, kMedalWords, 0.5f);
  menu.manager.medals->medal_level = words;
  auto& goal = on.Words("Week_Goal", "", {0, kHeaderCaption - kGoalBelow}, Type::Caption, Ink::Ink, Theme::kSecondText);
  menu.manager.announcements->week_goal_label = goal;
  auto& track = on.Outline("Medal_Track", {}, ring, Ink::Ink, Theme::kTrack);
  auto& progress = on.Outline("Medal_Progress", {}, ring, Ink::Ink);
  progress.fill = engine::Image::Fill::Clockwise;
  auto& medal = on.Picture("Medal_Image", nullptr, {}, {kMedal, kMedal}, Ink::White);
  auto& lock = on.Picture("Medal_Lock", Icon("lock"), {}, {kLock, kLock}, Ink::Ink);

  auto& filled = slot.add<SetMedalProgress>();
  filled.medal_progress = progress;
  filled.progress_background = track;
  filled.medal_text = words;
  // Ink takes the dark-mode flag, so false gives the light mode's colour. Both carry the opacity
  // the track was made with, so its strength stays the same in either mode.
  filled.light_color = Theme::Ink(false).WithAlpha(Theme::kTrack);
  filled.dark_color = Theme::Ink(true).WithAlpha(Theme::kTrack);
  auto& current = slot.add<SetCurrentMedal>();
  current.medal_image = medal;
  current.medal_lock = lock.object();
  header.Press(slot, [&m = menu.manager] { m.medals->Open_Arc_View(); });
}

void Build_Header(const Menu& menu) {
  MenuManager& m = menu.manager;
  const Widgets top = menu.widgets.Under(Hung_From_Top(menu.widgets, "Top"));
  constexpr float edge = kHeaderEdge - Theme::kDisc / 2;
  // The origin is 1389 below the upper edge, which leaves the header 1389 - 1153 = 236 from that
  // edge. Only this distance is squeezed: at 0.8 it is 188.8, and y becomes 1200.2.
  const float y = kUsualHeight / 2 - (kUsualHeight / 2 - kHeader) * Squeeze();
  engine::Object& header = top.Box("Main_Header", {0, y}, {});
  const Widgets on = top.Under(header);
  m.buttons->main_header = header;
  header.add<engine::Group>();
  Build_Medal(menu, on);
  auto& settings =
      on.Disc("Settings_Button", "settings", {edge, 0}, Theme::kDisc, [&m] { m.settings->Settings_Pressed(); });
  m.buttons->menu_notif_badge = Notice(on, settings.object(), "Menu_Notif");
  if (QVTesters::Compiled_On) {
    on.Disc("Test_Dec_Level", "back", {-edge / 2, 0}, kTestStep, [&m] { m.replay->Test_Dec_Level(); });
    on.Disc("Test_Inc_Level", "next", {edge / 2, 0}, kTestStep, [&m] { m.replay->Test_Inc_Level(); });
  }

  const Vec2 disc{Theme::kDisc, Theme::kDisc};
  // Made under Top rather than under the header, with a group of its own, so that hiding
  // main_header leaves it alone.
  engine::Object& stats = top.Plate("Stats_Button", {-edge, y}, disc, Ink::Ink, Theme::kQuiet).object();
  m.buttons->stats_button = stats;
  stats.add<engine::Group>();
  const Widgets badge = top.Under(stats);
  auto& icon = stats.add<SetStreakIcon>();
  icon.dots = badge.Picture("Streak_Dots", nullptr, {}, {kStreakBadge, kStreakBadge}, Ink::Ink);
  auto& number = badge.Words("Streak_Number", "", {}, Type::Button);
  number.style.size = kStreakNumber;
  number.style.weight = 700;
  number.style.spacing = 0;
  icon.number = number;
  // Begins at the disc's left edge, with a pivot of 0 to match; a centred box of 360 would begin
  // 180 further left.
  auto& label =
      badge.Words("Streak_Label", "", {-Theme::kDisc / 2, kHeaderCaption}, Type::Caption, Ink::Ink, Theme::kSecondText);
  label.style.align = Align::Left;
  Catch_Touches(label, kHeaderWords, 0);
  m.streak->streak_label = label;
  m.buttons->stats_notif_badge = Notice(top, stats, "Stats_Notif");
  // View_Stats also puts out the badge made just above.
  badge.Press(stats, [&m] { m.settings->View_Stats(); });
}

void Build_Replay_Strip(const Menu& menu) {
  MenuReplay& m = *menu.manager.replay;
  engine::Object& strip =
      menu.widgets.Plate("Replay_Strip", {0, kStripY * Squeeze()}, kReplayStrip, Ink::Ink, Theme::kQuiet).object();
  const Widgets on = menu.widgets.Under(strip);
  m.replaying_level_obj = strip;
  m.replaying_level_text = on.Words("Replaying_Level", "", {-kStrip.y / 2, 0}, Type::Row);
  // last is 360 and end is 304. Back stands at -360, next at 248 and close at 360; the words sit
  // at -56, the middle of the room left between back and next, from -304 to 192.
  const float last = (kReplayStrip.x - kStrip.y) / 2, end = (kStrip.x - kStrip.y) / 2;
  const auto disc = [&](std::string_view name, std::string_view icon, float x, auto act) {
    return Ref(on.Disc(name, icon, {x, 0}, kStrip.y, act).object());
  };
  m.back_replay_obj = disc("Back_Replay", "back", -last, [&m] { m.Back_Replay_Pressed(); });
  m.next_replay_obj = disc("Next_Replay", "next", last - kStrip.y, [&m] { m.Next_Replay_Pressed(); });
  disc("End_Replay", "close", last, [&m] { m.Replay_Pressed(); });

  engine::Object& daily =
      menu.widgets.Plate("Daily_Strip", {0, kStripY * Squeeze()}, kStrip, Ink::Ink, Theme::kQuiet).object();
  const Widgets in = menu.widgets.Under(daily);
  m.daily_active_obj = daily;
  auto& words = in.Words("Daily_Active", "", {kStripEnd - kStrip.x / 2, 0}, Type::Row);
  words.style.align = Align::Left;
  m.daily_active_text = words;
  in.Picture("Icon", Icon("close"), {end, 0}, {kStripIcon, kStripIcon}, Ink::Ink);
  // The whole strip is the button and the cross only a picture on it. It calls the same
  // Replay_Pressed as the replay strip's close disc.
  in.Press(daily, [&m] { m.Replay_Pressed(); });
}

MenuManager& Build_Manager(engine::Object& root, QVLightDarkModeController& look) {
  auto& manager = root.add<MenuManager>();
  // Has to come before the rooms are made, as each is given manager.qvP.
  manager.Check_QVP();
  manager.qv_light_dark_mode_controller = look;
  // Each room is a component on the same root, given the shared state and the way back to the
  // manager. Its type follows from the reference passed, so a further room needs a field in
  // MenuManager and one line below.
  const auto room = [&]<class Room>(SceneRef<Room>& place) {
    auto& made = root.add<Room>();
    made.qvP = manager.qvP;
    made.menu = manager;
    place = made;
  };
  room(manager.stage);
  room(manager.ball);
  room(manager.buttons);
  room(manager.cold_launch);
  room(manager.play);
  room(manager.fail_screen);
  room(manager.pass_screen);
  room(manager.skips);
  room(manager.medals);
  room(manager.streak);
  room(manager.replay);
  room(manager.daily);
  room(manager.jump_ahead);
  room(manager.settings);
  room(manager.social);
  room(manager.cards);
  room(manager.promotions);
  room(manager.announcements);
  return manager;
}

}  // namespace

engine::Object& Hung_From_Top(const Widgets& widgets, std::string_view name) {
  engine::Object& top = widgets.Box(name, {}, {});
  auto& rect = *top.find<engine::Rect>();
  rect.set_anchors({0.5f, 1}, {0.5f, 1});
  // On a canvas 2400 high the origin falls 189 below the middle, yet a child at y 1153 is still
  // 236 from the upper edge.
  rect.set_position({0, -kUsualHeight / 2});
  return top;
}

void Build_Menu_Scene() {
  auto& camera = engine::Object::Make("Camera").add<engine::Camera>();
  engine::Object& root = engine::Object::Make("Menu");
  root.add<engine::Canvas>();
  auto& look = root.add<QVLightDarkModeController>();
  look.cameras = {camera};
  MenuManager& manager = Build_Manager(root, look);
  root.add<MenuTouchManager>();
  // A function and not a reference, so the sphere is looked up when it is asked for.
  root.add<InterfaceExit>().ball = [&manager] { return manager.ball->Shown_Sphere(); };
  const Widgets whole(root, look);
  manager.ball->last_ground = whole.Plate("Last_Ground", {}, {}, Ink::White);
  manager.ball->last_ground->object().set_active(false);
  const Menu menu{manager, whole};
  // These four need the rooms but none of each other's widgets. Build_Buttons and Build_Header
  // both write into the buttons room, each to its own fields.
  Build_Heroes(menu);
  Build_Buttons(menu);
  Build_Replay_Strip(menu);
  Build_Header(menu);
  Build_Settings(*manager.settings, whole);
}

}  // namespace QV
