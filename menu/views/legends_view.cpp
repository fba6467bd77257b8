#include "menu/views/legends_view.h"

#include "base/numbers.h"
#include "core/card.h"
#include "core/preferences.h"
#include "engine/guard.h"
#include "menu/menu_manager.h"
#include "menu/play.h"
#include "policy/rules/retention_policies.h"
#include "progress/daily_challenge_state.h"
#include "progress/phoenix.h"
#include "progress/rules/engagement.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using engine::Vec2, Policy::LegendArchive, Policy::Text;
using Ink = Widgets::Ink;

constexpr int kDays = 7, kInRow = 3, kRows = (kDays + kInRow - 1) / kInRow;
constexpr Vec2 kChip{264, 132};
constexpr float kChipsApart = 24, kDayUp = 30, kLevelDown = 18;
constexpr Vec2 kChipsRoom{kInRow * (kChip.x + kChipsApart) - kChipsApart, kRows*(kChip.y + kChipsApart) - kChipsApart};

Vec2 Place(int chip) {
  const int row = chip / kInRow, in_row = std::min(kInRow, kDays - row * kInRow);
  return {(static_cast<float>(chip % kInRow) - static_cast<float>(in_row - 1) / 2) * (kChip.x + kChipsApart),
          (static_cast<float>(kRows - 1) / 2 - static_cast<float>(row)) * (kChip.y + kChipsApart)};
}

void Add_Chips(QVLegendsView& view, const Widgets& archive) {
  const int today = QVDailyChallengeState::TodayUtcDay();
  const int pool = Policy::OrShipped(QVPolicyBridge::StreakFor(view.qvP)).daily_pool_max;
  for (int ago = 1; ago <= kDays; ++ago) {
    const int level = LegendArchive::LevelForPastDay(today - ago, today, pool);
    if (level < 1) continue;
    engine::Object& chip = archive.Plate("Archive_Chip_" + Text(ago), Place(ago - 1), kChip, Ink::Blue).object();
    const Widgets on = archive.Under(chip);
    on.Words("Day", ago == 1 ? "YESTERDAY" : "-" + Text(ago) + " DAYS", {0, kDayUp}, Theme::Type::SmallCapitals,
             Ink::White);
    on.Words("Level", "LEVEL " + Text(QVPhoenix::Shown_Level(view.qvP, level)), {0, -kLevelDown}, Theme::Type::Row,
             Ink::White);
    archive.Press(chip, [&view, level] { view.Play_Archive(level); });
  }
}

}  // namespace

bool QVLegendsView::Offered(const Ref<QVPreferences>& state) {
  return LegendArchive::ShouldShow(QVPolicyBridge::LegendFor(state));
}

Ref<engine::Object> QVLegendsView::Make() {
  return Make_Card_View<QVLegendsView>("Legends_View", 40, [](QVLegendsView& view, Card& card) {
    view.Check_QVP();
    card.Title("Daily Archive");
    card.Small_Caption("PAST DAILIES: TAP TO REPLAY");
    Add_Chips(view, card.on().Under(card.Picture("Archive", kChipsRoom)));
    if (view.qvP->qv_firebase_manager)
      view.qvP->qv_firebase_manager->LogFirebaseAnalyticsEvent("legend_archive_shown", "legend_archive_shown");
  });
}

void QVLegendsView::Play_Archive(int level) {
  engine::Guard("QVLegendsView.Play_Archive", [&] {
    if (!Tap_Counts()) return;
    qvP->Menu_Tap();
    if (qvP->qv_firebase_manager)
      qvP->qv_firebase_manager->LogFirebaseAnalyticsEventValue("legend_archive_played", "level", level);
    const auto menu = engine::FindAny<MenuManager>();
    if (!menu) return;
    parent_view->Destroy();
    menu->play->Start_Victory_Lap(level);
  });
}

}  // namespace QV
