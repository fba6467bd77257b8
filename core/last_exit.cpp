#include "core/last_exit.h"

#include "base/dates.h"
#include "core/stored.h"
#include "engine/time.h"

namespace QV {
namespace {

constexpr Stored<std::string> kLastExit{"last_exit"}, kScreen{"last_exit_screen_state"};

}  // namespace

void QVLastExit::Note() { kLastExit.Set(Policy::FormatInstant(engine::Clock::Utc())); }

std::optional<double> QVLastExit::Seconds_Away() {
  const std::string stamp = kLastExit.Get();
  if (const auto left = Policy::ParseInstant(stamp)) return engine::Clock::Utc().SecondsSince(*left);
  const auto left = Policy::ParseDate(stamp, "dd-MM-yyyy HH:mm:ss");  // as an earlier version wrote it, in local time
  return left ? std::optional(engine::Clock::Local().SecondsSince(*left)) : std::nullopt;
}

void QVLastExit::Set_Screen(std::string_view screen) { kScreen.Set(screen); }
std::string QVLastExit::Screen() { return kScreen.Get(); }

}  // namespace QV
