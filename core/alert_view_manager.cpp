// The slot, and what stands on the screen now.
#include "core/alert_view_manager.h"

#include <algorithm>

#include "core/alert_view.h"
#include "core/card_view.h"
#include "core/preferences.h"
#include "engine/guard.h"

namespace QV {

void QVAlertViewManager::OnEnable() {
  // The exchange sets the flag and returns its old value, so enabling again adds no second
  // listener that would handle each scene load twice.
  if (std::exchange(listens_, true)) return;
  engine::Scenes::OnLoaded(this, [this](const std::string&) {
    // Toasts still waiting belong to the scene before. The two fields below also go back to their
    // defaults, since their heights described that scene; the new one has to write its own.
    if (enabled()) Clear_Toast_Queue();
    scene_words = {};
    scene_reaches_up = false;
    // Each scene asks for the update card again. If it is still in the slot, the equal name makes
    // Create_Alert_View return early.
    if (update_due) Ask_For_Update();
  });
}

void QVAlertViewManager::Ask_For_Update() {
  // Create_Alert_View returns at once while the flag is up, so it is lowered for this one call.
  // Raised again, it stops every later Create_Alert_View and Destroy_Alert_View, and nothing takes
  // the card's place.
  update_due = false;
  Create_Alert_View(AlertKind::InfoCard, "Update Available!", "Please update to continue playing!", "", "force_update");
  update_due = true;
}

void QVAlertViewManager::Create_Alert_View(AlertKind kind, std::string_view title, std::string_view description,
                                           std::string_view close_text, std::string_view alert_name,
                                           std::string_view secondary_text) {
  qvP->Debug("QVAlertViewManager - Create_Alert_View()");
  if (update_due) return;
  if (alert_view) {
    if (alert_view->object().name() == alert_name) return;
    // A toast or progress overlay goes at once. Any other alert is only told to leave, and may
    // still be on its way out when the new view has the slot.
    if (alert_view->kind == AlertKind::Toast || alert_view->kind == AlertKind::ProgressHud)
      alert_view->object().Destroy();
    else
      alert_view->Leave();
  }
  QVAlertView& view = QVAlertView::Make(kind, alert_name);
  alert_view = view;
  switch (kind) {
    case AlertKind::ProgressHud:
      return view.Enter_Progress(progress_label);
    case AlertKind::Toast:
      progress_label.clear();
      return view.Enter_Toast(description, in_game_hud_delay);
    default:
      return view.Enter_Card(title, description, close_text, secondary_text);
  }
}

void QVAlertViewManager::Destroy_Alert_View(std::string_view alert_name) {
  if (update_due) return;
  try {
    qvP->Debug("QVAlertViewManager - Destroy_Alert_View: " + std::string(alert_name));
    // Another name in the slot, or none, means nothing has to leave, but the queue is still set
    // going for toasts that wait.
    if (!alert_view || alert_view->object().name() != alert_name) return Drain_Toast_Queue_Soon();
    alert_view->Leave();
    Restart_Toast_Drain();
  } catch (const std::exception& e) {
    qvP->Debug("QVAlertViewManager - Destroy_Alert_View: " + std::string(e.what()));
  }
}

// --- what stands there

Ref<QVComponent> QVAlertViewManager::What_Stands() const {
  const auto cards = engine::FindAll<CardView>();
  // The alert counts if no card is open, or if it is neither a live toast nor leaving. A toast
  // over an open card therefore yields the card, and a toast alone yields the toast.
  if (alert_view && (cards.empty() || !(Toast_Live() || alert_view->leaves()))) return alert_view;
  return cards.empty() ? Ref<QVComponent>() : cards.back();
}

// What another alert has pushed out by then, nobody has read.
void QVAlertViewManager::When_Seen(std::function<void()> seen) {
  const Ref<QVComponent> what = What_Stands();
  if (!what) return;
  what->Once("Seen", CardView::kSeen, [what, seen = std::move(seen)] {
    // Asked when the time has come, not when the callback is registered: an alert already leaving
    // then counts as unread. A plain card has no QVAlertView, so its callback runs.
    const auto alert = what->object().find<QVAlertView>();
    if (!alert || !alert->leaves()) engine::Guard("QVAlertViewManager.When_Seen", seen);
  });
}

void QVAlertViewManager::Note_Card_Opened(Ref<engine::Object> card) {
  // An empty reference is ignored, and a card noted twice is kept once.
  if (card && std::find(external_cards.begin(), external_cards.end(), card) == external_cards.end())
    external_cards.push_back(card);
}

void QVAlertViewManager::Note_Card_Closed(Ref<engine::Object> card) { std::erase(external_cards, card); }

bool QVAlertViewManager::External_Card_Showing() {
  // A card destroyed without Note_Card_Closed leaves an empty reference, which would otherwise
  // count as an open card from then on.
  std::erase_if(external_cards, [](const auto& card) { return !card; });
  return !external_cards.empty();
}

bool QVAlertViewManager::Card_Is_Showing() { return alert_view || External_Card_Showing(); }

// An alert on its way out still counts here as long as it holds the slot, whereas Card_Name
// already passes over it.
bool QVAlertViewManager::Modal_Card_Showing() { return (alert_view && !Toast_Live()) || External_Card_Showing(); }

std::string QVAlertViewManager::Card_Name() const {
  if (alert_view && !Toast_Live() && !alert_view->leaves()) return alert_view->object().name();
  const auto views = engine::FindAll<CardView>();
  return views.empty() ? "" : views.back()->object().name();
}

float QVAlertViewManager::Card_Scrim() const {
  // QVAlertView::Make switches the background on only for the two card kinds, so toasts and
  // progress overlays give 0.
  return alert_view && alert_view->background->active() ? alert_view->scrim_group->alpha : 0;
}

std::string QVAlertViewManager::Toast_Text() const { return Toast_Live() ? alert_view->in_game_hud_label->text() : ""; }

}  // namespace QV
