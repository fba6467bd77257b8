// What opens from the settings: the list of shortcuts, and the cards behind the toggles.
#include "base/date_stamps.h"
#include "base/numbers.h"
#include "core/alert_view_manager.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "core/today.h"
#include "engine/deferred.h"
#include "engine/engine.h"
#include "menu/menu_manager.h"
#include "menu/views/about_view.h"
#include "menu/views/color_view.h"
#include "menu/views/help_view.h"
#include "menu/views/level_picker.h"
#include "menu/views/promo_view.h"
#include "menu/views/reminders_picker.h"
#include "menu/views/stats_view.h"
#include "menu/views/zoom_view.h"
#include "progress/midnight.h"
#include "telemetry/rules/codes.h"

namespace QV {
namespace {

using engine::Ease, engine::Guard, engine::Tween;

constexpr float kDropSeconds = 0.6f, kRiseSeconds = 0.4f, kLockedSeconds = 2;
constexpr int kColoursFrom = 30;  // levels; earlier in the first session they are locked

void Slide_To_Rest(engine::Object& card, float from, float seconds) {
  const float rest = card.position().y;
  card.set_y(from * engine::Screen::canvas().y);
  Tween::MoveLocalY(card, rest, seconds).Ease(Ease::OutCubic);
}

// One of a kind at a time, from above or from below.
template <class View>
void Open(float from, float seconds) {
  if (engine::FindAny<View>()) return;
  const Ref<engine::Object> made = View::Make();
  if (const auto view = made ? made->template find_in_children<View>(true) : Ref<View>())
    Slide_To_Rest(*view->card_view, from, seconds);
}
template <class View>
void Drop_In() {
  Open<View>(2, kDropSeconds);
}
template <class View>
void Rise() {
  Open<View>(-2, kRiseSeconds);
}

void Count(std::string_view feature) {
  Guard("MenuManager.More_Menu_Count", [&] {
    const std::string key = Policy::MoreMenu::PrefKey(feature);
    ZSecurePrefs::SetInt(key, Policy::MoreMenu::Increment(ZSecurePrefs::GetInt(key)));
    ZSecurePrefs::Save();
  });
}

void Mark_Open(const char* key) {
  ZSecurePrefs::SetString(key, "true");
  ZSecurePrefs::Save();
}

}  // namespace

// --- the list

void MenuManager::More_Open_Daily() {
  Count("daily");
  Start_Daily_Challenge();
}

void MenuManager::More_Open_Streak() {
  Count("calendar");
  Guard("MenuManager.More_Open_Streak", [this] {
    qvP->Menu_Tap();
    qvP->qv_alert_view_manager->Show_Calendar_View();
    Reset_Idle_Time();
  });
}

void MenuManager::More_Open_Stats() {
  Count("stats");
  View_Stats();
}

void MenuManager::More_Open_Leaders() {
  Count("leaders");
  Leaders_Pressed();
}

void MenuManager::More_Open_Rate() {
  Count("rate");
  Rate_Pressed();
}

void MenuManager::More_Open_Share() {
  Count("share");
  Share_Pressed();
}

// --- the cards

void MenuManager::Answer_Opener(std::string_view event) {
  Check_QVP();
  qvP->Menu_Tap();
  Log_Event(event);
  Reset_Idle_Time();
}

void MenuManager::About_Pressed() {
  Answer_Opener("about_pressed");
  Rise<QVAboutView>();
}

void MenuManager::Help_Pressed() {
  Answer_Opener("help_pressed");
  Rise<QVHelpView>();
}

void MenuManager::Reminders_Pressed() {
  Answer_Opener("reminders_pressed");
  Rise<QVRemindersPicker>();
}

void MenuManager::View_Stats() {
  Set_Nav_Visible(stats_notif_badge, false);
  Answer_Opener("stats_pressed");
  Drop_In<QVStatsView>();
}

void MenuManager::Show_Custom_Colors_View() {
  const bool locked = qvP->first_session && qvP->current_level < kColoursFrom &&
                      !ZSecurePrefs::HasKey("promo_custom_color_shown") && !QVMidnight::On(qvP);
  Answer_Opener("custom_colors_pressed");
  if (locked) return qvP->qv_alert_view_manager->Show_Toast("Play More to Unlock\nCustom Colors!", kLockedSeconds);
  Mark_Open("promo_custom_color_shown");
  Drop_In<QVColorView>();
}

void MenuManager::Show_Zoom() {
  const bool locked = !ZSecurePrefs::HasKey("promo_custom_zoom_shown") && qvP->first_session &&
                      qvP->installed_on_new_build && !QVMidnight::On(qvP);
  Answer_Opener("zoom_pressed");
  if (locked) return qvP->qv_alert_view_manager->Show_Toast("Play More to Unlock\nCustom Zoom!", kLockedSeconds);
  Mark_Open("promo_custom_zoom_shown");
  Drop_In<QVZoomView>();
}

void MenuManager::Open_Replay_Picker() {
  Guard("MenuManager.Open_Replay_Picker", [this] {
    if (engine::FindAny<QVLevelPicker>()) return;
    Log_Event("replay_pressed");
    Open_Replay_Level_Picker();
    Reset_Idle_Time();
  });
}

void MenuManager::Open_Replay_Level_Picker() { Rise<QVLevelPicker>(); }
void MenuManager::Open_Promo_Card() { Rise<QVPromoView>(); }

// --- once a day: how long this player has been with the game

void MenuManager::Log_Usage_Data() {
  Logged("Log_Usage_Data", [this] {
    const auto now = engine::Clock::Local();
    const auto key = [](Policy::DateTime day) { return "log_user_data_" + Policy::DateStamps::Day(day); };
    if (ZSecurePrefs::HasKey(key(now))) return;
    ZSecurePrefs::SetString(key(now), "logged");
    ZSecurePrefs::DeleteKey(key(now.AddDays(-1)));
    ZSecurePrefs::Save();
    for (const int days : {1, 3, 7, 10, 14, 21, 30, 60, 90, 120, 180})
      if (qvP->Stored_Days_Since_Install() <= days) return Log_Event("jj_" + Policy::Text(days) + "_day_user");
  });
}

}  // namespace QV
