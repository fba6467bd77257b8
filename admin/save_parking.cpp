#include <algorithm>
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
#include "core/testers.h"
#include "engine/app.h"
#include "engine/deferred.h"
#include "engine/interface.h"
#include "engine/object.h"
#include "engine/store.h"
#include "menu/buttons.h"
#include "menu/menu_manager.h"
#include "progress/journey_day_state.h"
#include "progress/jump_ahead.h"
#include "progress/midnight.h"
#include "progress/phoenix.h"
#include "progress/sticky_monkey.h"
#include "remote/experiment_arms.h"
#include "social/share_phrases.h"

namespace QV {
namespace {

using Keys = std::vector<std::string>;

constexpr char RecSep = '\x1E', UnitSep = '\x1F';  // after each record, and between its key and value
constexpr float kQuitAfter = 0.6f;                 // seconds, to read what the panel says
constexpr const char* kForced[] = {"force_continue_offer",     "force_rewarded_ads",           "force_app_open_ads",
                                   "force_collapsible_banner", "force_collapsible_fixed_size", "force_pass_share",
                                   "force_tenure_share",       "force_share_card_design",      "force_push_copy"};

std::string Snapshot_Keys(const Keys& keys) {
  std::string parked;
  for (const std::string& key : keys)
    if (ZSecurePrefs::HasKey(key)) parked += key + UnitSep + ZSecurePrefs::GetString(key) + RecSep;
  return parked;
}

void Delete(const Keys& keys) {
  for (const std::string& key : keys) ZSecurePrefs::DeleteKey(key);
}

// Choices that only change what is seen. What comes of the others while one plays isn't the player's own.
constexpr std::string_view kSeen[] = {"admin_experience_override", "admin_house_ads",         "admin_journey_day",
                                      "admin_exp_journey_point",   "force_share_card_design", "force_push_copy",
                                      "force_collapsible"};

bool Testers_Own(std::string_view key) {
  if (!key.starts_with("admin_") && !key.starts_with("force_")) return false;
  const std::string value = ZSecurePrefs::GetString(key);
  const bool in_force = value == "on" || value == "1";
  return !in_force || std::ranges::any_of(kSeen, [&](auto seen) { return key.starts_with(seen); });
}

// What the player has, and what would reach it from now on.
std::string Snapshot_Player() {
  Keys keys = JourneyKeys();
  std::erase_if(keys, Testers_Own);
  return Snapshot_Keys(keys);
}

// In the store alone: the game that runs is not told.
void Forget_Modes() {
  for (const auto key : ModeKeys()) ZSecurePrefs::DeleteKey(key);
  Delete({"admin_jump_ahead_test", "admin_jump_ahead_fail_base", "admin_journey_day"});
  for (const char* key : kForced) ZSecurePrefs::SetInt(key, 0);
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
  QVSharePhrases::Admin_Auto();
  if (state) QVJourneyDayState::Set_Stage(state, -1);
  Forget_Modes();
  ZSecurePrefs::Save();
  if (state && state->qv_advertising_manager) state->qv_advertising_manager->Refresh_Rewarded_State();
}

}  // namespace

bool QVAdminTestingView::Test_Active() { return !QVTesters::kBackup.Get().empty(); }

// The first change of a test parks the player's own save as it was; later ones leave it alone.
void QVAdminTestingView::Parking(const std::function<void()>& act) {
  if (Test_Active()) return act();
  const std::string before = Snapshot_Keys(ParkedKeys()), player = Snapshot_Player();
  act();
  if (!Test_Active() && !ZSecurePrefs::Resetting && Snapshot_Player() != player) Park(before);
}

void QVAdminTestingView::Snapshot_Real_Save() {
  if (!Test_Active()) Park(Snapshot_Keys(ParkedKeys()));
}

void QVAdminTestingView::Park(const std::string& parked) {
  QVTesters::kBackup.Set(parked.empty() ? std::string(1, RecSep) : parked);
  if (!Test_Active()) throw std::runtime_error("the save could not be parked");  // and must not be wiped
  ZSecurePrefs::Save();
}

bool QVAdminTestingView::Restore_Real_Save() {
  const std::string parked = QVTesters::kBackup.Get();
  if (parked.empty()) return false;
  const auto records = Policy::Split(parked, RecSep);
  const auto lent = [](const std::string& record) { return IsLent(record.substr(0, record.find(UnitSep))); };
  Delete(std::ranges::any_of(records, lent) ? ParkedKeys() : JourneyKeys());  // earlier builds parked no settings
  for (const std::string& record : records)
    if (const auto at = record.find(UnitSep); at != std::string::npos && at > 0)
      ZSecurePrefs::SetString(record.substr(0, at), record.substr(at + 1));
  QVTesters::kBackup.Forget();
  ZSecurePrefs::Save();
  return true;
}

void QVAdminTestingView::Wipe() { Delete(JourneyKeys()); }

// The game still runs and would write its own state over what the next launch is to find. Whatever happens to the
// panel, or to the scene, it ends.
void QVAdminTestingView::Quit_Soon() {
  engine::Store::Get().Save();
  ZSecurePrefs::Resetting = true;
  object().add<engine::Group>().interactable = false;  // a further press could change nothing any more
  engine::Object& quit = engine::Object::Make("Quit");
  quit.Keep();
  engine::ExemptFromCancelAll(quit);
  engine::After(quit, kQuitAfter, [] { engine::App::AskToQuit(); });
}

bool QVAdminTestingView::Restore_To_Normal() {
  try {
    Switch_Modes_Off(qvP);  // before the save is back: the game writes what it makes of it
    if (Restore_Real_Save()) {
      Forget_Modes();  // the player's own too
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
