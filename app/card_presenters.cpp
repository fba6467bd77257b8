#include "app/card_presenters.h"

#include "ads/advertising_manager.h"
#include "base/numbers.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "engine/deferred.h"
#include "engine/interface.h"
#include "engine/time.h"
#include "menu/views/announce_view.h"
#include "menu/views/arc_view.h"
#include "menu/views/calendar_view.h"
#include "menu/views/ceremony_view.h"
#include "menu/views/color_view.h"
#include "menu/views/completed_view.h"
#include "menu/views/daily_view.h"
#include "menu/views/discord_view.h"
#include "menu/views/jj_plus_view.h"
#include "menu/views/jump_ahead_view.h"
#include "menu/views/legends_view.h"
#include "menu/views/light_dark_view.h"
#include "menu/views/no_internet_view.h"
#include "menu/views/rate_view.h"
#include "menu/views/reminders_view.h"
#include "menu/views/replay_view.h"
#include "menu/views/soft_prompt_view.h"
#include "menu/views/zoom_view.h"
#include "policy/rules/retention_policies.h"
#include "progress/rules/medals.h"
#include "remote/policy_bridge.h"
#include "social/share_view.h"

namespace QV {
namespace {

using engine::Ease, engine::Guard, engine::Tween;
using Object = Ref<engine::Object>;
using MaybeText = std::optional<std::string>;

constexpr float kSlideSeconds = 0.6f, kPopSeconds = 0.3f;
constexpr float kAnnounceHold = 4, kRewardHold = 1.5f;

void Slide(const Object& card, float rest) {
  if (!card) return;
  card->set_y(2 * engine::Screen::canvas().y);
  Tween::MoveLocalY(card, rest, kSlideSeconds).Ease(Ease::OutCubic);
}

template <class View>
Ref<View> Controller(const Object& view) {
  return view ? view->find_in_children<View>(true) : Ref<View>();
}

float Ease_In_Out_Cubic(float t) { return engine::Eased(Ease::InOutCubic, t); }
float Ease_Out_Cubic(float t) { return engine::Eased(Ease::OutCubic, t); }

engine::Routine ScaleY(Object target, float from, float to, float (*eased)(float)) {
  const engine::Vec3 scale = target->scale();
  for (float elapsed = 0; elapsed < kPopSeconds; co_await engine::NextFrame{}) {
    elapsed += engine::Time::delta();
    target->set_scale({scale.x, engine::Mix(from, to, eased(elapsed / kPopSeconds)), scale.z});
  }
  target->set_scale({scale.x, to, scale.z});
}

// Pops up, stays and goes, by itself.
engine::Routine AnimateCardView(CardView& view, float hold) {
  const Object card = view.card_view;
  card->set_scale({card->scale().x, 0, card->scale().z});
  co_await view.Run(ScaleY(card, 0, 1, Ease_Out_Cubic));
  co_await engine::Seconds{hold};
  co_await view.Run(ScaleY(card, 1, 0, Ease_In_Out_Cubic));
  view.object().Destroy();
}

}  // namespace

template <class View>
Object QVCardPresenters::Make_View(std::string_view presenter, std::string_view what, std::string_view with) {
  qvP->Debug("QVAlertViewManager - " + std::string(presenter) + "(" + std::string(with) + ")");
  const Object view = View::Make();
  if (view)
    engine::ExemptFromCancelAll(view);  // else a collision under it would leave it half-way in
  else
    QVReliability::Report("QVAlertViewManager." + std::string(presenter), std::string(what) + " is unassigned");
  return view;
}

template <class View>
bool QVCardPresenters::Slide_In(std::string_view presenter, std::string_view what) {
  const Object view = Make_View<View>(presenter, what);
  if (const auto controller = Controller<View>(view); controller && controller->card_view)
    Slide(controller->card_view, controller->card_view->position().y);
  return static_cast<bool>(view);
}

template <class View>
Ref<View> QVCardPresenters::Present_Promo_Card(std::string_view presenter, std::string_view what, float rest) {
  const Object view = Make_View<View>(presenter, what);
  Note_Card_Opened(view);
  const auto controller = Controller<View>(view);
  if (controller) Slide(controller->card_view, rest);
  return controller;
}

// --- cards that tell

void QVCardPresenters::Show_Calendar_View() {
  Slide_In<QVCalendarView>("Show_Calendar_View", "calendar_view_template");
}

bool QVCardPresenters::Show_Daily_View() { return Slide_In<QVDailyView>("Show_Daily_View", "daily_view_template"); }

bool QVCardPresenters::Show_Arc_View(bool ignore_remote_flag) {
  const auto* streak = ignore_remote_flag ? nullptr : QVPolicyBridge::StreakFor(qvP);
  if (streak && !streak->arc_screen_enabled) {
    QVTestLog::Line("ARC", "refused why=remote_flag_false");
    return false;
  }
  const bool shown = Slide_In<QVArcView>("Show_Arc_View", "arc_view_template");
  QVTestLog::Line("ARC", shown ? "shown rows_component=True" : "refused why=arc_view_template_unassigned");
  return shown;
}

void QVCardPresenters::Show_Legends_View() { Slide_In<QVLegendsView>("Show_Legends_View", "legends_view_template"); }

void QVCardPresenters::Show_Ceremony_View(int medal_level, bool offer_share, std::string_view line) {
  const Object view =
      Make_View<QVCeremonyView>("Show_Ceremony_View", "ceremony_view_template", Policy::Text(medal_level));
  Note_Card_Opened(view);
  const auto controller = Controller<QVCeremonyView>(view);
  if (!controller) return;
  controller->Setup(medal_level, offer_share, line);
  Slide(controller->card_view, controller->card_view->position().y);
}

bool QVCardPresenters::Show_Completed_View() {
  return Guard("QVAlertViewManager.Show_Completed_View", false, [&] {
    if (engine::FindAny<QVCompletedView>()) return true;
    const Object view = Make_View<QVCompletedView>("Show_Completed_View", "completed_view_template");
    const auto controller = Controller<QVCompletedView>(view);
    if (!controller) return false;
    const int level = qvP->last_level, arc = Policy::MedalArc::ArcIndexFor(level);
    const int tries = qvP->most_failed_level_count >= 1 ? qvP->most_failed_level_count + 1 : 0;
    controller->Setup(level, arc < 0 ? "" : Policy::MedalArc::NameFor(level), arc < 0 ? nullptr : qvP->Medal_Image(arc),
                      qvP->dots_landed, qvP->first_try_passes, qvP->most_failed_level, tries);
    Slide(controller->card_view, controller->card_view->position().y);
    return true;
  });
}

// --- cards that ask and offer

void QVCardPresenters::Show_Share_View(int surface, std::optional<Policy::ShareCards::Moment> moment,
                                       MaybeText opener) {
  const auto next = [](int for_surface, auto for_moment, MaybeText for_opener) {
    QVShareView::Next_Surface = for_surface;
    QVShareView::Next_Moment = std::move(for_moment);
    QVShareView::Next_Opener = std::move(for_opener);
  };
  next(surface, std::move(moment), std::move(opener));
  Guard("QVAlertViewManager.Show_Share_View",
        [&] { Present_Promo_Card<QVShareView>("Show_Share_View", "share_view_template", 0); });
  next(4, std::optional<Policy::ShareCards::Moment>(), {});
}

bool QVCardPresenters::Show_Jump_Ahead_View(int from_level, int landing_level, int attempts) {
  const Object card = QVJumpAheadView::Make();
  const auto view = Controller<QVJumpAheadView>(card);
  if (view) view->Show(qvP, from_level, 0, landing_level, attempts);
  return static_cast<bool>(view);
}

Object QVCardPresenters::Make_Soft_Prompt_View() { return QV_Soft_iOS_Prompt_View::Make(); }

void QVCardPresenters::Show_Replay_View() {
  Guard("QVAlertViewManager.Show_Replay_View",
        [&] { Present_Promo_Card<QVReplayView>("Show_Replay_View", "replay_view_template", 80); });
}

void QVCardPresenters::Show_Reminders_View() {
  Present_Promo_Card<QVRemindersView>("Show_Reminders_View", "reminders_view_template", 30);
}

void QVCardPresenters::Show_Jj_Plus_View() {
  Guard("QVAlertViewManager.Show_Jj_Plus_View",
        [&] { Present_Promo_Card<QVJjPlusView>("Show_Jj_Plus_View", "jj_plus_view_template", 18); });
}

void QVCardPresenters::Show_Rate_View() {
  Guard("QVAlertViewManager.Show_Rate_View",
        [&] { Present_Promo_Card<QVRateView>("Show_Rate_View", "rate_view_template", 18); });
}

void QVCardPresenters::Show_Discord_View() {
  Guard("QVAlertViewManager.Show_Discord_View",
        [&] { Present_Promo_Card<QVDiscordView>("Show_Discord_View", "discord_view_template", 18); });
}

void QVCardPresenters::Show_Custom_Color_View(MaybeText title, MaybeText button_title, bool offer_dark_view) {
  const auto view = Present_Promo_Card<QVColorView>("Show_Custom_Color_View", "custom_color_view_template", 50);
  if (!view) return;
  if (title) view->title->set_text(*title);
  if (button_title) view->buttton_title->set_text(*button_title);
  view->offer_light_dark_view = offer_dark_view;
}

void QVCardPresenters::Show_Custom_Zoom_View(MaybeText title, MaybeText button_title) {
  const auto view = Present_Promo_Card<QVZoomView>("Show_Custom_Zoom_View", "custom_zoom_view_template", 18);
  if (!view) return;
  if (title) view->title->set_text(*title);
  if (button_title) view->save_title->set_text(*button_title);
}

// --- so far opened by testers only

void QVCardPresenters::Show_Light_Dark_View() {
  Present_Promo_Card<QVLightDarkView>("Show_Light_Dark_View", "light_dark_view_template", 18);
}

void QVCardPresenters::Show_No_Internet_View() {
  Slide_In<QVNoInternetView>("Show_No_Internet_View", "no_internet_view_template");
}

// --- words that pop up

void QVCardPresenters::Pop(std::string_view words, float hold) {
  const Object view = QV_Announce_View::Make();
  view->Keep();
  const auto controller = Controller<QV_Announce_View>(view);
  controller->Say(words);
  controller->Run(AnimateCardView(*controller, hold));
}

void QVCardPresenters::Show_Announce_View(std::string_view label) {
  try {
    Pop(label, kAnnounceHold);
  } catch (const std::exception& e) {
    qvP->Debug("QVAlertViewManager - Show_Announce_View: " + std::string(e.what()));
  }
}

void QVCardPresenters::Show_Post_Rewarded_Ad_View() {
  try {
    Pop("ENJOY " + Policy::Text(qvP->qv_advertising_manager->Next_Rewarded_Ready()) + " ROUNDS!", kRewardHold);
  } catch (const std::exception& e) {
    qvP->Debug("QVAlertViewManager - Show_Post_Rewarded_Ad_View: " + std::string(e.what()));
  }
}

}  // namespace QV
