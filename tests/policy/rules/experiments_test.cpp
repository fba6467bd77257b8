/*
 * Checks how experiment arms are drawn, switched and reported, and how staged days and the
 * journey's points are worked out, by calling the rules directly with no game running. Several
 * tests change one policy step by step, so an expectation rests on the fields set above it. Where
 * an arm is asked for, an empty answer means that none is given.
 */
#include "policy/rules/experiments.h"

#include <gtest/gtest.h>

#include "policy/rules/core_policy.h"
#include "policy/rules/journey_day.h"

using namespace QV::Policy;

TEST(Experiments, DrawsTheSameArmForAnInstallEveryTime) {
  EXPECT_EQ(Experiments::Fnv1a32(""), 2166136261u);
  // The standard 32-bit FNV-1a result; another hash would move installs to other arms.
  EXPECT_EQ(Experiments::Fnv1a32("a"), 0xE40C292Cu);
  // A bucket is in when it lies below the percentage: 49 of 50 is, 50 is not. Below zero nobody is
  // in, above 100 everybody.
  EXPECT_TRUE(Experiments::InTreatment(49, 50));
  EXPECT_FALSE(Experiments::InTreatment(50, 50));
  EXPECT_FALSE(Experiments::InTreatment(0, -5));
  EXPECT_TRUE(Experiments::InTreatment(99, 250));

  CorePolicy core;
  EXPECT_EQ(Experiments::ArmToAssign("core717", "id", "", true, true, &core), "simple");
  core.holdout_percent = 100;
  EXPECT_EQ(Experiments::ArmToAssign("core717", "id", "", true, true, &core), "holdout");
  // An install that already has an arm is not drawn again, even with the holdout now at 100.
  EXPECT_EQ(Experiments::ArmToAssign("core717", "id", "simple", true, true, &core), "");
  EXPECT_EQ(Experiments::ArmToAssign("adgate717", "id", "", true, true, &core), "");

  core.midnight_percent = 2.25f;
  // 2.25 percent is 22.5 permille, rounded to 23; as a whole percentage it goes up to 3. Further
  // down, 0.04 percent is 0.4 permille and rounds to 0.
  EXPECT_EQ(Experiments::MidnightPermille(&core), 23);
  EXPECT_EQ(Experiments::PercentFor("midnight717", &core), 3);
  core.midnight_percent = 0.04f;
  EXPECT_EQ(Experiments::MidnightPermille(&core), 0);
}

TEST(Experiments, NewInstallsDrawOnlyWhileTheirWindowIsOpen) {
  CorePolicy core;
  // At 100 percent the draw cannot fail, so an empty arm below comes from the window or the
  // experiment itself.
  core.attlaunch_percent = core.adgate_percent = 100;
  core.midnight_percent = core.sticky_percent = 100;
  core.sticky_enabled = true;
  struct Case {
    const char* id;
    bool install_day, first_launch, ios;
    const char* arm;
  };
  // Rows of one experiment differ in a single flag from its first: adgate717 needs the install
  // day, attlaunch717 both the first launch and iOS.
  const Case cases[] = {
      {"adgate717", true, false, false, "peak"},
      {"adgate717", false, false, false, ""},
      {"attlaunch717", true, true, true, "launch"},
      {"attlaunch717", true, true, false, ""},
      {"attlaunch717", true, false, true, ""},
      {"midnight717", true, true, false, "thunder"},
      {"sticky717", false, false, false, "sticky"},
      {"jump717", true, true, true, ""},
      {"core717", true, true, true, ""},
      {"other", true, true, true, ""},
  };
  for (const Case& c : cases) {
    const Experiments::Install install{"id", "", true, c.install_day, c.first_launch, c.ios};
    EXPECT_EQ(Experiments::ArmOnFirstUse(c.id, install, &core), c.arm) << c.id;
  }
  Experiments::Install install{.Id = "id", .InstallDay = true, .FirstLaunch = true, .Ios = true};
  EXPECT_EQ(Experiments::ArmOnFirstUse("sticky717", install, &core), "") << "installed before experiments were";
  core.enabled = false;
  // Made new, so that the policy's main switch alone explains the empty arm.
  install.New = true;
  EXPECT_EQ(Experiments::ArmOnFirstUse("sticky717", install, &core), "");
}

TEST(Experiments, ATreatmentFollowsItsRemoteSwitch) {
  CorePolicy core;
  // Takes three things at once: the remote switch on, the treatment's own arm, and the last
  // argument false.
  EXPECT_FALSE(Experiments::TreatmentOn("jump717", "jump", &core, false));
  core.jump_ahead_enabled = true;
  EXPECT_TRUE(Experiments::TreatmentOn("jump717", "jump", &core, false));
  EXPECT_FALSE(Experiments::TreatmentOn("jump717", "control", &core, false));
  EXPECT_FALSE(Experiments::TreatmentOn("jump717", "jump", &core, true));

  // With no policy at hand, an install without an arm still plays the simple mode.
  EXPECT_TRUE(Experiments::SimpleModeActive(nullptr, "", false));
  EXPECT_FALSE(Experiments::SimpleModeActive(nullptr, "holdout", false));
  KillSwitch kill_switch;
  kill_switch.master_enabled = false;
  // The master switch alone does not turn the core off; its own policy must be off as well.
  EXPECT_FALSE(Experiments::CoreSwitchedOff(&kill_switch));
  kill_switch.policies.core = false;
  EXPECT_TRUE(Experiments::CoreSwitchedOff(&kill_switch));
  EXPECT_EQ(ExperienceOverride::EffectiveCoreArm("simple", "holdout", true), "holdout");
  EXPECT_EQ(ExperienceOverride::EffectiveCoreArm("simple", "holdout", false), "simple");
  // An unknown override is ignored even when overrides are allowed.
  EXPECT_EQ(ExperienceOverride::EffectiveCoreArm("simple", "other", true), "simple");
}

TEST(Experiments, ReportsArmsAsJson) {
  // The empty name is dropped with its value, and "c" is left out for want of one. Quotes and
  // control characters must come out escaped.
  const std::string ids[] = {"a", "", "b\"\x01", "c"}, values[] = {"1", "2", "x\n"};
  EXPECT_EQ(Experiments::MapJson(ids, values), R"({"a":"1","b\"\u0001":"x\n"})");
  EXPECT_EQ(Experiments::MapJson({}, values), "{}");
}

TEST(JourneyDay, AStagedDayReplacesTheRealOne) {
  // -1 means no staged day, so real day 4, counted from 1, becomes index 3; a staged 14 is used as
  // it is.
  EXPECT_EQ(JourneyDay::EffectiveIndex(4, -1), 3);
  EXPECT_EQ(JourneyDay::EffectiveIndex(4, 14), 14);
  EXPECT_EQ(JourneyDay::Label(5), "LIVE");
  EXPECT_EQ(JourneyDay::Label(7), "D7");
  EXPECT_EQ(JourneyDay::Simulated(-1), (JourneyDay::Inputs{0, 0, 1, true}));
  EXPECT_EQ(JourneyDay::Simulated(3), (JourneyDay::Inputs{3, 3, 4, false}));
}

TEST(ExpJourney, GuidesThroughTheFirstMonthInOrder) {
  const auto& points = ExpJourney::Points();
  // Stops the test here if the count is off, since the lines below index up to 14.
  ASSERT_EQ(points.size(), 15u);
  EXPECT_EQ(points[1].Name, "D0 · L15 · first interstitials and the banner");
  EXPECT_EQ(points[2].Name, "D0 · L20 · first fail to the menu");
  EXPECT_EQ(points[2].FailsTotal, 17);
  // After the last point comes -1, while an unknown name starts again at 0.
  EXPECT_EQ(ExpJourney::NextIndex(points[14].Name), -1);
  EXPECT_EQ(ExpJourney::NextIndex("nowhere"), 0);
  EXPECT_EQ(ExpJourney::PlayedDaysAgo(3), (std::vector{3, 2, 1}));
  EXPECT_EQ(ExpJourney::Timing(&points[0]), "L1-10's quick pass - no interstitials yet (install day: from L15).");
  EXPECT_EQ(ExpJourney::Timing(&points[1]), "Pass 1.75 s (install day's flat pass) - interstitial every 7 fails.");
  EXPECT_EQ(ExpJourney::Timing(&points[11]),
            "Pass 3.19 s (a plain 3.5 s pass on this day) - interstitial every 6 fails.");
}
