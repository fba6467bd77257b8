#include "core/reliability.h"

#include <gtest/gtest.h>

#include <thread>

#include "core/preferences.h"
#include "platform/stand_ins.h"
#include "tests/phone.h"

namespace QV {
namespace {

class Reliability : public testing::Test {
 protected:
  void SetUp() override { phone.Launch(0.1); }  // crash reporting never comes up by itself here
  auto received() { return platform::StandIns::Get().crash_reports.received(); }
  Phone phone;
};

TEST_F(Reliability, KeepsTheFirstReportsUntilTheServiceIsUp) {
  QVReliability::Set_Identity("install", 1, 1);
  // The warning comes while the service is still down, yet it has to be counted and delivered
  // later as "1".
  platform::StandIns::Get().device.low_memory();
  for (int i = 0; i < 40; ++i) QVReliability::Report("QVMenu.Open", "view " + std::to_string(i));
  EXPECT_TRUE(received().failures.empty() && received().keys.empty());

  QVReliability::Flush();
  const auto flushed = received();
  // Of the 40 reports the first 32 are kept. The other 8 are dropped and become a single extra
  // entry, which makes 33.
  ASSERT_EQ(flushed.failures.size(), 33u) << "32 and a word about the rest";
  EXPECT_EQ(flushed.failures[0], "QVMenu.Open: view 0");
  EXPECT_EQ(flushed.lines[0], "handled at QVMenu.Open: view 0");
  EXPECT_EQ(flushed.keys.at("qv_where"), "QVReliability.Flush");
  EXPECT_EQ(flushed.keys.at("qv_low_memory_warnings"), "1");

  engine::Guard("QVMenu.Close", [] { throw std::runtime_error("no card"); });
  EXPECT_EQ(received().failures.back(), "no card") << "guards report here, and now at once";
  EXPECT_EQ(received().lines.back(), "handled at QVMenu.Close");
  QVReliability::Set_Identity("install", 3, 9);
  EXPECT_EQ(received().user_id, "install");
  EXPECT_EQ(received().keys.at("qv_day_of_life"), "3");
}

// Four threads with 8 reports each make 32, exactly what can be held back. So nothing is dropped
// for want of room, and a smaller number means a report was lost while Flush ran.
TEST_F(Reliability, LosesNoReportOfOtherThreadsWhileTheServiceComesUp) {
  std::vector<std::thread> threads;
  for (int i = 0; i < 4; ++i)
    threads.emplace_back([] {
      for (int report = 0; report < 8; ++report) QVReliability::Report("Ads.Answer", "late");
    });
  QVReliability::Flush();
  for (std::thread& thread : threads) thread.join();
  EXPECT_EQ(received().failures.size(), 32u);
}

TEST_F(Reliability, ReportsWhatEveryFrameRepeatsOnceALaunch) {
  QVReliability::Flush();
  for (int frame = 0; frame < 3; ++frame) QVReliability::ReportOncePerLaunch("gear_update", "Gear.OnFrame", "no ring");
  EXPECT_EQ(received().failures.size(), 1u);
  phone.Launch(0.1);
  QVReliability::Flush();
  QVReliability::ReportOncePerLaunch("gear_update", "Gear.OnFrame", "no ring");
  EXPECT_EQ(received().failures.size(), 2u);
}

TEST_F(Reliability, WritesTheTestersLinesOnlyForThem) {
  // Throws away what the launch has logged, so that only the lines below are looked at.
  engine::TakeLog();
  QVTestLog::Line("ARC", "hidden");
  EXPECT_TRUE(engine::TakeLog().empty());
  QVTestLog::Enable();
  QVTestLog::Delta("SKIPS", "skips", 3, 3);
  QVTestLog::Delta("SKIPS", "skips", 3, 4);
  Phone::Set_Time(2026, 3, 6, 14, 5);
  QVPreferences::LogWithTimestamp("ready");
  const auto lines = engine::TakeLog();
  ASSERT_EQ(lines.size(), 3u);
  EXPECT_EQ(lines[0], "QVTEST|SKIPS| skips 3 -> 3   ⚠ UNCHANGED");
  EXPECT_EQ(lines[1], "QVTEST|SKIPS| skips 3 -> 4");
  // The clock was set to 14:05 and the line says 02:05, as the stamp counts twelve hours.
  EXPECT_EQ(lines[2], "qvlog:[02:05:00:000] ready");
}

}  // namespace
}  // namespace QV
