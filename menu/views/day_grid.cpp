#include "menu/views/day_grid.h"

#include <algorithm>

#include "base/numbers.h"
#include "core/icons.h"
#include "progress/rules/calendars.h"

namespace QV {
namespace {

using engine::Vec2, Policy::DailyCalendar, Policy::PlayCalendar;
using Ink = Widgets::Ink;
using Theme::Type;

constexpr int kColumns = 7, kMostRows = 4;
constexpr float kCell = 120, kPitch = 140, kHeader = 44, kDaysWide = 960;
constexpr float kNumberUp = 28, kMarkDown = 14, kDayMark = 44, kLetters = 0.5f;

void Add_Day(const Widgets& on, const DayGrid::Day& day, Vec2 at) {
  const int kind = day.kind;
  const bool accent = DailyCalendar::UsesAccent(kind), cross = DailyCalendar::ShowsCross(kind);
  const bool marked = accent || cross;
  auto& disc = on.Plate("Day_" + Policy::Text(day.day_of_month), at, {kCell, kCell}, accent ? Ink::Blue : Ink::Ink,
                        accent ? 1 : DailyCalendar::FillAlphaFor(kind));
  const Widgets in = on.Under(disc.object());
  const std::string label = DailyCalendar::LabelFor(day.day_of_month, kind);
  auto& number = in.Words("Number", label, {0, marked ? kNumberUp : 0}, Type::Row, accent ? Ink::White : Ink::Ink,
                          DailyCalendar::LabelAlphaFor(kind));
  number.style.size = label.size() > 2 ? 24 : marked ? 28 : 36;
  if (!day.below.empty())
    in.Words("Level", day.below, {0, -kMarkDown}, Type::Row, Ink::White).style.size = 40;
  else if (marked)
    in.Picture("Mark", Icon(accent ? "tick" : "close"), {0, -kMarkDown}, {kDayMark, kDayMark},
               accent ? Ink::White : Ink::Ink);
}

}  // namespace

Vec2 DayGrid::Room(int rows) {
  return {kDaysWide, DailyCalendar::GridHeightFor(std::min(rows, kMostRows), kCell, kPitch)};
}

void DayGrid::Build(const Widgets& all, const std::vector<Day>& days) {
  const int rows = static_cast<int>(days.size()) / kColumns;
  const Vec2 room = Room(rows);
  for (int i = 0; i < kColumns; ++i)
    all.Words("Weekday", DailyCalendar::WeekdayInitials[i],
              {PlayCalendar::ColumnOffset(i, kColumns, kPitch), (room.y - kHeader) / 2}, Type::Row, Ink::Ink, kLetters)
        .style.size = 26;

  const float height = room.y - kHeader, whole = static_cast<float>(rows - 1) * kPitch + kCell;
  engine::Object& window = all.Box("Weeks", {0, -kHeader / 2}, {kDaysWide, height});
  engine::Object& content = all.Under(window).Hanging("Days", {kDaysWide, whole});
  const Widgets on = all.Under(content).Below(content);
  for (std::size_t i = 0; i < days.size(); ++i)
    Add_Day(on, days[i],
            {PlayCalendar::ColumnOffset(static_cast<int>(i) % kColumns, kColumns, kPitch),
             -kCell / 2 - kPitch * static_cast<float>(i / kColumns)});
  if (rows <= kMostRows) return;
  auto& scroll = window.add<engine::ScrollView>();
  scroll.content = content;
  scroll.set_place(1);  // the newest week
}

}  // namespace QV
