/*
 * Shows the current streak in the badge each time the component is enabled, or a plain icon and no
 * number when there is none.
 */
#include "menu/views/streak_icon.h"

#include <algorithm>

#include "base/numbers.h"
#include "core/icons.h"
#include "core/preferences.h"

namespace QV {
namespace {

constexpr float kIcon = 0.62f;  // of the badge's size
constexpr int kMostDots = 30;
constexpr float kLongNumber = 0.8f;  // of three digits

}  // namespace

void SetStreakIcon::Set_Icon() {
  Check_QVP();
  const int days = std::max(qvP->play_streak, 0);
  // A streak of 45 gets the picture with 30 dots, while the number still says 45.
  dots->picture = days > 0 ? Streak_Badge_Dots(std::min(days, kMostDots)) : Icon("stats");
  dots->object().set_scale(days > 0 ? 1 : kIcon);
  number->set_text(days > 0 ? Policy::Text(days) : "");
  number->object().set_scale(days > 99 ? kLongNumber : 1);
}

}  // namespace QV
