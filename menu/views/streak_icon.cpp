#include "menu/views/streak_icon.h"

#include <algorithm>

#include "base/numbers.h"
#include "core/icons.h"
#include "core/preferences.h"

namespace QV {
namespace {

constexpr float kIcon = 0.62f;  // of the badge's size
constexpr int kSteps[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 14, 21, 30};

}  // namespace

void SetStreakIcon::Set_Icon() {
  Check_QVP();
  const int step = *std::prev(std::ranges::upper_bound(kSteps, std::max(qvP->play_streak, 0)));
  dots->picture = step > 0 ? Streak_Badge_Dots(step) : Icon("stats");
  dots->object().set_scale(step > 0 ? 1 : kIcon);
  number->set_text(step > 0 ? Policy::Text(step) : "");
}

}  // namespace QV
