#include "menu/views/help_view.h"

#include <sstream>

#include "base/numbers.h"
#include "core/alert_view_manager.h"
#include "core/build_settings.h"
#include "core/card.h"
#include "core/icons.h"
#include "core/links.h"
#include "core/main_thread_dispatcher.h"
#include "core/preferences.h"
#include "core/versioning.h"
#include "engine/deferred.h"
#include "engine/device.h"
#include "platform/ads.h"
#include "platform/device.h"
#include "platform/games.h"
#include "platform/services.h"
#include "remote/firebase_manager.h"
#include "social/google_play_services.h"

namespace QV {
namespace {

using engine::Align, engine::Vec2;
using Ink = Widgets::Ink;

constexpr float kTopicWide = 956, kTopicHigh = 124, kTopicIcon = 72, kTopicWordsIn = 100, kArrow = 48;
constexpr const char* kRestoring = "fetch_gc_score";

std::string Mail_Link(const QVPreferences& state) {
  const auto& phone = *platform::Services::Get().device;
  std::ostringstream body, link;
  body << "DEVICE INFO:\n\nPlatform: Android\nType: Handheld\nModel: " << engine::Device::Get().model
       << "\nOS: " << phone.System() << "\njj 2 v" << state.qv_versioning->version << "\nLevel " << state.current_level
       << "\n\n\nHello jj 2 team,\n\n";
  link << "mailto:" << Build::kSupportMail << "?subject=" << Escape_Url("jj 2 - In-app Help Request")
       << "&body=" << Escape_Url(body.str());
  return link.str();
}

}  // namespace

Ref<engine::Object> QVHelpView::Make() {
  return Make_Card_View<QVHelpView>("Help_View", 0, [](QVHelpView& view, Card& card) {
    view.Check_QVP();
    const auto& phone = platform::Services::Get();
    const struct {
      std::string_view icon, words;
      void (QVHelpView::*act)();
      bool shown;
    } rows[] = {
        {"scores", "Restore Progress", &QVHelpView::Restore_Scores, phone.games->Exists()},
        {"lock", "Terms & Privacy", &QVHelpView::Terms_Pressed, true},
        {"settings", "Privacy Options", &QVHelpView::Privacy_Options_Pressed, phone.ads->PrivacyOptionsRequired()},
        {"replay", "Reset jj 2", &QVHelpView::Reset_App, true}};
    int shown = 0;
    for (const auto& row : rows) shown += row.shown;
    card.Title("Help");
    engine::Object& list = card.Picture("Rows", {kTopicWide, kTopicHigh * static_cast<float>(shown)});
    list.add<engine::List>();
    for (const auto& row : rows) {
      if (!row.shown) continue;
      engine::Object& line = card.on().Under(list).Box(row.words, {}, {kTopicWide, kTopicHigh});
      const Widgets on = card.on().Under(line);
      on.Picture("Icon", Icon(row.icon), {(kTopicIcon - kTopicWide) / 2, 0}, {kTopicIcon, kTopicIcon}, Ink::Ink);
      on.Words("Label", row.words, {kTopicWordsIn - kTopicWide / 2, 0}, Theme::Type::Row).style.align = Align::Left;
      on.Picture("Arrow", Icon("next"), {(kTopicWide - kArrow) / 2, 0}, {kArrow, kArrow}, Ink::Ink);
      if (--shown > 0)
        on.Plate("Line", {kTopicWordsIn / 2, -kTopicHigh / 2}, {kTopicWide - kTopicWordsIn, 2}, Ink::Ink,
                 Theme::kHairline, 0);
      on.Press(line, [&view, act = row.act] { (view.*act)(); }).costs = true;
    }
    card.Blue("Write", "Write to Us", [&view] { view.Help_Pressed(); }).costs = true;
    const auto& version = *view.qvP->qv_versioning;
    card.Caption("v: " + version.version + "\nb: " + version.build);
  });
}

void QVHelpView::Help_Pressed() {
  Open_Link(Mail_Link(*qvP));
  Close_View();
}

void QVHelpView::Reset_App() {
  qvP->Menu_Tap();
  qvP->qv_alert_view_manager->Create_Alert_View(AlertKind::Card, "Are you sure?",
                                                "This is a complete jj 2 reset and cannot be undone.", "Proceed",
                                                "reset_confirm_view", "Cancel");
  if (qvP->qv_firebase_manager)
    qvP->qv_firebase_manager->LogFirebaseAnalyticsEvent("reset_app_pressed", "reset_app_pressed");
}

void QVHelpView::Terms_Pressed() {
  qvP->Menu_Tap();
  Open_Link(Build::kTermsPage);
}

void QVHelpView::Privacy_Options_Pressed() {
  qvP->Menu_Tap();
  platform::Services::Get().ads->ShowPrivacyOptions([](const auto&...) {});
}

// Its end, also without an answer, comes from the games service.
void QVHelpView::Restore_Scores() {
  qvP->Menu_Tap();
  QVAlertViewManager& alerts = *qvP->qv_alert_view_manager;
  alerts.progress_label = "One Moment...";
  alerts.Create_Alert_View(AlertKind::ProgressHud, "", "", "", kRestoring);
  if (qvP->qv_google_play_services) qvP->qv_google_play_services->Get_User_Score();
}

void QVHelpView::Close_View() {
  qvP->Menu_Tap();
  Slide_Out(-2, 0.5f);
}

}  // namespace QV
