// The older banner and full-screen ad of our own.
#include "ads/ad_view_manager.h"
#include "core/build_settings.h"
#include "core/links.h"
#include "core/logged.h"
#include "remote/firebase_manager.h"

namespace QV {
namespace {

using engine::Ease, engine::Tween;

// kClosableAfter times both the progress bar and the close button, so that the bar is full when
// the button appears.
constexpr float kSlideSeconds = 0.5f, kClosableAfter = 3;  // seconds

// For a screen 2000 high this gives 2500. The card starts here when it opens and returns here when
// it closes.
float Above_Screen() { return 1.25f * static_cast<float>(engine::Screen::height()); }

// A missing view is skipped. The answer says whether there was a view, not whether its visibility
// changed.
bool Show(const Ref<engine::Object>& view, bool shown) {
  if (view) view->set_active(shown);
  return static_cast<bool>(view);
}

}  // namespace

bool QV_Ad_View_Manager::Show_IH_Banner() { return Show(in_house_banner, true); }
void QV_Ad_View_Manager::Hide_IH_Banner() { Show(in_house_banner, false); }
void QV_Ad_View_Manager::Hide_IH_Inter() { Show(in_house_inter, false); }
void QV_Ad_View_Manager::Inter_Timer_Ended() { Show(in_house_inter_close_button, true); }

void QV_Ad_View_Manager::Pressed_IH_Banner() { Open_Promo_Link("ih_banner_pressed"); }
void QV_Ad_View_Manager::Pressed_IH_Inter() { Open_Promo_Link("ih_inter_pressed"); }
// Check_QVP must come first because qvP is used right after it. Analytics may be missing; the link
// opens all the same.
void QV_Ad_View_Manager::Open_Promo_Link(const char* event) {
  Check_QVP();
  qvP->Menu_Tap();
  if (qvP->qv_firebase_manager) qvP->qv_firebase_manager->LogFirebaseAnalyticsEventValue(event, event, 1);
  Open_Link(Build::kPromotedApp);
}

bool QV_Ad_View_Manager::Show_IH_Inter() {
  Check_QVP();
  if (qvP->first_session || qvP->day_session[1]) return false;
  // The callbacks below use all three views without asking again, so the card stays away if one is
  // missing.
  if (!in_house_inter || !in_house_inter_close_button || !in_house_inter_progress) return false;
  return Logged(qvP, "QV_Ad_View_Manager - Show_IH_Inter", [this] {
    in_house_inter->set_active(true);
    in_house_inter_close_button->set_active(false);
    in_house_inter_progress->object().set_active(true);
    in_house_inter->set_y(Above_Screen());
    Tween::MoveLocalY(in_house_inter, 0, kSlideSeconds).Ease(Ease::OutBack);
    Tween::Value(in_house_inter, 0, 1, kClosableAfter, [this](float share) {
      in_house_inter_progress->amount = share;
    }).Then([this] { in_house_inter_progress->object().set_active(false); });
    if (qvP->qv_firebase_manager)
      qvP->qv_firebase_manager->LogFirebaseAnalyticsEventValue("ih_inter_shown", "ih_inter_shown", 1);
    // A timer left from an earlier showing would bring up the close button before this card's
    // three seconds are over.
    engine::Cancel(inter_timer_);
    inter_timer_ = After(kClosableAfter, [this] { Inter_Timer_Ended(); });
  });
}

void QV_Ad_View_Manager::Close_IH_Inter() {
  Check_QVP();
  if (!in_house_inter) return;
  Logged(qvP, "QV_Ad_View_Manager - Close_IH_Inter", [this] {
    engine::Cancel(inter_timer_);
    qvP->Menu_Tap();
    // The card is hidden only when it has slid out; hiding it at once would cut off the movement.
    Tween::MoveLocalY(in_house_inter, Above_Screen(), kSlideSeconds).Then([this] { Hide_IH_Inter(); });
  });
}

}  // namespace QV
