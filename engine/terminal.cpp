/*
 * Writes lines to the standard error stream, one thread at a time under a single lock. While a
 * Hush lives, that descriptor leads to /dev/null and the lines gather in a string, which the
 * destructor prints once the terminal is back.
 */
#include "engine/terminal.h"

#include <fcntl.h>
#include <unistd.h>

#include <cstdio>
#include <mutex>
#include <optional>
#include <string>

namespace engine {
namespace {

std::mutex terminal_lock;
// On the heap and not freed, so lines may still come while statics are destroyed at exit.
std::optional<std::string>& waiting = *new std::optional<std::string>;  // while somebody is hushed

}  // namespace

void Say(std::string_view line) {
  const std::lock_guard hold(terminal_lock);
  if (waiting)
    waiting->append(line).append(1, '\n');
  else
    std::fprintf(stderr, "%.*s\n", static_cast<int>(line.size()), line.data());
}

Hush::Hush() : terminal_(dup(STDERR_FILENO)) {
  const std::lock_guard hold(terminal_lock);
  const int nowhere = open("/dev/null", O_WRONLY | O_CLOEXEC);
  if (terminal_ < 0 || nowhere < 0) return;
  dup2(nowhere, STDERR_FILENO);
  close(nowhere);
  waiting.emplace();
}

Hush::~Hush() {
  const std::lock_guard hold(terminal_lock);
  if (!waiting) return;
  dup2(terminal_, STDERR_FILENO);
  close(terminal_);
  std::fputs(waiting->c_str(), stderr);
  waiting.reset();
}

}  // namespace engine
