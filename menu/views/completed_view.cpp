#include "menu/views/completed_view.h"

#include <utility>

#include "core/card.h"
#include "core/preferences.h"
#include "engine/deferred.h"
#include "menu/menu_manager.h"
#include "menu/replay.h"
#include "menu/rules/completion.h"
#include "progress/new_levels.h"
#include "progress/phoenix.h"

namespace QV {
namespace {

constexpr float kLastMedal = 320;

}  // namespace

Ref<engine::Object> QVCompletedView::Make() {
  return Make_Card_View<QVCompletedView>("Completed_View", 0, [](QVCompletedView& view, Card& card) {
    view.card = card;
    card.Title("You finished jj 2!");
    engine::Object& medal = card.Picture("Medal", {kLastMedal, kLastMedal});
    view.medal = medal;
    view.medal_image =
        card.on().Under(medal).Picture("Picture", nullptr, {}, {kLastMedal, kLastMedal}, Widgets::Ink::White);
    view.descr = card.Words("");
    view.descr->colour.a = 1;  // the first line stands out
    card.Blue("Replay", "Replay a Level", [&view] { view.Replay_Pressed(); });
    auto& hardest = card.Pill(
        "Replay_Level", "", [&view] { view.Replay_Level_Pressed(); }, 460);
    view.replay_level_button = hardest.object();
    view.replay_level_label = hardest.object().find_in_children<engine::Text>();
    card.Choice("Done", "Done", [&view] { view.Close_View(); });
  });
}

void QVCompletedView::Setup(const Road& road) {
  using Policy::Completion;
  Check_QVP();
  Once("Seen", kSeen, [this] { Note_Completion_Told(qvP); });
  hardest_level = Completion::HardestLinkLevel(road.hardest_level, road.last_level);
  const int shown = QVPhoenix::Shown_Level(qvP, road.hardest_level);
  descr->set_text(Completion::Body(QVPhoenix::Shown_Level(qvP, road.last_level), road.medal_name, road.dots_landed,
                                   road.first_try_passes, shown, road.hardest_tries));
  medal_image->picture = road.medal_picture;
  medal->set_active(static_cast<bool>(road.medal_picture));
  replay_level_button->set_active(hardest_level > 0);
  replay_level_label->set_text(Completion::ReplayLevelLabel(shown));
  card->Arrange();
}

void QVCompletedView::Replay_Pressed() {
  Close_Then([menu = qvP->menu_manager] {
    if (menu) menu->replay->Open_Replay_Picker();
  });
}

void QVCompletedView::Replay_Level_Pressed() {
  Close_Then([menu = qvP->menu_manager, level = hardest_level] {
    if (menu) menu->replay->Begin_Replay(level);
  });
}

void QVCompletedView::Close_Then(std::function<void()> then) {
  if (!Tap_Counts() || std::exchange(closing, true)) return;
  qvP->Menu_Tap();
  Give_Way_To(std::move(then));
}

}  // namespace QV
