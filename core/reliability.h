#pragma once
#include <exception>
#include <string>
#include <string_view>

#include "engine/guard.h"

namespace QV {

// Where handled failures go, from any thread: to crash reporting, and until that is up into a buffer of 32. Never
// throws.
struct QVReliability {
  static void Report(std::string_view where, std::string_view detail);  // a failure described in words
  static void Caught(std::string_view where, std::string_view what);    // of an exception; what guards report
  static void Report(std::string_view where, const std::exception& caught) {
    Caught(where, caught.what());
  }  // "Class.Method"
  // For code that runs every frame: each key once a launch.
  static void ReportOncePerLaunch(std::string_view key, std::string_view where, std::string_view detail);

  static void Flush();  // crash reporting is up: sends what was kept, and from now on everything at once
  static bool Ready();
  static void Watch_Low_Memory();
  static void Set_Identity(const std::string& install_id, int day_of_life, int session_count);  // only when ready
  static void Log_To_Console(bool on);  // every report also as a console line
};

// A console line for testers, "QVTEST|TAG| message", only while the tester log is on.
struct QVTestLog {
  static bool On();
  static void Enable();  // until the end of the launch
  static void Line(std::string_view tag, std::string_view message);
  static void Delta(std::string_view tag, std::string_view what, int before, int after);
};

}  // namespace QV
