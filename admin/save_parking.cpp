#include <stdexcept>

#include "admin/admin_testing_view.h"
#include "admin/journey_keys.h"
#include "ads/advertising_manager.h"
#include "ads/house_ads.h"
#include "ads/rules/house_ads.h"
#include "base/numbers.h"
#include "core/alert_view_manager.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/secure_prefs.h"
#include "engine/app.h"
#include "engine/store.h"
#include "menu/buttons.h"
#include "menu/menu_manager.h"
#include "progress/journey_day_state.h"
#include "progress/jump_ahead.h"
#include "progress/midnight.h"
#include "progress/phoenix.h"
#include "progress/sticky_monkey.h"
#include "remote/experiment_arms.h"

namespace QV {
namespace {

using Keys = std::vector<std::string>;

constexpr char RecSep = '\x1E', UnitSep = '\x1F';  // after each record, and between its key and value
constexpr float kQuitAfter = 0.6f;
constexpr const char* kForced[] = {"force_continue_offer",     "force_rewarded_ads",           "force_app_open_ads",
                                   "force_collapsible_banner", "force_collapsible_fixed_size", "force_pass_share",
                                   "force_push_copy"};

std::string Snapshot_Keys(const Keys& keys) {
  std::string parked;
  for (const std::string& key : keys)
    if (ZSecurePrefs::HasKey(key)) parked += key + UnitSep + ZSecurePrefs::GetString(key) + RecSep;
  return parked;
}

void Delete(const Keys& keys) {
  for (const std::string& key : keys) ZSecurePrefs::DeleteKey(key);
}

void Switch_Modes_Off(const Ref<QVPreferences>& state) {
  QVExperiments::Set_Override("");
  QVMidnight::Set_Override("");
  QVPhoenix::Set_Override("");
  QVStickyMonkey::Set_Override("");
  QVHouseAds::Set_Override("");
  QVHouseAds::Set_Creative_Override("");
  for (const auto format : Policy::HouseAds::Formats) QVHouseAds::Set_Promo_Override(format, "");
  QVJumpAhead::Set_Override("");
  Delete({"admin_jump_ahead_test", "admin_jump_ahead_fail_base"});
  if (state) QVJourneyDayState::Set_Stage(state, -1);
  for (const char* key : kForced) ZSecurePrefs::SetInt(key, 0);
  ZSecurePrefs::Save();
  if (state && state->qv_advertising_manager) state->qv_advertising_manager->Refresh_Rewarded_State();
}

}  // namespace

bool QVAdminTestingView::Test_Active() { return !ZSecurePrefs::GetString(BackupKey).empty(); }

// The first scenario of a test parks the player's own save; later ones leave it alone.
void QVAdminTestingView::Snapshot_Real_Save() {
  if (Test_Active()) return;
  const std::string parked = Snapshot_Keys(JourneyKeys());
  ZSecurePrefs::SetString(BackupKey, parked.empty() ? std::string(1, RecSep) : parked);
  if (!Test_Active()) throw std::runtime_error("the save could not be parked");  // and must not be wiped
  ZSecurePrefs::Save();
}

bool QVAdminTestingView::Restore_Real_Save() {
  const std::string parked = ZSecurePrefs::GetString(BackupKey);
  if (parked.empty()) return false;
  Wipe();
  for (const std::string& record : Policy::Split(parked, RecSep))
    if (const auto at = record.find(UnitSep); at != std::string::npos && at > 0)
      ZSecurePrefs::SetString(record.substr(0, at), record.substr(at + 1));
  ZSecurePrefs::DeleteKey(BackupKey);
  ZSecurePrefs::Save();
  return true;
}

void QVAdminTestingView::Wipe() { Delete(JourneyKeys()); }

// The game still runs and would write its own state over what the next launch is to find.
void QVAdminTestingView::Quit_Soon() {
  engine::Store::Get().Save();
  ZSecurePrefs::Resetting = true;
  Once("Quit_Now", kQuitAfter, [] { engine::App::AskToQuit(); });
}

bool QVAdminTestingView::Restore_To_Normal() {
  try {
    const bool restored = Restore_Real_Save();
    Switch_Modes_Off(qvP);  // those of the player's own save too
    if (restored) {
      if (qvP) qvP->Debug("QVAdminTestingView - restored to normal (relaunch)");
      status = "Back to normal: your real save is restored and every mode is off. Closing - reopen for normal play.";
      Quit_Soon();
      return false;
    }
    if (const auto menu = engine::FindAny<MenuManager>()) menu->buttons->Refresh_Minimal_Menu();
    if (qvP && qvP->qv_alert_view_manager)
      qvP->qv_alert_view_manager->Show_Toast("Back to normal - every test mode is off.");
    Close_Panel();
    return true;
  } catch (const std::exception& e) {
    QVReliability::Report("QVAdminTestingView.Restore_To_Normal", e);
    status = std::string("Restore to normal failed: ") + e.what();
    return false;
  }
}

void QVAdminTestingView::Exit_Test_Mode() {
  try {
    if (!Restore_Real_Save()) {
      status = "Nothing to restore — this is already your real save.";
      return;
    }
    if (qvP) qvP->Debug("QVAdminTestingView - real save restored, tester off");
    status = "Your real save is restored. The app is closing - reopen it for normal play.";
    Quit_Soon();
  } catch (const std::exception& e) {
    status = std::string("Restore failed: ") + e.what();
  }
}

}  // namespace QV
