#include "remote/experiment_arms.h"

#include "core/preferences.h"
#include "core/testers.h"
#include "online.h"

namespace QV {
namespace {

struct ArmsTest : OnlineTest {
  static constexpr const char* kJumpOpen =
      R"({"policy_id":"open","jump_ahead_enabled":true,"jump_ahead_percent":100,"holdout_percent":100})";
  ~ArmsTest() override { QVTesters::Compiled_On = was_tester_build; }
  const bool was_tester_build = QVTesters::Compiled_On;
};

TEST_F(ArmsTest, TheCoreArmIsDrawnAtTheFirstLaunchForGood) {
  Configure({{"core_v1", kJumpOpen}});
  Launch();
  EXPECT_EQ(QVExperiments::Arm("core717"), "holdout") << "drawn by the first record";
  EXPECT_FALSE(QVExperiments::Simple_Mode(state()));
  EXPECT_EQ(QVExperiments::Experiment_Days_Json(), R"({"core717":"2026-03-06"})");

  Set_Time(2026, 3, 7);
  Launch();
  EXPECT_EQ(QVExperiments::Experiments_Json(), R"({"core717":"holdout"})");
  EXPECT_EQ(QVExperiments::Day("core717"), "06_03_2026");

  ZSecurePrefs::DeleteKey("exp_core717_arm");
  Launch();
  EXPECT_EQ(QVExperiments::Arm("core717"), "holdout") << "drawn again with the record of the cache";
  EXPECT_FALSE(QVExperiments::Simple_Mode(state()));
}

TEST_F(ArmsTest, OtherArmsAreDrawnWhenFirstAskedForOnTheInstallDay) {
  Configure({{"core_v1", kJumpOpen}});
  Launch();
  EXPECT_FALSE(ZSecurePrefs::HasKey("exp_jump717_arm")) << "nobody asked";
  EXPECT_TRUE(QVExperiments::Treatment_On(state(), "jump717"));
  EXPECT_EQ(ZSecurePrefs::GetString("exp_jump717_arm"), "jump");
  EXPECT_EQ(service.analytics.properties["exp_jump717"], "jump");

  Set_Time(2026, 3, 7);
  Launch();
  EXPECT_TRUE(QVExperiments::Treatment_On(state(), "jump717")) << "kept";
  EXPECT_FALSE(QVExperiments::Treatment_On(state(), "phoenix717"));
  ZSecurePrefs::DeleteKey("exp_jump717_arm");
  Launch();
  EXPECT_FALSE(QVExperiments::Treatment_On(state(), "jump717")) << "the install day is over";
  EXPECT_FALSE(ZSecurePrefs::HasKey("exp_jump717_arm"));
}

TEST_F(ArmsTest, TestersOverrideTheCoreArm) {
  Launch();
  QVTesters::Compiled_On = false;
  EXPECT_FALSE(QVExperiments::Set_Override("holdout"));
  QVTesters::Compiled_On = true;
  EXPECT_TRUE(QVExperiments::Set_Override("holdout"));
  EXPECT_FALSE(QVExperiments::Simple_Mode(state()));
  EXPECT_EQ(ZSecurePrefs::GetInt("qv_tester_touched"), 1);
  EXPECT_TRUE(QVExperiments::Set_Override("HOLDOUT")) << "no choice: clears it";
  EXPECT_EQ(QVExperiments::Experience_Arm(), "simple");
}

}  // namespace
}  // namespace QV
