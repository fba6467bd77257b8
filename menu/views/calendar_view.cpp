#include "menu/views/calendar_view.h"

#include <algorithm>

#include "base/numbers.h"
#include "core/card.h"
#include "core/preferences.h"
#include "core/today.h"
#include "journal/journey_funnel.h"
#include "menu/views/day_grid.h"
#include "progress/phoenix.h"
#include "progress/rules/calendars.h"

namespace QV {
namespace {

using Policy::DailyCalendar, Policy::PlayCalendar;

constexpr float kHistoryRest = 40;
constexpr int kMostDays = 22;  // that four rows always show

std::vector<DayGrid::Day> Days(const Ref<QVPreferences>& state, const QVJourneyFunnel::PlayedDays& played) {
  const auto date = Days_Ago(0);
  const int today = played.today, tracked = std::clamp(today - played.first_known_day + 1, 1, kMostDays);
  const int start = DailyCalendar::StartDayFor(today, DailyCalendar::ColumnFor(date.Weekday()), tracked);
  std::vector<DayGrid::Day> days(static_cast<std::size_t>(DailyCalendar::RowsFor(start, today)) * 7);
  for (std::size_t i = 0; i < days.size(); ++i) {
    const int day = start + static_cast<int>(i);
    const auto at = static_cast<std::size_t>(std::max(day, 0));
    const bool known = day >= played.first_known_day && day >= 0 && at < played.active.size();
    const std::string_view was = day > today ? "future"
                                 : known     ? PlayCalendar::StateFor(day, 0, today, played.active[at])
                                             : "before_install";
    days[i].kind = DailyCalendar::KindForPlayState(was, day == today);
    days[i].day_of_month = date.AddDays(day - today).Day();
    if (days[i].kind == 3 && at < played.level.size() && PlayCalendar::ShowsLevel(played.level[at]))
      days[i].below = Policy::Text(QVPhoenix::Shown_Level(state, std::min(played.level[at], state->last_level)));
  }
  return days;
}

}  // namespace

Ref<engine::Object> QVCalendarView::Make() {
  return Make_Card_View<QVCalendarView>("Calendar_View", kHistoryRest, [](QVCalendarView& view, Card& card) {
    view.Check_QVP();
    const auto played = QVJourneyFunnel::Played_By_Day(view.qvP);
    const auto days = Days(view.qvP, played);
    card.Title("Play History");
    DayGrid::Build(card.on().Under(card.Picture("Grid", DayGrid::Room(static_cast<int>(days.size()) / 7))), days);
    const std::string legend(
        PlayCalendar::LegendFor(std::ranges::any_of(days, [](const DayGrid::Day& day) { return !day.below.empty(); })));
    card.Words(PlayCalendar::SummaryFor(PlayCalendar::DaysPlayedIn(played.active, 0, played.today)) +
               (legend.empty() ? "" : "\n<size=78%><alpha=#B0>" + legend + "</size>"));
    card.Blue("Continue", "Continue", [&view] { view.Close_View(); });
  });
}

}  // namespace QV
