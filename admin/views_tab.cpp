// Opens every screen, card, alert and toast by the way the game itself takes.
#include <span>

#include "admin/admin_testing_view.h"
#include "admin/page.h"
#include "core/alert_view_manager.h"
#include "core/preferences.h"
#include "menu/daily_entry.h"
#include "menu/medals.h"
#include "menu/menu_manager.h"
#include "menu/promotions.h"
#include "menu/replay.h"
#include "menu/settings.h"
#include "menu/streak.h"
#include "remote/firebase_manager.h"
#include "social/push.h"
#include "social/share_manager.h"

namespace QV {
namespace {

// What the views are opened from. The menu is empty outside its scene.
struct From {
  Ref<QVPreferences> state;
  Ref<QVAlertViewManager> alerts;
  Ref<MenuManager> menu;
};

struct View {
  const char* label;
  void (*open)(const From&);
  bool (*available)(const From&) = [](const From&) { return true; };
};

bool In_Menu(const From& from) { return static_cast<bool>(from.menu); }

// As a player sees it, but for its words; those of the remote configuration come back at once.
void Show_Promo(const From& from) {
  auto& remote = *from.state->qv_firebase_manager;
  std::string words[] = {"", "", "Tester promo", "This is the promo card as a player sees it.", "Close"};
  std::string* const fields[] = {&remote.promo_type, &remote.promo_URL, &remote.promo_title, &remote.promo_description,
                                 &remote.promo_close_text};
  for (std::size_t i = 0; i < std::size(fields); ++i) fields[i]->swap(words[i]);
  from.menu->promotions->Open_Promo_Card();
  for (std::size_t i = 0; i < std::size(fields); ++i) fields[i]->swap(words[i]);
}

const View kScreens[] = {{"Calendar", [](const From& f) { f.alerts->Show_Calendar_View(); }},
                         {"Daily scorecard", [](const From& f) { f.alerts->Show_Daily_View(); }},
                         {"Arc  (forced)", [](const From& f) { f.alerts->Show_Arc_View(true); }},
                         {"Ceremony L15", [](const From& f) { f.alerts->Show_Ceremony_View(15, true); }},
                         {"Ceremony L30", [](const From& f) { f.alerts->Show_Ceremony_View(30, false); }},
                         {"Share view", [](const From& f) { f.alerts->Show_Share_View(); }},
                         {"Replay view", [](const From& f) { f.alerts->Show_Replay_View(); }},
                         {"Reminders", [](const From& f) { f.alerts->Show_Reminders_View(); }}};

const View kPitches[] = {{"jj 2 Dudi", [](const From& f) { f.alerts->Show_Jj_Plus_View(); }},
                         {"Rate", [](const From& f) { f.alerts->Show_Rate_View(); }},
                         {"Discord", [](const From& f) { f.alerts->Show_Discord_View(); }},
                         {"Post-rewarded", [](const From& f) { f.alerts->Show_Post_Rewarded_Ad_View(); }},
                         {"Announce", [](const From& f) { f.alerts->Show_Announce_View("Tester announcement"); }},
                         {"Daily notice", [](const From& f) { f.menu->daily->Show_Daily_Notice_View(); }, In_Menu},
                         {"Alert: plain", [](const From& f) {
                            f.alerts->Create_Alert_View(AlertKind::Card, "Your week",
                                                        "3 levels cleared, 1 medal, 4-day streak.", "Nice",
                                                        "weekly_recap_view");
                          }}};

const View kAlerts[] = {{"Two-button card",
                         [](const From& f) {
                           f.alerts->Create_Alert_View(
                               AlertKind::Card, "Two-button card",
                               "This is the shape every offer card uses.\nYour own level stays right where it is.",
                               "Primary action", "tester_alert");
                         }},
                        {"HUD toast", [](const From& f) { f.alerts->Show_Toast("HUD toast!", 2); }},
                        {"Progress spinner",
                         [](const From& f) {
                           f.alerts->progress_label = "One Moment...";
                           f.alerts->Create_Alert_View(AlertKind::ProgressHud, "", "", "", "tester_progress");
                         }},
                        {"-> dismiss spinner", [](const From& f) { f.alerts->Destroy_Alert_View("tester_progress"); }}};

const View kMenuOnly[] = {
    {"Streak  (+skip)", [](const From& f) { f.menu->streak->Show_Streak_View_Pop(true); }, In_Menu},
    {"Streak  (no skip)", [](const From& f) { f.menu->streak->Show_Streak_View_Pop(false); }, In_Menu},
    {"Custom colours", [](const From& f) { f.menu->settings->Show_Custom_Colors_View(); }, In_Menu},
    {"Zoom", [](const From& f) { f.menu->settings->Show_Zoom(); }, In_Menu},
    {"About", [](const From& f) { f.menu->settings->About_Pressed(); }, In_Menu},
    {"Help", [](const From& f) { f.menu->settings->Help_Pressed(); }, In_Menu},
    {"Level picker", [](const From& f) { f.menu->replay->Replay_Pressed(); }, In_Menu},
    {"Reminders picker", [](const From& f) { f.menu->settings->Reminders_Pressed(); }, In_Menu},
    {"Settings sheet", [](const From& f) { f.menu->settings->Settings_Pressed(); }, In_Menu},
    {"Stats sheet", [](const From& f) { f.menu->settings->View_Stats(); }, In_Menu},
    {"Medal tap", [](const From& f) { f.menu->medals->Medal_Tap(); }, In_Menu}};

const View kElsewhere[] = {{"Share pop",
                            [](const From& f) {
                              QVAdminTestingView::Snapshot_Real_Save();  // it counts as a share once the sheet closes
                              f.state->qv_share_manager->TakeScreenshot();
                            },
                            [](const From& f) { return static_cast<bool>(f.state->qv_share_manager); }},
                           {"Soft iOS prompt", [](const From& f) { f.state->qv_push->Soft_Prompt_iOS_Call(); },
                            [](const From& f) { return static_cast<bool>(f.state->qv_firebase_manager); }}};

const View kDormant[] = {{"No internet", [](const From& f) { f.alerts->Show_No_Internet_View(); }},
                         {"Promo", Show_Promo, In_Menu},
                         {"Light or dark", [](const From& f) { f.alerts->Show_Light_Dark_View(); }},
                         {"Past dailies", [](const From& f) { f.alerts->Show_Legends_View(); }}};

struct Group {
  const char* title;
  std::span<const View> views;
  bool menu_only = false;
};
const Group kGroups[] = {{"SCREENS", kScreens},
                         {"PITCHES", kPitches},
                         {"ALERTS", kAlerts},
                         {"MENU SCENE ONLY", kMenuOnly, true},
                         {"ELSEWHERE IN THE APP", kElsewhere},
                         {"DORMANT — nothing in the app opens these", kDormant}};

}  // namespace

void QVAdminTestingView::Draw_Views_Tab(Page& page) {
  if (!qvP || !qvP->qv_alert_view_manager)
    return page.Heading("No QVAlertViewManager in the scene — nothing here can be shown.");
  const From from{qvP, qvP->qv_alert_view_manager, engine::FindAny<MenuManager>()};
  for (const Group& group : kGroups) {
    const bool here = !group.menu_only || from.menu;
    if (!page.Fold(group.title + std::string(here ? "" : "   (not in this scene)"))) continue;
    std::vector<PanelButton> buttons;
    for (const View& view : group.views)
      buttons.push_back(Launcher(view.label, view.available(from), [&view, from] { view.open(from); }));
    page.Pairs(std::move(buttons));
  }
  page.Gap(8);
  page.Note(
      "Every button draws the real template through the real show method: what you see is what ships, gates and all. "
      "The panel hides while a view is up, because it draws above everything.\n\nEntering a mode (daily, face camera) "
      "belongs to the MODES tab.\n\nViews close themselves. One that does not is the finding.\n\nModes leave the menu; "
      "the panel shows again in whatever scene they land in. DORMANT views are made straight from their templates, "
      "because nothing in the app opens them: they show placeholder texts.");
}

PanelButton QVAdminTestingView::Launcher(std::string_view label, bool available, std::function<void()> action) {
  if (!available) return {std::string(label), nullptr};
  return {std::string(label), [=, this, label = std::string(label)] { Spawn(label, action); }};
}

void QVAdminTestingView::Spawn(std::string_view label, std::function<void()> action) {
  pending_spawn = std::move(action);
  peeking = true;
  status = std::string(label) + " — tap ADMIN (top left) to come back.";
}

void QVAdminTestingView::Spawn_Test(std::string_view label, std::function<void()> action) {
  Snapshot_Real_Save();
  Spawn(label, std::move(action));
}

}  // namespace QV
