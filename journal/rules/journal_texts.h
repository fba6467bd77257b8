#pragma once
#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/dates.h"
#include "journal/rules/filled_map.h"
#include "journal/rules/level_curve.h"

// The texts in which the journal keeps the player's history, and how they are reported. What cannot be read is skipped.
namespace QV::Policy {

// "0:12,3,1,0,0|1:14,0,…": an entry for each day of life on which something was recorded.
struct JourneyMap {
  using Days = FilledMap<JourneyDayEntry>;
  static constexpr std::size_t MaxDays = 120;

  static int DayOfLife(std::string_view install_day, DateTime local_today);  // 0 when the install day is unknown
  static Days Parse(std::string_view stored);
  static std::string Format(const Days& days);
  static void Trim(Days& days);  // drops the earliest days
  static std::string Json(const Days& days);
};

// "12:3:95:80:0:1:1,13:0:20": a pass record for each level.
struct PassHistory {
  using Levels = FilledMap<std::vector<int>>;
  static constexpr std::size_t MaxLevels = 300;

  static Levels Parse(std::string_view stored);
  static std::string Format(const Levels& levels);
  static void Trim(Levels& levels);  // drops the levels with the fewest fails
  static std::string Json(const Levels& levels);
};

// "l5:0|shared:3": each with the day of life on which it was first reached.
struct Milestones {
  static bool Has(std::string_view stored, std::string_view name);
  static std::string With(std::string_view stored, std::string_view name, int day_of_life);
  static std::string Json(std::string_view stored);
  static std::vector<std::string_view> ForLevel(int level_reached);
  static std::string_view ForStreak(int days);  // empty above 14
};

// "reach:31>fail:31>cont:31": the last 24 actions, oldest first.
struct ActionTrail {
  static constexpr std::size_t MaxActions = 24;

  static std::string With(std::string_view stored, std::string_view tag);
  static std::string Json(std::string_view stored);
};

// "3:18:95:12:14:1:0|…": the last 40 play sessions, each with its day of life, local hour, seconds, level at the start
// and at the end, exit (1 fail screen, 2 pass screen) and mode.
struct SessionRing {
  static constexpr std::size_t MaxSessions = 40;

  static std::string With(std::string_view stored, std::string_view record);
  static std::string_view Newest(std::string_view stored);
  static std::string WithoutNewest(std::string_view stored);
  static std::string Json(std::string_view stored);
};

// Where the player stands in the life of an install.
struct JourneyStage {
  static std::string Derive(int current_level, int fail_count, int day_of_life);
};

// "0,0,50,30": a fixed number of counts. Missing ones are 0, further ones are ignored.
template <std::size_t N>
std::array<int, N> ReadCounts(std::string_view stored);
template <std::size_t N>
std::string CountsText(const std::array<int, N>& counts);

// Members of a JSON object, without spaces, in the order in which they were added.
class JsonMembers {
 public:
  void Add(std::string_view name, std::int64_t number);
  void AddText(std::string_view name, std::string_view text);  // a code: nothing in it is escaped
  void AddObject(std::string_view name, const JsonMembers& members);
  bool empty() const { return body_.empty(); }
  std::string Object() const { return "{" + body_ + "}"; }

 private:
  void Name(std::string_view name);
  std::string body_;
};

// A stored instant: ticks in decimal. Nothing for what is no number or no date.
std::optional<DateTime> InstantOfTicks(std::string_view stored);

// What an opened notification was.
struct PushKind {
  static std::string Resolve(std::string_view raw_id);  // "daily", "winback_3", … "other"
  static std::string_view CopyFor(std::string_view title);
  static std::string_view CopyForOpen(std::string_view kind, std::string_view title,
                                      std::string_view sent_first_day_copy);
};

}  // namespace QV::Policy
