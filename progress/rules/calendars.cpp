#include "progress/rules/calendars.h"

#include <algorithm>

#include "base/numbers.h"

namespace QV::Policy {
namespace {

constexpr float kHeaderRow = 44;
constexpr int kFewestDays = 14;

struct CellLook {
  float fill_alpha, label_alpha;
};
constexpr CellLook kLooks[] = {{0.06f, 0.22f}, {0.14f, 0.5f}, {0.38f, 0.75f}, {0, 0.72f}, {0.14f, 0.7f}, {0, 0.18f}};

const CellLook& LookOf(int kind) { return kLooks[kind >= 0 && kind <= 5 ? kind : 5]; }

}  // namespace

int DailyCalendar::ColumnFor(int day_of_week) { return FloorMod(day_of_week + 6, 7); }

int DailyCalendar::StartDayFor(int today_utc_day, int today_column, int tracked_days) {
  const int first = today_utc_day - std::max(tracked_days, kFewestDays) + 1;
  return first - FloorMod(today_column + first - today_utc_day, 7);
}

int DailyCalendar::RowsFor(int start_day, int today_utc_day) {
  return today_utc_day < start_day ? 1 : (today_utc_day - start_day) / 7 + 1;
}

int DailyCalendar::SpanForRows(int max_rows) { return std::max(max_rows, 1) * 7 - 6; }

int DailyCalendar::KindFor(std::string_view mark, bool is_today, bool is_future) {
  if (is_future) return 5;
  if (mark == "passed") return 3;
  if (mark == "attempted") return 2;
  if (is_today) return 4;
  return mark == "missed" ? 1 : 0;
}

int DailyCalendar::KindForPlayState(std::string_view play_state, bool is_today) {
  if (play_state == "future") return 5;
  if (play_state == "played") return 3;
  if (is_today) return 4;
  return play_state == "away" ? 1 : 0;
}

float DailyCalendar::FillAlphaFor(int kind) { return LookOf(kind).fill_alpha; }
float DailyCalendar::LabelAlphaFor(int kind) { return LookOf(kind).label_alpha; }

std::string DailyCalendar::LabelFor(int day_of_month, int kind) { return kind == 4 ? "TODAY" : Text(day_of_month); }

float DailyCalendar::GridHeightFor(int rows, float cell_size, float pitch) {
  return PlayCalendar::GridHeight(rows, cell_size, pitch) + kHeaderRow;
}

std::string_view PlayCalendar::StateFor(int day_index, int install_day_index, int today_index,
                                        bool played_on_this_day) {
  if (day_index < install_day_index) return "before_install";
  if (day_index > today_index) return "future";
  return played_on_this_day ? "played" : "away";
}

int PlayCalendar::DaysPlayedIn(const std::vector<bool>& played_by_day, int install_day_index, int today_index) {
  int played = 0;
  for (int day = 0; day < static_cast<int>(played_by_day.size()); ++day)
    played += played_by_day[day] && day >= install_day_index && day <= today_index;
  return played;
}

float PlayCalendar::ColumnOffset(int col, int cells_in_this_row, float pitch) {
  return (col - (cells_in_this_row - 1) / 2.f) * pitch;
}

float PlayCalendar::GridHeight(int rows, float cell_size, float pitch) {
  return rows < 1 ? 0 : (rows - 1) * pitch + cell_size;
}

std::string PlayCalendar::SummaryFor(int days_played) {
  return Text(std::max(days_played, 0)) + (days_played == 1 ? " day played" : " days played") + " since you started.";
}

std::string_view PlayCalendar::LegendFor(bool any_level_shown) {
  return any_level_shown ? "Each circle is a day, with the level you reached." : "";
}

}  // namespace QV::Policy
