// The toasts that wait for the slot.
#include "core/rules/toast_queue.h"

#include "base/numbers.h"
#include "core/alert_view.h"
#include "core/reliability.h"
#include "engine/time.h"

namespace QV {
namespace {

using engine::Guard;
using Policy::ToastQueue;

constexpr const char* kName = "in_game_progress_hud";
constexpr const char* kDrain = "Drain_Toast_Queue";  // a named timer: no scene change or collision stops it
constexpr float kSeconds = 2, kToastLeaves = 0.34f, kTryAgain = 0.5f;

}  // namespace

// An alert of another kind fills the slot too, but does not count as a live toast.
bool QVAlertViewManager::Toast_Live() const { return alert_view && alert_view->kind == AlertKind::Toast; }

std::vector<std::string> QVAlertViewManager::Pending_Toast_Messages() const {
  std::vector<std::string> messages;
  for (const Pending_Toast& toast : pending_toasts) messages.push_back(toast.Message);
  return messages;
}

void QVAlertViewManager::Show_Toast(std::string_view message) {
  Show_Toast(message, Policy::ProgressHud::ToastSecondsFor(message));
}

void QVAlertViewManager::Show_Toast(std::string_view message, float seconds) {
  Guard("QVAlertViewManager.Show_Toast", [&] {
    const std::string words(message);
    // The live message is handed over only while a toast is showing, since live_toast_message can
    // outlast the toast it names.
    const std::string_view decision =
        ToastQueue::Decide(Toast_Live(), Toast_Live() ? live_toast_message : "", Pending_Toast_Messages(), words);
    if (decision == "drop_empty") return;
    if (decision == "drop_duplicate") return QVTestLog::Line("TOAST_DUP", words);
    // A duration of zero or less becomes 2 seconds, for a queued toast as well as for one shown
    // now.
    if (seconds <= 0) seconds = kSeconds;
    if (decision == "show_now") return Put_Toast_In_Slot(words, seconds);
    // New toasts are appended, so the front is the oldest. The check for an empty queue keeps
    // front() and erase() valid whatever was decided.
    if (decision == "queue_evict_oldest" && !pending_toasts.empty()) {
      QVTestLog::Line("TOAST_EVICT", pending_toasts.front().Message);
      pending_toasts.erase(pending_toasts.begin());
    }
    // The real time noted here is what Drain_Toast_Queue later measures staleness by.
    pending_toasts.push_back({words, seconds, engine::Time::real_now()});
    QVTestLog::Line("TOAST_QUEUED", words + " (" + Policy::Text(static_cast<int>(pending_toasts.size())) + " waiting)");
    Drain_Toast_Queue_Soon();
  });
}

void QVAlertViewManager::Put_Toast_In_Slot(std::string_view message, float seconds) {
  live_toast_message = message;
  in_game_hud_delay = seconds;
  Create_Alert_View(AlertKind::Toast, "", message, "", kName);
}

void QVAlertViewManager::Drain_Toast_Queue_Soon() {
  Drain_Toast_Queue_Soon(ToastQueue::NextAttemptDelay(kToastLeaves));
}

void QVAlertViewManager::Drain_Toast_Queue_Soon(float delay) {
  Guard("QVAlertViewManager.Drain_Toast_Queue_Soon", [&] {
    // One timer serves the whole queue. A toast that arrives while it is pending does not push the
    // drain back.
    if (!pending_toasts.empty() && !TimerPending(kDrain)) Once(kDrain, delay, [this] { Drain_Toast_Queue(); });
  });
}

void QVAlertViewManager::Drain_Toast_Queue() {
  Guard("QVAlertViewManager.Drain_Toast_Queue", [&] {
    // Going backwards, an erase moves only entries already looked at. With three toasts, i is 2,
    // 1, 0; the test comes before the decrement, so the unsigned index is not used below zero.
    for (std::size_t i = pending_toasts.size(); i-- > 0;)
      if (ToastQueue::IsStale(pending_toasts[i].Queued_At, engine::Time::real_now())) {
        QVTestLog::Line("TOAST_STALE", pending_toasts[i].Message);
        pending_toasts.erase(pending_toasts.begin() + static_cast<std::ptrdiff_t>(i));
      }
    if (pending_toasts.empty()) return live_toast_message.clear();
    // Whatever alert holds the slot, the queue waits another half second and then checks again,
    // staleness included.
    if (alert_view) return Drain_Toast_Queue_Soon(kTryAgain);
    // A copy, because the erase below destroys the queued entry before its message is shown.
    const Pending_Toast next = pending_toasts.front();
    pending_toasts.erase(pending_toasts.begin());
    Put_Toast_In_Slot(next.Message, next.Seconds);
  });
}

void QVAlertViewManager::Restart_Toast_Drain() {
  // Without this, a pending timer would make the call below do nothing, and the old delay would
  // stand.
  CancelTimer(kDrain);
  Drain_Toast_Queue_Soon();
}

// The count is logged before the queue is emptied. The timer goes as well, so that no drain set
// for the old toasts runs on.
void QVAlertViewManager::Clear_Toast_Queue() {
  if (!pending_toasts.empty())
    QVTestLog::Line("TOAST_QUEUE_CLEARED",
                    Policy::Text(static_cast<int>(pending_toasts.size())) + " dropped on scene load");
  pending_toasts.clear();
  live_toast_message.clear();
  CancelTimer(kDrain);
}

}  // namespace QV
