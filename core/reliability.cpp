/*
 * Collects failures, low-memory warnings and test lines, and passes the first two on to crash
 * reporting. What is shared sits in one Desk behind one lock; callers read and change it through
 * At_Desk and do the sending after the lock is released. Until Flush sets ready, reports wait in
 * the buffer and warnings are just counted; Flush then sends both, and later ones go out directly.
 * Silently swallows what the sending throws, so that a report can't fail its caller.
 */
#include "core/reliability.h"

#include <mutex>
#include <set>
#include <utility>
#include <vector>

#include "base/numbers.h"
#include "core/launch.h"
#include "core/preferences.h"
#include "engine/scenes.h"
#include "engine/time.h"
#include "platform/crash_reports.h"
#include "platform/device.h"
#include "platform/services.h"

namespace QV {
namespace {

constexpr std::size_t kBuffer = 32;

struct Pending {
  std::string where, text;
  bool caught = false;  // an exception; else a failure described in words
};

struct Desk {
  bool ready = false, to_console = false;
  std::vector<Pending> buffered;
  bool overflowed = false;
  std::set<std::string, std::less<>> reported;  // once a launch
  int low_memory_warnings = 0;
  bool low_memory_watched = false;
  bool test_log = false;
};

std::mutex report_lock;
PerLaunch<Desk> desk;

// Runs fn under the lock and returns its result by value. The lock isn't recursive, so fn must not
// call anything that comes back here, such as Report or Ready.
template <class Fn>
auto At_Desk(Fn&& fn) {
  const std::lock_guard guard(report_lock);
  return fn(*desk);
}

// Error reporting itself never fails anyone.
template <class Fn>
void Silently(Fn&& fn) {
  try {
    fn();
  } catch (...) {
  }
}

platform::CrashReports& Service() { return *platform::Services::Get().crash_reports; }

// A described failure is recorded with its place in front, as "A.B: text"; an exception is
// recorded by its text alone and leaves its place to the key and the log.
void Send(const Pending& report) {
  Silently([&] {
    const std::string where = report.where.empty() ? "unknown" : report.where;
    Service().SetKey("qv_where", where);
    Service().Log("handled at " + report.where + (report.caught ? "" : ": " + report.text));
    Service().Record(report.caught ? report.text : report.where + ": " + report.text);
  });
}

void Enqueue(Pending report) {
  Silently([&] {
    const bool send = At_Desk([&](Desk& d) {
      if (d.to_console) engine::Log("QVReliability - " + report.where + " - " + report.text);
      // Tested under the same lock in which Flush sets it and empties the buffer, so a report
      // lands either in what Flush takes or straight at the service, not in a buffer already
      // emptied.
      if (d.ready) return true;
      if (d.buffered.size() < kBuffer)
        d.buffered.push_back(report);
      else
        d.overflowed = true;
      return false;
    });
    if (send) Send(report);
  });
}

void Publish_Low_Memory(int warnings) {
  Silently([&] {
    const std::string count = Policy::Text(warnings);
    Service().SetKey("qv_low_memory_warnings", count);
    Service().Log("low-memory warning #" + count + " | scene=" + engine::Scenes::Current() +
                  " | t=" + Policy::Fixed(engine::Time::real_now(), 0) + "s");
  });
}

// Counts even before crash reporting is up; Flush then publishes the total once, so three early
// warnings come out as a single #3.
void On_Low_Memory() {
  const auto [ready, warnings] = At_Desk([](Desk& d) { return std::pair(d.ready, ++d.low_memory_warnings); });
  if (ready) Publish_Low_Memory(warnings);
}

}  // namespace

void QVReliability::Report(std::string_view where, std::string_view detail) {
  Enqueue({std::string(where), std::string(detail)});
}
void QVReliability::Caught(std::string_view where, std::string_view what) {
  Enqueue({std::string(where), std::string(what), true});
}

void QVReliability::ReportOncePerLaunch(std::string_view key, std::string_view where, std::string_view detail) {
  Silently([&] {
    // An empty key falls back to the place. emplace answers true just for the first of equal keys,
    // and Report runs after the lock is free, as it takes it again.
    if (At_Desk([&](Desk& d) { return d.reported.emplace(key.empty() ? where : key).second; })) Report(where, detail);
  });
}

void QVReliability::Flush() {
  Silently([] {
    const auto [reports, overflowed, warnings] = At_Desk([](Desk& d) {
      d.ready = true;
      return std::tuple(std::exchange(d.buffered, {}), std::exchange(d.overflowed, false), d.low_memory_warnings);
    });
    for (const Pending& report : reports) Send(report);
    if (overflowed)
      Send({"QVReliability.Flush", "report buffer overflowed before Firebase init; reports beyond the first " +
                                       std::to_string(kBuffer) + " were dropped"});
    if (warnings > 0) Publish_Low_Memory(warnings);
  });
}

bool QVReliability::Ready() {
  return At_Desk([](Desk& d) { return d.ready; });
}
void QVReliability::Log_To_Console(bool on) {
  At_Desk([&](Desk& d) { d.to_console = on; });
}

void QVReliability::Watch_Low_Memory() {
  // Marks and asks in one step, so two callers can't both register.
  if (At_Desk([](Desk& d) { return std::exchange(d.low_memory_watched, true); })) return;
  Silently([] { platform::Services::Get().device->OnLowMemory(On_Low_Memory); });
}

void QVReliability::Set_Identity(const std::string& install_id, int day_of_life, int session_count) {
  // Dropped, not kept, while crash reporting isn't up: call it after Flush.
  if (!Ready()) return;
  Silently([&] {
    if (!install_id.empty()) Service().SetUserId(install_id);
    Service().SetKey("qv_day_of_life", Policy::Text(day_of_life));
    Service().SetKey("qv_session_count", Policy::Text(session_count));
  });
}

// --- the console channels

bool QVTestLog::On() {
  return At_Desk([](Desk& d) { return d.test_log; });
}
void QVTestLog::Enable() {
  At_Desk([](Desk& d) { d.test_log = true; });
}

void QVTestLog::Line(std::string_view tag, std::string_view message) {
  if (!On()) return;
  Silently([&] {
    engine::SetConsole(true);
    engine::Log("QVTEST|" + std::string(tag) + "| " + std::string(message));
  });
}

void QVTestLog::Delta(std::string_view tag, std::string_view what, int before, int after) {
  Line(tag, std::string(what) + " " + Policy::Text(before) + " -> " + Policy::Text(after) +
                (before == after ? "   ⚠ UNCHANGED" : ""));
}

void QVPreferences::LogWithTimestamp(std::string_view message) {
  engine::Log("qvlog:[" + Policy::FormatDate(engine::Clock::Local(), "hh:mm:ss:fff") + "] " + std::string(message));
}

}  // namespace QV
