#include "core/alert_view_manager.h"

// No alert, toast or card is drawn yet: every request finds nothing to show.
namespace QV {

using Text = std::string_view;
using MaybeText = std::optional<std::string>;

void QVAlertViewManager::Create_Alert_View(AlertKind, Text, Text, Text, Text, Text) {}
void QVAlertViewManager::Destroy_Alert_View(Text) {}
void QVAlertViewManager::Show_Toast(Text) {}
void QVAlertViewManager::Show_Toast(Text, float) {}
std::vector<std::string> QVAlertViewManager::Pending_Toast_Messages() const { return {}; }

void QVAlertViewManager::Show_Calendar_View() {}
bool QVAlertViewManager::Show_Daily_View() { return false; }
bool QVAlertViewManager::Show_Arc_View(bool) { return false; }
void QVAlertViewManager::Show_Ceremony_View(int, bool, Text) {}
bool QVAlertViewManager::Show_Completed_View() { return false; }
void QVAlertViewManager::Show_Share_View(int, std::optional<Policy::ShareCards::Moment>, MaybeText) {}
void QVAlertViewManager::Show_Replay_View() {}
void QVAlertViewManager::Show_Reminders_View() {}
void QVAlertViewManager::Show_Jj_Plus_View() {}
void QVAlertViewManager::Show_Rate_View() {}
void QVAlertViewManager::Show_Discord_View() {}
void QVAlertViewManager::Show_Custom_Color_View(MaybeText, MaybeText, bool) {}
void QVAlertViewManager::Show_Custom_Zoom_View(MaybeText, MaybeText) {}
void QVAlertViewManager::Show_Announce_View(Text) {}
void QVAlertViewManager::Show_Post_Rewarded_Ad_View() {}
void QVAlertViewManager::Reload_Game_View() {}

void QVAlertViewManager::Note_Card_Opened(Ref<engine::Object>) {}
void QVAlertViewManager::Note_Card_Closed(Ref<engine::Object>) {}
bool QVAlertViewManager::External_Card_Showing() { return false; }
bool QVAlertViewManager::Card_Is_Showing() { return false; }
bool QVAlertViewManager::Modal_Card_Showing() { return false; }

std::string QVAlertViewManager::Card_Name() const { return ""; }
std::string QVAlertViewManager::Toast_Text() const { return ""; }

}  // namespace QV
