#include "telemetry/rules/sync_rules.h"

#include <gtest/gtest.h>

#include <vector>

#include "telemetry/rules/frame_stats.h"
#include "telemetry/rules/install_referrer.h"
#include "telemetry/rules/sync_wire.h"

namespace QV::Policy {
namespace {

TEST(SyncRules, ReadWhatTheBackendAnswers) {
  struct Case {
    const char* body;
    bool drain, landed;
    int failed;
  };
  for (const auto& [body, drain, landed, failed] : {Case{R"({"ok":true,"failed":0})", true, true, 0},
                                                    {R"({"ok" : true, "failed": 2})", false, true, 2},
                                                    {R"({"ok":true})", true, true, 0},
                                                    {R"({"a":"ok","b":{"ok":true}})", true, true, 0},
                                                    {R"({"ok":true,"failed":-1})", false, true, -1},
                                                    {R"({"ok":true,"failed":99999999999})", true, true, 0},
                                                    {R"({"ok":false})", false, false, -1},
                                                    {R"({"ok":"true"})", false, false, -1},
                                                    {R"({"failed":0})", false, false, -1},
                                                    {R"({"ok")", false, false, -1},
                                                    {"", false, false, -1}}) {
    const auto verdict = IngestReply::Read(true, body);
    EXPECT_EQ(verdict.Drain, drain) << body;
    EXPECT_EQ(verdict.ProfileLanded, landed) << body;
    EXPECT_EQ(verdict.Failed, failed) << body;
  }
  EXPECT_FALSE(IngestReply::Read(false, R"({"ok":true})").ProfileLanded);
}

TEST(SyncRules, WaitLongerAfterEachFailure) {
  std::vector<int> waits;
  for (int failures = 0; failures <= 5; ++failures) waits.push_back(SyncRules::BackoffSeconds(failures));
  EXPECT_EQ(waits, (std::vector{0, 60, 120, 300, 900, 900}));
  EXPECT_EQ(SyncRules::SecondsBetweenSends(0, 300, 900), 300);
  EXPECT_EQ(SyncRules::SecondsBetweenSends(0, 60, 900), 120);
  EXPECT_EQ(SyncRules::SecondsBetweenSends(0, 0, 900), 900);
  EXPECT_EQ(SyncRules::SecondsBetweenSends(1, 300, 900), 900);
}

TEST(SyncRules, NameTheDevice) {
  EXPECT_EQ(DeviceCountry::Normalise(" de "), "DE");
  for (const char* none : {"IV", "D", "DEU", "1A", ""}) EXPECT_EQ(DeviceCountry::Normalise(none), "");
  EXPECT_EQ(DeviceLanguage::Code("Hugarian"), "hu");
  EXPECT_EQ(DeviceLanguage::Code("de"), "de");
  EXPECT_EQ(DeviceLanguage::Code("Klingon"), "other");
  EXPECT_EQ(DeviceLanguage::Code(" "), "unknown");
  EXPECT_EQ(BuildChannel::Resolve(false, false, true, "Adhoc"), "sandbox");
  EXPECT_EQ(BuildChannel::Resolve(false, false, false, "Adhoc"), "production");
}

TEST(InstallReferrer, TellsSourceAndChallenge) {
  struct Case {
    const char *referrer, *source;
    int level;
  };
  for (const auto& [referrer, source, level] : {Case{"utm_source%3Din_app_share%26l%3D12", "our_share", 12},
                                                {"utm_source=google-play&utm_medium=organic", "play_organic", 0},
                                                {"utm_source=a&utm_source=", "other_campaign", 0},
                                                {"utm_source=&l=0012", "none", 12},
                                                {"UTM_SOURCE=in_app_share&l=12345678", "none", 0},
                                                {"l=-5", "none", 0},
                                                {"xl=7&l=12a", "none", 0},
                                                {"", "none", 0}}) {
    EXPECT_EQ(InstallReferrer::ClassifySource(referrer), source) << referrer;
    EXPECT_EQ(InstallReferrer::ChallengeLevelFrom(referrer), level) << referrer;
  }
  EXPECT_EQ(InstallReferrer::PercentDecode("%41%zz%4"), "A%zz%4");
}

TEST(FrameStats, JudgeAMeasurement) {
  std::vector<float> frames(100, 16.0f);
  frames.insert(frames.begin(), 10, 40.0f);
  const auto summary = FrameStats::Summarise(frames);
  EXPECT_NEAR(summary.SeverePct, 9.1, 0.05);
  EXPECT_EQ(summary.P90Ms, 16);
  EXPECT_EQ(FrameStats::Verdict(summary), "BAD — dropping two-frame stutters");
  EXPECT_EQ(FrameStats::Verdict(FrameStats::Summarise({})), "NO DATA");
  const std::vector<float> ten{1, 2, 3, 4, 5, 6, 7, 8, 9, 10};
  EXPECT_EQ(FrameStats::Percentile(ten, 0.9f), 9);
  EXPECT_EQ(FrameStats::Percentile(ten, 0.95f), 10);
}

}  // namespace
}  // namespace QV::Policy
