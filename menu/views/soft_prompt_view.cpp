/*
 * Explains the daily reminder before notifications are asked for. Allow passes the request on to
 * the push service and ends the view, while Later goes through Close_View, which slides the card
 * back up.
 */
#include "menu/views/soft_prompt_view.h"

#include "core/card.h"
#include "core/preferences.h"
#include "social/push.h"
#include "social/push_permission.h"
#include "social/rules/reminders.h"

namespace QV {
namespace {

constexpr float kPromptRest = 50;
constexpr float kOutHeights = 2, kPromptOutSeconds = 0.6f;  // back up, where it came from

}  // namespace

Ref<engine::Object> QV_Soft_iOS_Prompt_View::Make() {
  return Make_Card_View<QV_Soft_iOS_Prompt_View>("Soft_Prompt_View", kPromptRest, [](auto& view, Card& card) {
    card.Title("Stay on the ball?");
    card.Badge("bell");
    card.Words("A short reminder each day,\nand one before a streak runs out.");
    card.Blue("Allow", "Allow", [&view] { view.Allow_Pressed(); }).costs = true;
    card.Choice("Later", "Later", [&view] { view.Later_Pressed(); });
  });
}

void QV_Soft_iOS_Prompt_View::Allow_Pressed() {
  qvP->Menu_Tap();
  // The level handed on comes from Last_Ask_Level, not straight from the current level.
  const int level = QVPushPermission::Last_Ask_Level(qvP->current_level);
  qvP->qv_push->SetupCloudMessaging(false, Policy::PushAskPoint::Soft(level));
  End();
}

void QV_Soft_iOS_Prompt_View::Later_Pressed() {
  qvP->Menu_Tap();
  Close_View();
}

// Makes no Tap_Counts test, unlike the closing of some other cards, so an earlier tap cannot hold
// it back.
void QV_Soft_iOS_Prompt_View::Close_View() { Slide_Out(kOutHeights, kPromptOutSeconds); }

}  // namespace QV
