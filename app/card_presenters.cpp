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
Ref<View> QVCardPresenters::Open(std::string_view presenter) {
  qvP->Debug("QVAlertViewManager - " + std::string(presenter));
  return Open_Card<View>();
}

template <class View>
Ref<View> QVCardPresenters::Open_Modal(std::string_view presenter) {
  const Ref<View> view = Open<View>(presenter);
  view->Hold_Others_Back();
  return view;
}

// --- cards that tell

void QVCardPresenters::Show_Calendar_View() { Open<QVCalendarView>("Show_Calendar_View"); }

bool QVCardPresenters::Show_Daily_View() { return bool{Open<QVDailyView>("Show_Daily_View")}; }

bool QVCardPresenters::Show_Arc_View(bool ignore_remote_flag) {
  const auto* streak = ignore_remote_flag ? nullptr : QVPolicyBridge::StreakFor(qvP);
  if (streak && !streak->arc_screen_enabled) {
    QVTestLog::Line("ARC", "refused why=remote_flag_false");
    return false;
  }
  Open<QVArcView>("Show_Arc_View");
  QVTestLog::Line("ARC", "shown rows_component=True");
  return true;
}

void QVCardPresenters::Show_Legends_View() { Open<QVLegendsView>("Show_Legends_View"); }

void QVCardPresenters::Show_Ceremony_View(int medal_level, bool offer_share, std::string_view line) {
  Open_Modal<QVCeremonyView>("Show_Ceremony_View")->Setup(medal_level, offer_share, line);
}

bool QVCardPresenters::Show_Completed_View() {
  return Guard("QVAlertViewManager.Show_Completed_View", false, [&] {
    if (engine::FindAny<QVCompletedView>()) return true;
    const int level = qvP->last_level, arc = Policy::MedalArc::ArcIndexFor(level);
    const int tries = qvP->most_failed_level_count >= 1 ? qvP->most_failed_level_count + 1 : 0;
    Open<QVCompletedView>("Show_Completed_View")
        ->Setup({.last_level = level,
                 .medal_name = arc < 0 ? "" : Policy::MedalArc::NameFor(level),
                 .medal_picture = arc < 0 ? nullptr : qvP->Medal_Image(arc),
                 .dots_landed = qvP->dots_landed,
                 .first_try_passes = qvP->first_try_passes,
                 .hardest_level = qvP->most_failed_level,
                 .hardest_tries = tries});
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
  Guard("QVAlertViewManager.Show_Share_View", [&] { Open_Modal<QVShareView>("Show_Share_View"); });
  next(4, std::optional<Policy::ShareCards::Moment>(), {});
}

bool QVCardPresenters::Show_Jump_Ahead_View(int from_level, int landing_level, int attempts) {
  const auto view = QVJumpAheadView::Make()->find<QVJumpAheadView>();
  if (view) view->Show(qvP, from_level, 0, landing_level, attempts);
  return static_cast<bool>(view);
}

Object QVCardPresenters::Make_Soft_Prompt_View() { return QV_Soft_iOS_Prompt_View::Make(); }

void QVCardPresenters::Show_Replay_View() {
  Guard("QVAlertViewManager.Show_Replay_View", [&] { Open_Modal<QVReplayView>("Show_Replay_View"); });
}

void QVCardPresenters::Show_Reminders_View() { Open_Modal<QVRemindersView>("Show_Reminders_View"); }

void QVCardPresenters::Show_Jj_Plus_View() {
  Guard("QVAlertViewManager.Show_Jj_Plus_View", [&] { Open_Modal<QVJjPlusView>("Show_Jj_Plus_View"); });
}

void QVCardPresenters::Show_Rate_View() {
  Guard("QVAlertViewManager.Show_Rate_View", [&] { Open_Modal<QVRateView>("Show_Rate_View"); });
}

void QVCardPresenters::Show_Discord_View() {
  Guard("QVAlertViewManager.Show_Discord_View", [&] { Open_Modal<QVDiscordView>("Show_Discord_View"); });
}

void QVCardPresenters::Show_Custom_Color_View(MaybeText title, MaybeText button_title, bool offer_dark_view) {
  const auto view = Open_Modal<QVColorView>("Show_Custom_Color_View");
  if (title) view->title->set_text(*title);
  if (button_title) view->buttton_title->set_text(*button_title);
  view->offer_light_dark_view = offer_dark_view;
}

void QVCardPresenters::Show_Custom_Zoom_View(MaybeText title, MaybeText button_title) {
  const auto view = Open_Modal<QVZoomView>("Show_Custom_Zoom_View");
  if (title) view->title->set_text(*title);
  if (button_title) view->save_title->set_text(*button_title);
}

// --- so far opened by testers only

void QVCardPresenters::Show_Light_Dark_View() { Open_Modal<QVLightDarkView>("Show_Light_Dark_View"); }

void QVCardPresenters::Show_No_Internet_View() { Open<QVNoInternetView>("Show_No_Internet_View"); }

// --- words that pop up

void QVCardPresenters::Pop(std::string_view words, float hold) {
  const Object view = QV_Announce_View::Make();
  view->Keep();
  const auto controller = view->find<QV_Announce_View>();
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
    const int rounds = qvP->qv_advertising_manager->Next_Rewarded_Ready();
    Pop("ENJOY " + Policy::Text(rounds) + (rounds == 1 ? " ROUND!" : " ROUNDS!"), kRewardHold);
  } catch (const std::exception& e) {
    qvP->Debug("QVAlertViewManager - Show_Post_Rewarded_Ad_View: " + std::string(e.what()));
  }
}

}  // namespace QV
