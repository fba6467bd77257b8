// What opens from the settings: the list of shortcuts, and the cards behind the toggles.
#include "core/alert_view_manager.h"
#include "core/preferences.h"
#include "core/widgets.h"
#include "engine/deferred.h"
#include "engine/engine.h"
#include "journal/journey_funnel.h"
#include "menu/buttons.h"
#include "menu/daily_entry.h"
#include "menu/menu_manager.h"
#include "menu/settings.h"
#include "menu/social_buttons.h"
#include "menu/views/about_view.h"
#include "menu/views/color_view.h"
#include "menu/views/help_view.h"
#include "menu/views/house_apps_row.h"
#include "menu/views/reminders_picker.h"
#include "menu/views/stats_view.h"
#include "menu/views/zoom_view.h"
#include "progress/midnight.h"
#include "progress/rules/midnight.h"
#include "remote/policy_bridge.h"
#include "social/own_promos.h"

namespace QV {
namespace {

using engine::Guard, Policy::MidnightThunder;

constexpr float kLockedSeconds = 2;
constexpr int kColoursFrom = 30;  // levels; earlier in the first session they are locked

}  // namespace

// --- the list

void MenuSettings::More_Open_Daily() {
  // The shortcuts here are noted in the funnel before they act, so the tap is on record whatever
  // the target then does.
  QVJourneyFunnel::Shortcut_Tapped("daily");
  menu->daily->Start_Daily_Challenge();
}

// Opens its view itself instead of calling another method of the menu, so it has to answer the tap
// and restart the idle time too.
void MenuSettings::More_Open_Streak() {
  QVJourneyFunnel::Shortcut_Tapped("calendar");
  Guard("MenuManager.More_Open_Streak", [this] {
    qvP->Menu_Tap();
    qvP->qv_alert_view_manager->Show_Calendar_View();
    Reset_Idle_Time();
  });
}

void MenuSettings::More_Open_Stats() {
  QVJourneyFunnel::Shortcut_Tapped("stats");
  View_Stats();
}

void MenuSettings::More_Open_Leaders() {
  QVJourneyFunnel::Shortcut_Tapped("leaders");
  menu->social->Leaders_Pressed();
}

void MenuSettings::More_Open_Rate() {
  QVJourneyFunnel::Shortcut_Tapped("rate");
  menu->social->Rate_Pressed();
}

void MenuSettings::More_Open_Share() {
  QVJourneyFunnel::Shortcut_Tapped("share");
  menu->social->Share_Pressed();
}

// --- the cards

void MenuSettings::About_Pressed() {
  Answer_Opener("about_pressed");
  Open_Card_Once<QVAboutView>(true);
}

void MenuSettings::Help_Pressed() {
  Answer_Opener("help_pressed");
  Open_Card_Once<QVHelpView>(true);
}

void MenuSettings::Reminders_Pressed() {
  Answer_Opener("reminders_pressed");
  Open_Card_Once<QVRemindersPicker>(true);
}

void MenuSettings::View_Stats() {
  // The badge goes out here, so both ways in, the header's disc and the shortcut in the list,
  // clear it.
  Set_Nav_Visible(menu->buttons->stats_notif_badge, false);
  Answer_Opener("stats_pressed");
  Open_Card_Once<QVStatsView>();
}

void MenuSettings::Show_Custom_Colors_View() {
  // Locked only while all four hold: at level 29 of the first session the card stays shut, at 30
  // it opens. An earlier unlock or midnight opens it at any level.
  const bool locked =
      qvP->first_session && qvP->current_level < kColoursFrom && !QVPromos::Unlocked("colors") && !QVMidnight::On(qvP);
  // Comes before the lock is acted on, so a tap that earns only the toast is answered as well.
  Answer_Opener("custom_colors_pressed");
  if (locked) return qvP->qv_alert_view_manager->Show_Toast("Play More to Unlock\nCustom Colors!", kLockedSeconds);
  // Noted on opening, so that the Unlocked test above lets the player in from then on.
  QVPromos::Unlock("colors");
  Open_Card_Once<QVColorView>();
}

void MenuSettings::Show_Zoom() {
  // Unlike the colours, no level counts here; installed_on_new_build stands in its place.
  const bool locked =
      !QVPromos::Unlocked("zoom") && qvP->first_session && qvP->installed_on_new_build && !QVMidnight::On(qvP);
  Answer_Opener("zoom_pressed");
  if (locked) return qvP->qv_alert_view_manager->Show_Toast("Play More to Unlock\nCustom Zoom!", kLockedSeconds);
  QVPromos::Unlock("zoom");
  Open_Card_Once<QVZoomView>();
}

// --- which rows there are

void MenuSettings::Apply_Midnight_More_Menu() {
  Guard("MenuManager.Apply_Midnight_More_Menu", [this] {
    const bool midnight = QVMidnight::On(qvP);
    // A row has to pass two tests: it must lead somewhere, and while midnight is on its feature
    // must also be among those MoreMenuShows allows. Without midnight the first alone decides.
    const std::pair<std::string_view, const Part&> rows[] = {
        {"leaders", more_leaders_button}, {"rate", more_rate_button}, {"share", more_share_button}};
    for (const auto& [feature, row] : rows)
      Set_Nav_Visible(row,
                      !MenuButtons::Leads_Nowhere(feature) && (!midnight || MidnightThunder::MoreMenuShows(feature)));
    // The section is made late, by House_Apps_Row_Sync, and may not exist yet.
    if (house_apps_row) Set_Nav_Visible(house_apps_row->object(), !midnight);
  });
}

// Our other apps stand at the end of the settings' list, over its foot.
void MenuSettings::House_Apps_Row_Sync() {
  Guard("MenuManager.House_Apps_Row_Sync", [this] {
    const auto* core = QVPolicyBridge::CoreFor<Policy::HouseAppsCore>(qvP);
    // A section already made ends the call, so there is never a second one. If midnight or RowDue
    // held it back, a later call can still build it.
    if (house_apps_row || QVMidnight::On(qvP) ||
        !Policy::HouseApps::RowDue(core, qvP->total_play_dates, qvP->current_level))
      return;
    engine::Object& list = *more_menu->find<engine::ScrollView>()->content;
    house_apps_row = QVHouseAppsRow::Build_Section(qvP, Widgets(list, *menu->qv_light_dark_mode_controller), core);
    // The new section lands at the end of the list, after the foot that holds the about button;
    // moving the foot makes it last again.
    about_button->parent()->ToFront();
  });
}

}  // namespace QV
