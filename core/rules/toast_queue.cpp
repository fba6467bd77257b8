/*
 * Judges an incoming toast against the one showing and those waiting, and answers questions of
 * timing; it keeps no state, so the caller holds the queue and acts on the answer.
 */
#include "core/rules/toast_queue.h"

#include <algorithm>

#include "base/numbers.h"

namespace QV::Policy {

std::string_view ToastQueue::Decide(bool toast_live, std::string_view live_message,
                                    std::span<const std::string> pending, std::string_view incoming) {
  if (incoming.empty()) return "drop_empty";
  const auto repeats = [&](std::string_view message) { return Matches(incoming, message); };
  if (repeats(live_message) || std::ranges::any_of(pending, repeats)) return "drop_duplicate";
  // A free screen isn't enough: with older ones waiting, the new one queues behind them.
  if (!toast_live && pending.empty()) return "show_now";
  return pending.size() < 2 ? "queue" : "queue_evict_oldest";
}

bool ToastQueue::Matches(std::string_view a, std::string_view b) {
  return !a.empty() && !b.empty() && Trim(a) == Trim(b);
}

bool ToastQueue::IsStale(double queued_at_seconds, double now_seconds) { return now_seconds - queued_at_seconds >= 12; }

float ToastQueue::NextAttemptDelay(float toast_out_seconds) { return std::max(0.f, toast_out_seconds) + 0.1f; }

}  // namespace QV::Policy
