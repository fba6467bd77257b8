#include "social/rules/reminders.h"

#include <algorithm>

#include "base/numbers.h"
#include "policy/rules/core/reminders.h"
#include "progress/rules/daily_challenge.h"

namespace QV::Policy {
namespace {

constexpr double kCheckSeconds = 300;
constexpr int kEveningHour = 20;
constexpr std::string_view kSoftPoint = "soft_L";

bool IsHour(int hour) { return hour >= 0 && hour <= 23; }
bool IsMinute(int minute) { return minute >= 0 && minute <= 59; }

DateTime At(DateTime date, int hour, int minute) {
  return {date.Date().ticks + hour * DateTime::kHour + minute * DateTime::kMinute};
}

}  // namespace

bool PushSchedule::CheckDue(bool first_this_process, bool force, int auth_now, int auth_at_last_check,
                            double seconds_since_last_check) {
  return first_this_process || force || auth_now != auth_at_last_check || seconds_since_last_check < 0 ||
         seconds_since_last_check >= kCheckSeconds;
}

PushSchedule::Verdict PushSchedule::Decide(int authorised, int pending, bool reminder_on, bool policy_allows) {
  if (pending == 1) return {false, 1};
  if (pending == 0) return {reminder_on && policy_allows && authorised == 1, 0};
  return {false, -1};
}

std::string PushSchedule::Time::Stored() const { return Text(hour) + ":" + Text(minute); }

std::optional<PushSchedule::Time> PushSchedule::ReadTime(std::string_view stored) {
  const auto parts = Split(stored, ':');
  if (parts.size() != 2) return {};
  const auto hour = ParseInt(parts[0]), minute = ParseInt(parts[1]);
  if (!hour || !minute || !IsHour(*hour) || !IsMinute(*minute)) return {};
  return Time{*hour, *minute};
}

PushSchedule::Time PushSchedule::ResolveTime(std::string_view stored, int fallback_hour) {
  return ReadTime(stored).value_or(Time{IsHour(fallback_hour) ? fallback_hour : 10, 0});
}

bool PushLaunch::AskAtLaunch(bool simple_mode, const RemindersCore* core) {
  return simple_mode && OrShipped(core).push_ask_at_launch;
}

bool PushLaunch::SoftCardAllowed(bool simple_mode, const RemindersCore* core) {
  const RemindersCore& policy = OrShipped(core);
  return !simple_mode || !policy.push_ask_at_launch || policy.push_soft_card;
}

bool PushLaunch::RemindersCardAllowed(bool simple_mode, const RemindersCore* core) {
  return !simple_mode || OrShipped(core).reminders_card;
}

bool PushLaunch::ScheduleRemindersOnGrant(bool android, bool granted, bool reminder_time_stamped, bool user_turned_off,
                                          const RemindersCore* core) {
  return android && granted && !reminder_time_stamped && !user_turned_off && OrShipped(core).android_reminder_on_grant;
}

int PushAsk::MaxAsks(bool is_android, int policy_max_asks) {
  const int asks = std::max(policy_max_asks, 0);
  return is_android ? std::min(asks, 2) : asks;  // Android shows its dialog twice at most
}

std::string PushAskPoint::Soft(int level) { return std::string(kSoftPoint) + Text(std::clamp(level, 0, 99999)); }

bool PushAskPoint::IsValid(std::string_view point) {
  if (point == "launch" || point == "settings") return true;
  if (point.size() > 32 || !point.starts_with(kSoftPoint)) return false;
  const std::string_view digits = point.substr(kSoftPoint.size());
  return !digits.empty() && std::ranges::all_of(digits, IsDigit);
}

bool PushAskPoint::ShouldRecord(std::string_view stored, std::string_view point, bool os_dialog_shown) {
  return os_dialog_shown && stored.empty() && IsValid(point);
}

std::string PushDedupe::DiscriminatorFromFireTime(DateTime fire_time) { return Text(fire_time.ticks); }

std::string PushDedupe::KeyFor(std::string_view notification_id, std::string_view discriminator) {
  std::string key(notification_id);
  if (!key.empty() && !discriminator.empty()) key.append("|").append(discriminator);
  return key;
}

bool PushDedupe::ShouldCount(std::string_view incoming_key, std::string_view stored_key) {
  return !incoming_key.empty() && incoming_key != stored_key;
}

bool NotificationRoute::IsStreakNotification(std::string_view id) { return id == "notification_4" || id == "4"; }

std::string_view NotificationRoute::RouteFor(bool enabled, std::string_view notification_id, bool repair_available) {
  return enabled && repair_available && IsStreakNotification(notification_id) ? "streak_repair" : "menu";
}

// --- the daily challenge's

int DailyReminder::CivilHour(int hour) { return hour < 0 || hour > 23 ? 10 : std::clamp(hour, 8, 21); }
int DailyReminder::CivilMinute(int minute) { return minute < 0 || minute > 59 ? 0 : minute; }

DateTime DailyReminder::NextFireLocal(DateTime now_local, int utc_offset_minutes, int hour, int minute,
                                      int last_cleared_utc_day) {
  for (int i = 0; i < 4; ++i) {
    const DateTime candidate = At(now_local.AddDays(i), CivilHour(hour), CivilMinute(minute));
    const DateTime utc{candidate.ticks - utc_offset_minutes * DateTime::kMinute};
    if (candidate > now_local && DailyChallenge::State::UtcDayNumber(utc) != last_cleared_utc_day) return candidate;
  }
  return {};
}

DateTime DailyReminder::NextDailyOccurrence(DateTime now_local, int hour, int minute) {
  const DateTime today = At(now_local, hour, minute);
  return today > now_local ? today : today.AddDays(1);
}

bool DailyReminder::SharesDailySlot(bool daily_reminder_on, int daily_hour, int daily_minute, DateTime challenge_fire) {
  return daily_reminder_on && challenge_fire != DateTime{} && challenge_fire.Hour() == daily_hour &&
         challenge_fire.Minute() == daily_minute;
}

bool DailyReminder::DailyCarriesChallenge(DateTime now_local, int daily_hour, int daily_minute,
                                          DateTime challenge_fire) {
  return challenge_fire != DateTime{} && challenge_fire == NextDailyOccurrence(now_local, daily_hour, daily_minute);
}

std::string DailyReminder::BodyFor(int streak, int best, int passed_total) {
  if (streak > 1) return Text(streak) + " in a row — today’s level is up.";
  if (best > 2) return "Best run " + Text(best) + " days. A new level is up.";
  return passed_total < 1 ? "Everyone gets the same level today." : "A new level, the same one for everyone.";
}

// --- others

DateTime NotificationSchedule::TodayAt(DateTime now, int hour, int minute) {
  return At(now, std::clamp(hour, 0, 23), std::clamp(minute, 0, 59));
}

DateTime NotificationSchedule::TomorrowAt(DateTime now, int hour, int minute) {
  return TodayAt(now, hour, minute).AddDays(1);
}

DateTime AbandonmentPush::TargetFor(DateTime now) {
  const DateTime later{now.ticks + 6 * DateTime::kHour};
  if (later.Date() == now.Date() && later.Hour() >= 9 && later.Hour() <= 20) return later;
  const DateTime morning = At(now, 10, 30);
  return morning > now ? morning : morning.AddDays(1);
}

std::string_view AbandonmentPush::BodyFor(int level) {
  if (level >= 28 && level <= 31) return "Only the best pass L31!";
  if (level >= 32 && level <= 35) return "Only the best pass L35!";
  return "Pick up right where you left off.";
}

std::string WinbackPush::TitleFor(int shown_level, std::string_view all_passed, int left) {
  if (all_passed.empty()) return "L" + Text(shown_level) + " is still waiting...";
  return std::string(left > 0 ? all_passed : "jj 2 time!");
}

std::string WinbackPush::BodyFor(int streak, int left, int left_tomorrow) {
  if (streak < 2) return "Come back and beat it.";
  if (left < 1) return "Your streak has run out. Start a new one today.";
  if (left < streak)
    return "Your streak has slipped to " + Text(left) + (left == 1 ? " day" : " days") + ". Play today to hold it.";
  return "Your " + Text(streak) + "-day streak is safe today." +
         (left_tomorrow < streak ? " Tomorrow it starts slipping." : "");
}

int InstallHour::Resolve(int hour, int minute) {
  if (hour < 5 || hour > 22) return kEveningHour;
  return std::min(hour + (minute >= 30 ? 1 : 0), 22);
}

bool InstallHourRepair::ShouldRepair(int stamped_hour, int observed_peak_hour, int reminder_user_set, bool reminders_on,
                                     bool already_repaired) {
  return observed_peak_hour < 0 && stamped_hour == 5 && !already_repaired && reminder_user_set != 1 && reminders_on;
}

int InstallHourRepair::HourAfterRepair(int stamped_hour, int observed_peak_hour, int reminder_user_set,
                                       bool reminders_on, bool already_repaired) {
  return ShouldRepair(stamped_hour, observed_peak_hour, reminder_user_set, reminders_on, already_repaired)
             ? kEveningHour
             : stamped_hour;
}

}  // namespace QV::Policy
