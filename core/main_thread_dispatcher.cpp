#include "core/main_thread_dispatcher.h"

#include <mutex>
#include <stdexcept>

#include "core/launch.h"
#include "engine/guard.h"
#include "engine/routine.h"

namespace QV {
namespace {

using Work = std::function<void(QVMainThreadDispatcher&)>;

std::mutex queue_lock;
PerLaunch<std::vector<Work>> queue;
Ref<QVMainThreadDispatcher> instance;

void Append(Work work) {
  const std::lock_guard guard(queue_lock);
  queue->push_back(std::move(work));
}

}  // namespace

void QVMainThreadDispatcher::Enqueue(std::function<void()> action) {
  Append([action = std::move(action)](QVMainThreadDispatcher&) { action(); });
}

void QVMainThreadDispatcher::Enqueue(engine::Routine routine) {
  Append([routine = std::make_shared<engine::Routine>(std::move(routine))](QVMainThreadDispatcher& self) {
    self.Run(std::move(*routine));
  });
}

std::future<bool> QVMainThreadDispatcher::EnqueueAsync(std::function<void()> action) {
  const auto task =
      std::make_shared<std::packaged_task<bool()>>([action = std::move(action)] { return action(), true; });
  Enqueue([task] { (*task)(); });
  return task->get_future();
}

bool QVMainThreadDispatcher::Exists() { return static_cast<bool>(instance); }

QVMainThreadDispatcher& QVMainThreadDispatcher::Instance() {
  if (!instance) throw std::runtime_error("QVMainThreadDispatcher could not be found");
  return *instance;
}

void QVMainThreadDispatcher::OnCreate() {
  if (!instance) instance = this;
}

// What is handed in while this runs waits for the next frame.
void QVMainThreadDispatcher::OnFrame() {
  std::vector<Work> work;
  {
    const std::lock_guard guard(queue_lock);
    work.swap(*queue);
  }
  for (const auto& action : work) engine::Guard("QVMainThreadDispatcher.OnFrame", [&] { action(*this); });
}

}  // namespace QV
