/*
 * Collects ad earnings under a mutex until the main thread drains them.
 */
#include "ads/rules/ad_revenue_buffer.h"

#include <utility>

namespace QV::Policy {

bool AdRevenueBuffer::Capture(std::string_view format, std::int64_t micros, std::string_view currency, int precision) {
  if (micros < 1) return false;
  const std::lock_guard hold(gate);
  if (pending.size() >= MaxPending) pending.erase(pending.begin());
  pending.push_back({std::string(format), micros, std::string(currency), precision});
  return true;
}

std::vector<AdValueCapture> AdRevenueBuffer::Drain() {
  const std::lock_guard hold(gate);
  // The swap under the lock leaves an empty list, so no entry is handed out twice.
  return std::exchange(pending, {});
}

}  // namespace QV::Policy
