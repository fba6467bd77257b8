/*
 * Passes caught failures to the sink, or to the log while there is none, and keeps the latest log
 * lines until TakeLog empties them. One lock covers the kept lines and the console switch.
 */
#include "engine/guard.h"

#include <cxxabi.h>

#include <cstdlib>
#include <deque>
#include <memory>
#include <mutex>

#include "engine/terminal.h"

namespace engine {
namespace {

constexpr std::size_t kKeptLines = 5000;

// Like the kept lines, allocated and never destroyed, so it still exists for code that runs while
// the program's statics are being torn down.
FailureSink& sink = *new FailureSink;
bool console = true;
std::mutex log_lock;  // platform answers log from their own threads
std::deque<std::string>& kept = *new std::deque<std::string>;

}  // namespace

void SetFailureSink(FailureSink to) { sink = std::move(to); }

void ReportFailure(std::string_view site, std::string_view what) {
  if (!sink) return Log(std::string(site) + ": " + std::string(what));
  try {
    // Called without the log's lock, so the sink may itself call Log; that mutex cannot be taken
    // twice by one thread.
    sink(site, what);
  } catch (...) {
    Log(std::string(site) + ": " + std::string(what) + " (and its report failed)");
  }
}

void Log(std::string_view line) {
  const std::lock_guard hold(log_lock);
  if (console) Say(line);
  kept.emplace_back(line);
  if (kept.size() > kKeptLines) kept.pop_front();
}

void SetConsole(bool on) {
  const std::lock_guard hold(log_lock);
  console = on;
}

std::vector<std::string> TakeLog() {
  const std::lock_guard hold(log_lock);
  std::vector<std::string> lines(kept.begin(), kept.end());
  kept.clear();
  return lines;
}

std::string TypeName(const char* mangled) {
  int status = 0;
  const std::unique_ptr<char, void (*)(void*)> readable(abi::__cxa_demangle(mangled, nullptr, nullptr, &status),
                                                        std::free);
  const std::string name = readable ? readable.get() : mangled;
  const auto scope = name.rfind("::");
  return scope == std::string::npos ? name : name.substr(scope + 2);
}

}  // namespace engine
