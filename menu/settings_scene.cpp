#include <algorithm>
#include <array>
#include <functional>
#include <utility>

#include "ads/banner_room.h"
#include "ads/google_ads_manager.h"
#include "core/icons.h"
#include "core/preferences.h"
#include "core/widgets.h"
#include "menu/menu_manager.h"
#include "menu/menu_scene.h"
#include "menu/menu_toggle.h"
#include "menu/replay.h"
#include "menu/rules/hand_layout.h"
#include "menu/settings.h"

namespace QV {
namespace {

using engine::Align, engine::Vec2;
using Ink = Widgets::Ink;
using Theme::Type;
using Act = std::function<void()>;

constexpr float kTitleY = 1153, kClose = 96, kFirstRow = 969, kRowApart = 164, kColumn = 283;
constexpr Vec2 kToggle{534, 132}, kWide{1100, 132}, kTime{240, 72};
constexpr float kIconIn = 76, kWordsIn = 130, kIcon = 72, kTimeIn = 30;  // from the left end, the time from the right
constexpr float kListBelow = 172, kListRow = 124, kArrowIn = 52, kSmallIcon = 48, kFoot = 200;
constexpr float kUsualTop = 1389;  // of the screen, in the panel

// Words that begin at a place.
engine::Text& Words_From(const Widgets& on, std::string_view name, std::string_view words, Vec2 at) {
  auto& text = on.Words(name, words, at, Type::Row);
  text.style.align = Align::Left;
  return text;
}

MenuToggle& Add_Toggle(MenuSettings& m, const Widgets& panel, std::string_view icon, std::string_view words, Vec2 size,
                       Act act) {
  auto& pill = panel.Outline(words, {}, size, Ink::Ink);
  const Widgets on = panel.Under(pill.object());
  auto& toggle = pill.object().add<MenuToggle>();
  toggle.image = pill;
  toggle.icon = on.Picture("Icon", Icon(icon), {kIconIn - size.x / 2, 0}, {kIcon, kIcon}, Ink::Ink);
  toggle.label = Words_From(on, "Label", words, {kWordsIn - size.x / 2, 0});
  toggle.look = m.menu->qv_light_dark_mode_controller.ref();
  panel.Press(pill.object(), std::move(act));
  return toggle;
}

void Add_Toggles(MenuSettings& m, const Widgets& panel) {
  const struct {
    MenuSettings::Toggle& place;
    std::string_view icon, words;
    Act act;
  } toggles[] = {{m.sound_toggle, "sound", "Sound", [&m] { m.Sound_Pressed(); }},
                 {m.vibrate_toggle, "vibrate", "Vibrate", [&m] { m.Vibrate_Pressed(); }},
                 {m.dark_toggle, "moon", "Dark Mode", [&m] { m.Dark_Mode_Toggle_Pressed(); }},
                 {m.view_3d_toggle, "3d", "2D Mode", [&m] { m.View_3D_Pressed(); }},
                 {m.left_hand_toggle, "hand", "Hand", [&m] { m.Left_Hand_Pressed(); }},
                 {m.zoom_toggle, "zoom", "Zoom", [&m] { m.Show_Zoom(); }},
                 {m.custom_colors_toggle, "colours", "Colors", [&m] { m.Show_Custom_Colors_View(); }},
                 {m.replay_toggle, "replay", "Replay", [&m] { m.menu->replay->Replay_Pressed(); }}};
  for (const auto& t : toggles) t.place = Add_Toggle(m, panel, t.icon, t.words, kToggle, t.act);
  m.reminders_toggle = Add_Toggle(m, panel, "bell", "Daily Reminder", kWide, [&m] { m.Reminders_Pressed(); });
  const Widgets on = panel.Under(m.reminders_toggle->object());
  engine::Object& time = on.Plate("Time", {(kWide.x - kTime.x) / 2 - kTimeIn, 0}, kTime, Ink::White).object();
  m.reminders_badge = time;
  auto& words = panel.Under(time).Words("Time_Text", "", {}, Type::Row, Ink::Blue);
  words.style.size = 38;
  words.style.weight = 700;
  m.reminders_badge_text = words;
  m.reminders_off_badge_notif =
      on.Plate("Notif", {kWide.x / 2 - kTimeIn, kWide.y / 2 - 14}, {28, 28}, Ink::Red).object();
}

void Add_List(MenuSettings& m, const Widgets& panel) {
  const struct {
    MenuSettings::Part& place;
    std::string_view icon, words;
    Act act;
    bool leads_out = false;
  } rows[] = {{m.more_daily_button, "calendar", "Daily Challenge", [&m] { m.More_Open_Daily(); }},
              {m.more_rounds_button, "rounds", "Rounds", [&m] { m.menu->replay->Plus_Pressed(); }},
              {m.more_calendar_button, "streak", "Calendar", [&m] { m.More_Open_Streak(); }},
              {m.more_stats_button, "stats", "Stats", [&m] { m.More_Open_Stats(); }},
              {m.more_leaders_button, "scores", "Leaderboards", [&m] { m.More_Open_Leaders(); }, true},
              {m.more_rate_button, "star", "Rate", [&m] { m.More_Open_Rate(); }, true},
              {m.more_share_button, "share", "Share", [&m] { m.More_Open_Share(); }, true}};
  constexpr float kLeft = -Theme::kContent / 2;
  const Vec2 size{Theme::kContent, kListRow};
  engine::Object& window = panel.Box("More", {}, size);
  m.more_menu = window;
  engine::Object& list = panel.Under(window).Hanging("List", size);
  list.add<engine::List>();
  window.add<engine::ScrollView>().content = list;
  for (const auto& entry : rows) {
    engine::Object& row = panel.Under(list).Box(entry.words, {}, size);
    const Widgets on = panel.Under(row);
    on.Picture("Icon", Icon(entry.icon), {kLeft + kIconIn, 0}, {kIcon, kIcon}, Ink::Ink);
    Words_From(on, "Label", entry.words, {kLeft + kWordsIn, 0});
    on.Picture("Arrow", Icon("next"), {-kLeft - kArrowIn, 0}, {kSmallIcon, kSmallIcon}, Ink::Ink);
    on.Plate("Line", {kWordsIn / 2, -kListRow / 2}, {Theme::kContent - kWordsIn, 2}, Ink::Ink, Theme::kHairline, 0);
    panel.Press(row, entry.act).costs = entry.leads_out;
    entry.place = row;
  }
  const Widgets foot = panel.Under(panel.Under(list).Box("Foot", {}, {Theme::kContent, kFoot}));
  m.about_button = foot.Plain("About", "About", {-kColumn, 0}, [&m] { m.About_Pressed(); }).object();
  m.help_button = foot.Plain("Help", "Help", {kColumn, 0}, [&m] { m.Help_Pressed(); }).object();
}

// A hairline parts two rows: the last one that is shown has none.
void Part_Rows(const engine::Object& list) {
  Ref<engine::Object> last;
  for (const engine::Object* row : list.children())
    if (const auto line = row->active_self() ? row->child("Line") : nullptr) {
      line->set_active(true);
      last = line;
    }
  if (last) last->set_active(false);
}

// By the phone's own bar and the banner.
float Covered_Below(const Ref<QVPreferences>& state) {
  float covered = std::max(0.0f, engine::Screen::safe_area().y);
  const auto& ads = state->qv_google_ads_manager;
  if (ads && ads->isBannerShowing) covered += BannerRoom::Pixels(*state);
  return covered / engine::Screen::pixels_per_unit();
}

}  // namespace

// What is not shown leaves no gap; a toggle without its neighbour stands in the middle below the others.
void MenuSettings::Stack_Settings() {
  const auto shown = [](const Toggle& toggle) { return toggle->object().active_self(); };
  std::array<const Toggle*, 2> rows[] = {{&sound_toggle, &vibrate_toggle},
                                         {&dark_toggle, &view_3d_toggle},
                                         {&left_hand_toggle, &zoom_toggle},
                                         {&custom_colors_toggle, &replay_toggle}};
  std::stable_partition(std::begin(rows), std::end(rows),
                        [&](const auto& row) { return shown(*row[0]) && shown(*row[1]); });
  float y = kFirstRow;
  for (const auto& [left, right] : rows) {
    (*left)->object().set_position({Policy::HandLayout::ZoomButtonX(shown(*right), -kColumn), y, 0});
    (*right)->object().set_position({Policy::HandLayout::ZoomButtonX(shown(*left), kColumn), y, 0});
    if (shown(*left) || shown(*right)) y -= kRowApart;
  }
  reminders_toggle->object().set_y(y);
  if (shown(reminders_toggle)) y -= kRowApart;
  // The rest of the screen is the list's.
  const float top = y + kRowApart - kListBelow + kListRow / 2,
              bottom = kUsualTop - engine::Screen::canvas().y + Covered_Below(qvP);
  const auto window = more_menu->find<engine::Rect>();
  window->set_size({Theme::kContent, std::max(top - bottom, kListRow)});
  window->set_position({0, (top + bottom) / 2});
  Part_Rows(*more_menu->find<engine::ScrollView>()->content);
}

void Build_Settings(MenuSettings& m, const Widgets& widgets) {
  auto& ground = widgets.Plate("Settings", {}, {}, Ink::Ground, 1, 0);
  engine::Object& root = ground.object();
  root.find<engine::Rect>()->Fill();
  ground.catches_touches = true;
  ground.shadow_blur = 110;  // it comes down like a sheet of paper
  ground.shadow_offset = {0, -44};
  m.nav_menu_cluster = root;
  const Widgets panel = widgets.Under(Hung_From_Top(widgets.Under(root), "Panel"));
  panel.Words("Title", "Settings", {0, kTitleY}, Type::Title);
  panel.Disc("Close_Settings", "close", {(Theme::kContent - kClose) / 2, kTitleY}, kClose, [&m] { m.Close_Settings(); })
      .key = engine::Key::Back;
  Add_Toggles(m, panel);
  Add_List(m, panel);
  root.set_active(false);
}

}  // namespace QV
