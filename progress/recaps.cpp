#include "progress/recaps.h"

#include "core/stored.h"
#include "core/today.h"
#include "progress/rules/week_goal.h"

namespace QV {
namespace {

constexpr Stored<int> kWeek{"weekly_recap_shown_day"};

Stored<std::string> Day_Of(Recap recap) {
  constexpr const char* kDays[] = {"second_session_card_date", "stuck_route_shown_date", "fail_close_shown_date"};
  return Stored<std::string>(kDays[static_cast<int>(recap)]);
}

}  // namespace

bool QVRecaps::Told(Recap recap) {
  if (recap == Recap::Week) return !Policy::WeeklyRecap::IsDue(Stored_Day(kWeek.key(), Local_Day()), Local_Day());
  return Day_Of(recap).Get() == Today();
}

void QVRecaps::Note_Told(Recap recap) {
  recap == Recap::Week ? kWeek.Set(Local_Day()) : Day_Of(recap).Set(Today());
  kWeek.Save();
}

}  // namespace QV
