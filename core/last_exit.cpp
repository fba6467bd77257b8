#include "core/last_exit.h"

#include "base/dates.h"
#include "core/stored.h"
#include "engine/time.h"

namespace QV {
namespace {

constexpr Stored<std::string> kLastExit{"last_exit"}, kScreen{"last_exit_screen_state"};
constexpr const char* kExitForm = "dd-MM-yyyy HH:mm:ss";

}  // namespace

void QVLastExit::Note() { kLastExit.Set(Policy::FormatDate(engine::Clock::Local(), kExitForm)); }

std::optional<double> QVLastExit::Seconds_Away() {
  const auto left = Policy::ParseDate(kLastExit.Get(), kExitForm);
  return left ? std::optional(engine::Clock::Local().SecondsSince(*left)) : std::nullopt;
}

void QVLastExit::Set_Screen(std::string_view screen) { kScreen.Set(screen); }
std::string QVLastExit::Screen() { return kScreen.Get(); }

}  // namespace QV
