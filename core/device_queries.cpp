// Questions about the device and the player that change nothing.
#include <cmath>

#include "base/numbers.h"
#include "core/preferences.h"
#include "engine/device.h"
#include "engine/engine.h"
#include "engine/time.h"
#include "platform/device.h"
#include "platform/services.h"

namespace QV {
namespace {

constexpr float kTabletInches = 6.5f;

constexpr QVPreferences::ColourPair kLevelColours[] = {
    {"#1ABC9C", "#A3D9D1"}, {"#FF7F50", "#FFC1A6"}, {"#FF8C00", "#FFB347"}, {"#800000", "#D26969"},
    {"#4B0082", "#9370DB"}, {"#228B22", "#90EE90"}, {"#FF5733", "#FFA07A"}, {"#006D5B", "#66CDAA"},
    {"#36454F", "#A9B2B7"}, {"#AF7AC5", "#DDA0DD"}, {"#4169E1", "#ADD8E6"}, {"#800080", "#DDA0DD"},
    {"#6A5ACD", "#B0C4DE"}, {"#DC143C", "#FFB6C1"}, {"#2F4F4F", "#8FBC8F"}, {"#FF7300", "#FFB347"},
    {"#A568B5", "#D8BFD8"}, {"#2980B9", "#AED6F1"}, {"#ED3196", "#F49AC1"}, {"#3498DB", "#85C1E9"},
    {"#3498DB", "#85C1E9"}, {"#FF5733", "#FFA07A"}, {"#F39C12", "#F7DC6F"}, {"#8E44AD", "#C39BD3"},
    {"#1ABC9C", "#A3D9D1"}, {"#D35400", "#E59866"}, {"#2980B9", "#AED6F1"}, {"#C0392B", "#E74C3C"},
    {"#16A085", "#76D7C4"}, {"#E67E22", "#F5CBA7"}, {"#9B59B6", "#C39BD3"}, {"#F1C40F", "#F9E79F"},
    {"#2ECC71", "#ABEBC6"}, {"#FF6F61", "#FFA07A"}, {"#AF7AC5", "#DDA0DD"}, {"#73C6B6", "#A2D9CE"},
    {"#F5B041", "#FAD7A0"}, {"#85C1E9", "#D6EAF8"}, {"#7DCEA0", "#A9DFBF"}, {"#F39C12", "#F7DC6F"},
    {"#E91E63", "#F48FB1"}, {"#8B0000", "#FA8072"}, {"#32CD32", "#90EE90"}, {"#FFD700", "#FFE4B5"},
    {"#FF4500", "#FF8C69"}, {"#00CED1", "#AFEEEE"}, {"#40E0D0", "#AFEEEE"}, {"#FF69B4", "#FFC0CB"},
    {"#ADFF2F", "#DFFF80"}, {"#FFD700", "#FFECB3"}};
constexpr int kCount = static_cast<int>(std::size(kLevelColours));
// The table's size is also the divisor for levels past 50, so another pair would change the
// colours of those levels too.
static_assert(kCount == 50);

}  // namespace

// The levels from the third on wear the pairs in turn; the others take what the remainder gives.
QVPreferences::ColourPair QVPreferences::ReturnABTestColorSet() const {
  // Levels 3 to 50 take the entries 0 to 47. Level 51 gives 48 here, which is past the turn, and
  // takes 51 % 50 = 1; levels 1 and 2 take the entries 1 and 2. The max keeps a negative level at
  // entry 0.
  const int from_third = current_level - 3;
  const bool in_turn = from_third >= 0 && from_third <= kCount - 3;
  return kLevelColours[in_turn ? from_third : std::max(0, current_level % kCount)];
}

// An arm of 0 or 1 does not count as being in a test. The list is kept by hand: a test left out of
// it has no say in the answer.
bool QVPreferences::Check_If_User_In_AB_Test() const {
  for (int arm :
       {ab_test_ad_rates_2, ab_test_color_levels_2, ab_test_heart_system_2, ab_test_indicators, ab_test_fail_style,
        ab_test_zoom_level, ab_test_promo_cycle, ab_test_level_ratings, ab_test_dot_delay, ab_test_pulse_dot,
        ab_test_notif_time, ab_test_level_curves, ab_test_daily_ad_limits, ab_test_simple, ab_test_free_skip})
    if (arm > 1) return true;
  return false;
}

bool QVPreferences::IsTablet() const {
  // The diagonal in pixels over the density gives inches: 2048 × 1536 at 264 is 2560 / 264, about
  // 9.7 and a tablet; 1920 × 1080 at 440 is about 5 and none.
  const float pixels = std::hypot(static_cast<float>(engine::Screen::width()), engine::Screen::height());
  return pixels / engine::Device::Get().dots_per_inch > kTabletInches;
}

// "3pm" at 14:40: up to the next half hour, of which only the hour is told.
std::string QVPreferences::RoundToNearestHour() const {
  constexpr std::int64_t kStep = 30 * Policy::DateTime::kMinute;
  // Adding a step less one tick rounds up but leaves an exact half hour alone. 14:20 becomes 14:30
  // and is told as "2pm", while 23:40 becomes midnight, whose hour 0 is told as "12am".
  const int hour = Policy::DateTime{(engine::Clock::Local().ticks + kStep - 1) / kStep * kStep}.Hour();
  return Policy::Text(hour % 12 == 0 ? 12 : hour % 12) + (hour < 12 ? "am" : "pm");
}

std::string QVPreferences::Fetch_Android_Prefs_Current_Level_Value() {
  // A preference that was never stored comes back as an empty text, so a caller has to expect one
  // before reading a number from it.
  return engine::Guard("QVPreferences.Fetch_Android_Prefs_Current_Level_Value", std::string(),
                       [] { return platform::Services::Get().device->OldPreference("currentLevel").value_or(""); });
}

}  // namespace QV
