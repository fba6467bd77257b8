#pragma once
#include <span>
#include <string>
#include <string_view>

namespace QV::Policy {

// Toasts never pile up or repeat: at most two wait behind the one on screen.
struct ToastQueue {
  // "drop_empty", "drop_duplicate", "show_now", "queue" or "queue_evict_oldest"; pending runs from the oldest on.
  static std::string_view Decide(bool toast_live, std::string_view live_message, std::span<const std::string> pending,
                                 std::string_view incoming);
  static bool Matches(std::string_view a, std::string_view b);
  static bool IsStale(double queued_at_seconds, double now_seconds);
  static float NextAttemptDelay(float toast_out_seconds);
};

}  // namespace QV::Policy
