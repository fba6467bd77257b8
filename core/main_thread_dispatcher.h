#pragma once
#include <functional>
#include <future>

#include "core/component.h"

namespace QV {

// Runs on the main thread, in its next frame, what any thread hands in. One queue for the process: work waits in it
// while no dispatcher is on.
class QVMainThreadDispatcher final : public QVComponent {
 public:
  static void Enqueue(std::function<void()> action);
  static void Enqueue(engine::Routine routine);                         // started on the dispatcher
  static std::future<bool> EnqueueAsync(std::function<void()> action);  // true once it ran, or what it threw; asleep

  static bool Exists();
  static QVMainThreadDispatcher& Instance();  // throws when there is none; asleep

 protected:
  void OnCreate() override;
  void OnFrame() override;
};

}  // namespace QV
