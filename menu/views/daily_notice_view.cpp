#include "menu/views/daily_notice_view.h"

#include <utility>

#include "base/numbers.h"
#include "core/alert_view_manager.h"
#include "core/card.h"
#include "core/preferences.h"
#include "engine/deferred.h"
#include "menu/daily_entry.h"
#include "menu/menu_manager.h"
#include "remote/firebase_manager.h"

namespace QV {
namespace {

constexpr engine::Vec2 kSheet{300, 206};
constexpr float kNoticeFrom = 1.5f, kNoticeIn = 0.45f, kNoticeTo = -1.6f, kNoticeOut = 0.5f;  // heights of the screen

// A sheet of days, one of them reached.
void Add_Sheet(const Widgets& on) {
  constexpr int kToday = 8, kDays = 15;
  constexpr float kApart = 54, kDay = 32, kReached = 56, kToCome = 0.35f;
  auto& sheet = on.Plate("Hero_Daily", {}, kSheet, Widgets::Ink::White, 1, 48);
  sheet.colour = Theme::kPaper;
  for (int i = 0; i < kDays; ++i) {
    const float size = i == kToday ? kReached : kDay;
    on.Under(sheet.object())
        .Plate("Day", {kApart * static_cast<float>(i % 5 - 2), kApart * static_cast<float>(1 - i / 5)}, {size, size},
               Widgets::Ink::Blue, i > kToday ? kToCome : 1);
  }
}

}  // namespace

Ref<engine::Object> QVDailyNoticeView::Make() {
  return Make_Card_View<QVDailyNoticeView>("Daily_Notice_View", 0, [](QVDailyNoticeView& view, Card& card) {
    card.Title("Try Today's Daily?");
    Add_Sheet(card.on().Under(card.Picture("Sheet", kSheet)));
    card.Words("Everyone gets the same level today.\nYour own level stays right where it is.");
    card.Blue("Play", "View Dailies", [&view] { view.Play_Pressed(); });
    card.Choice("Later", "Not now", [&view] { view.Close_View(); });
  });
}

void QVDailyNoticeView::OnEnable() {
  Hold_Others_Back();
  Slide_In(kNoticeFrom, kNoticeIn, engine::Ease::OutBack);
}

void QVDailyNoticeView::Play_Pressed() {
  if (std::exchange(closing, true)) return;
  qvP->Menu_Tap();
  if (qvP->qv_firebase_manager)
    qvP->qv_firebase_manager->LogFirebaseAnalyticsEventPair("stuck_route_taken", "destination", "daily", "level",
                                                            Policy::Text(qvP->current_level));
  parent_view->Destroy();
  if (qvP->qv_alert_view_manager && qvP->qv_alert_view_manager->Show_Daily_View()) return;
  if (const auto menu = engine::FindAny<MenuManager>()) menu->daily->Enter_Daily_Mode();
}

void QVDailyNoticeView::Close_View() {
  if (std::exchange(closing, true)) return;
  qvP->Menu_Tap();
  Slide_Out(kNoticeTo, kNoticeOut);
}

}  // namespace QV
