#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "base/dates.h"

namespace QV::Policy {

// The grid of the daily view, one cell a day, Monday first. A cell's kind decides how it looks:
// 0 before the record, 1 missed, 2 attempted, 3 passed or played, 4 today and not played, 5 still to come.
struct DailyCalendar {
  static constexpr std::string_view WeekdayInitials[] = {"M", "T", "W", "T", "F", "S", "S"};

  static int ColumnFor(int day_of_week);  // day_of_week counts from Sunday = 0
  static int StartDayFor(int today_utc_day, int today_column, int tracked_days);
  static int RowsFor(int start_day, int today_utc_day);
  static int SpanForRows(int max_rows);  // the most days that so many rows always show in full; asleep

  static int KindFor(std::string_view mark, bool is_today, bool is_future);
  static int KindForPlayState(std::string_view play_state, bool is_today);
  static bool UsesAccent(int kind) { return kind == 3; }
  static bool ShowsTick(int kind) { return kind == 3; }  // asleep
  static bool ShowsCross(int kind) { return kind == 2; }
  static float FillAlphaFor(int kind);
  static float LabelAlphaFor(int kind);
  static std::string LabelFor(int day_of_month, int kind);
  static float GridHeightFor(int rows, float cell_size, float pitch);  // with the weekday header
};

// The days since install on which the game was played.
struct PlayCalendar {
  static std::string_view StateFor(int day_index, int install_day_index, int today_index, bool played_on_this_day);
  static int DaysPlayedIn(const std::vector<bool>& played_by_day, int install_day_index, int today_index);
  static bool ShowsLevel(int level_reached_that_day) { return level_reached_that_day > 0; }
  static float ColumnOffset(int col, int cells_in_this_row, float pitch);
  static float GridHeight(int rows, float cell_size, float pitch);
  static std::string SummaryFor(int days_played);
  static std::string_view LegendFor(bool any_level_shown);
};

}  // namespace QV::Policy
