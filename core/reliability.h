#pragma once
#include <exception>
#include <string>
#include <string_view>

#include "engine/guard.h"

namespace QV {

// Where handled failures go: buffered until crash reporting is up, each site once a launch where a caller asks so.
struct QVReliability {
  static void Report(std::string_view site, std::string_view detail);
  static void Report(std::string_view site, const std::exception& error) { Report(site, error.what()); }
};

// A console line for testers, "QVTEST|TAG| message", only while the tester log is on.
struct QVTestLog {
  static bool On();
  static void Line(std::string_view tag, std::string_view message);
};

}  // namespace QV
