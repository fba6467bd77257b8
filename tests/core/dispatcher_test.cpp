/*
 * Queues work from a second thread and checks that the frames of the main thread run it in order,
 * and that a job that throws does not hold up those behind it.
 */
#include <gtest/gtest.h>

#include <thread>

#include "core/main_thread_dispatcher.h"
#include "tests/phone.h"

namespace QV {
namespace {

TEST(Dispatcher, RunsTheWorkOfAllThreadsInTheNextFrame) {
  Phone phone;
  phone.Launch(Phone::kToMenu);
  std::string ran;
  const auto main_thread = std::this_thread::get_id();
  std::future<bool> failed;
  std::thread([&] {
    // A letter is noted only on the main thread, so work run elsewhere would be missing from the
    // string. The jobs copy this lambda because its thread has ended before they run.
    const auto note = [&](char c) {
      if (std::this_thread::get_id() == main_thread) ran += c;
    };
    QVMainThreadDispatcher::Enqueue([=] { note('a'); });
    QVMainThreadDispatcher::Enqueue([] { throw std::runtime_error("no view"); });
    QVMainThreadDispatcher::Enqueue([=] {
      note('b');
      // Work queued by a running job waits for the following frame, hence "ab" first and "abc"
      // later.
      QVMainThreadDispatcher::Enqueue([=] { note('c'); });
    });
    failed = QVMainThreadDispatcher::EnqueueAsync([] { throw std::runtime_error("no view"); });
  }).join();
  EXPECT_EQ(ran, "");
  phone.Play(Phone::kFrame);
  EXPECT_EQ(ran, "ab") << "a failure stops only itself";
  EXPECT_THROW(failed.get(), std::runtime_error);
  phone.Play(Phone::kFrame);
  EXPECT_EQ(ran, "abc");
}

}  // namespace
}  // namespace QV
