#include "social/share_manager.h"

#include <utility>

#include "core/launch.h"
#include "engine/routine.h"

namespace QV {
namespace {

PerLaunch<int> pass_share_requested_level;

engine::Routine After_Real_Seconds(float delay, std::function<void()> action) {
  co_await engine::RealSeconds{delay};
  if (action) action();
}

}  // namespace

void QVShareManager::Share_App() {}
bool QVShareManager::Share_Card(const Policy::ShareCards::Moment& /*moment*/, std::string_view /*from*/) {
  return false;
}
void QVShareManager::Share_Card_After(const Policy::ShareCards::Moment& /*moment*/, float delay,
                                      std::string_view /*from*/, std::function<void()> fallback) {
  Run(After_Real_Seconds(delay, std::move(fallback)));
}
bool QVShareManager::Share_Latest_Card(std::string_view /*from*/) { return false; }
void QVShareManager::Share_Medal(float /*settle_delay*/) {}
void QVShareManager::Screenshot_Success_Share() {}
void QVShareManager::Release_Capture() {}

void QVShareManager::Request_Pass_Share(int level) {
  *pass_share_requested_level = level;
  Pass_Share_Holds_Banner = level > 0;
}

bool QVShareManager::Take_Pass_Share_Request(int level) {
  const int requested = std::exchange(*pass_share_requested_level, 0);
  return level > 0 && level == requested;
}

void QVShareManager::Log_Share_Event(std::string_view /*stage*/, std::string_view /*detail*/) {}
void QVShareManager::Prefetch_Link_Preview() {}

}  // namespace QV
