#pragma once
#include <exception>
#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace engine {

// Who is told of a failure that a guard caught: the site ("Class.Method") and what was thrown. The game's error
// reports stand behind it; until they do, it goes to the log.
using FailureSink = std::function<void(std::string_view site, std::string_view what)>;
void SetFailureSink(FailureSink sink);
void ReportFailure(std::string_view site, std::string_view what);

void Log(std::string_view line);            // the console line, also kept for the tests' driver
void SetConsole(bool on);                   // off: lines are only kept
std::vector<std::string> TakeLog();         // since last asked
std::string TypeName(const char* mangled);  // "Sprite", from typeid(…).name()

// Runs fn; when it throws, reports the failure under its site and answers the fallback instead.
template <class T, class Fn>
auto Guard(const char* site, T fallback, Fn&& fn) -> std::common_type_t<T, std::invoke_result_t<Fn>> {
  try {
    return std::forward<Fn>(fn)();
  } catch (const std::exception& e) {
    ReportFailure(site, e.what());
  } catch (...) {
    ReportFailure(site, "unknown error");
  }
  return fallback;
}

// The same for work without an answer; true when it ran to its end.
template <class Fn>
bool Guard(const char* site, Fn&& fn) {
  try {
    std::forward<Fn>(fn)();
    return true;
  } catch (const std::exception& e) {
    ReportFailure(site, e.what());
  } catch (...) {
    ReportFailure(site, "unknown error");
  }
  return false;
}

// For what runs every frame or for every dot: the first failure is reported, the rest pass in silence.
template <class Fn>
bool GuardOnce(const char* site, bool& reported, Fn&& fn) {
  try {
    std::forward<Fn>(fn)();
    return true;
  } catch (const std::exception& e) {
    if (!std::exchange(reported, true)) ReportFailure(site, e.what());
  }
  return false;
}

}  // namespace engine
