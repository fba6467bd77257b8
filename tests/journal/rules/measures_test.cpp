#include "journal/rules/measures.h"

#include <gtest/gtest.h>

#include <cmath>

#include "base/numbers.h"
#include "journal/rules/codes.h"
#include "journal/rules/level_curve.h"

namespace QV::Policy {
namespace {

TEST(Codes, AreExact) {
  EXPECT_EQ(EventNames::OfferShown("rewarded_skip"), "offer_rewarded_skip_shown");
  EXPECT_TRUE(OfferKeys::IsValid("share"));
  EXPECT_FALSE(OfferKeys::IsValid("Share"));
  EXPECT_FALSE(OfferKeys::IsValid(""));
  EXPECT_EQ(ConfigFetch::ResultCode("Failure", "Error"), "error");
  EXPECT_EQ(ConfigFetch::ResultCode("Failure", "Throttled"), "throttled");
  EXPECT_EQ(ConfigFetch::ResultCode("", "Throttled"), "unknown");
  EXPECT_EQ(ConfigFetch::SourceCode(5, 5), "cache");
  EXPECT_EQ(AdNoFill::ValueFor("load_failed"), 5);
  EXPECT_EQ(AdNoFill::ValueFor("other"), 0);
  EXPECT_EQ(FirstSession::ClampSeconds(90000), 86400);
  const std::pair<int, const char*> days[] = {{0, "jj_1_day_user"},  {2, "jj_3_day_user"},     {7, "jj_7_day_user"},
                                              {8, "jj_10_day_user"}, {180, "jj_180_day_user"}, {181, ""}};
  for (const auto& [day, event] : days) EXPECT_EQ(EventNames::DayUser(day), event) << day;
}

TEST(Codes, CountWithinBounds) {
  EXPECT_EQ(MoreMenu::Increment(-5), 1);
  EXPECT_EQ(MoreMenu::Increment(1'000'000), 1'000'000);
  EXPECT_EQ(MoreMenu::Json(std::vector{3, 0, 12}), R"({"daily":3,"stats":12})");
  EXPECT_EQ(LevelCredit::Json(std::vector{0, -1, 5}), "{}");
  EXPECT_EQ(LevelCredit::Raise(-3, 0), 0);
  EXPECT_EQ(LevelCredit::Raise(40, 31), 40);
}

TEST(ShownThrottle, CountsALevelOnceADay) {
  const auto next_day = ShownThrottle::OncePerLevelPerDay("06_03_2025|30,31", 31, "07_03_2025");
  EXPECT_TRUE(next_day.due);
  EXPECT_EQ(next_day.updated, "07_03_2025|31");
  EXPECT_FALSE(ShownThrottle::OncePerLevelPerDay("07_03_2025|30,31", 31, "07_03_2025").due);
  std::string stored;
  for (int level = 1; level <= 65; ++level) stored = ShownThrottle::OncePerLevelPerDay(stored, level, "d").updated;
  EXPECT_TRUE(ShownThrottle::OncePerLevelPerDay(stored, 1, "d").due);
  EXPECT_FALSE(ShownThrottle::OncePerLevelPerDay(stored, 2, "d").due);
}

TEST(LevelCurve, KeepsDaysOfEveryVersion) {
  for (const char* stored : {"7,2,0,1,30", "7,2,0,1,30,1,2,3,4", "12,3,1,0,0,1,11,0,0,0,0,0,0,0",
                             "12,3,1,0,0,1,11,0,0,0,0,0,0,0,1", "12,3,1,0,0,1,11,0,0,0,0,0,0,0,0,2"})
    EXPECT_EQ(LevelCurve::FormatDay(*LevelCurve::ParseDay(stored)), stored);
  EXPECT_FALSE(LevelCurve::ParseDay("7,2,0,1"));

  auto old = *LevelCurve::ParseDay("7,2,0,1,30");
  EXPECT_TRUE(LevelCurve::Apply(old, "p", 1) && LevelCurve::Apply(old, "fz", 1));
  EXPECT_EQ(LevelCurve::FormatDay(old), "7,2,0,1,30");

  auto day = LevelCurve::NewDay(12, 0);
  EXPECT_FALSE(LevelCurve::Apply(day, "cont", 1));
  for (const auto& [field, amount] : std::vector<std::pair<const char*, int>>{
           {"lvl", 9}, {"f", 3}, {"ads", 1}, {"p", 11}, {"mt", 0}, {"k", -4}, {"sec", INT32_MAX}, {"sec", 5}})
    EXPECT_TRUE(LevelCurve::Apply(day, field, amount));
  std::string json;
  LevelCurve::AppendDayJson(json, day);
  EXPECT_EQ(json, R"({"lvl":12,"f":3,"ads":1,"s":0,"sec":2147483647,"l0":12,"p":11,"k":0,"dp":0,)"
                  R"("fz":0,"fk":0,"fr":0,"fq":0,"fa":0})");
  LevelCurve::Apply(day, "sm", 5);
  EXPECT_EQ(day.Sm, 3);

  EXPECT_EQ(LevelCurve::DaysPlayedIndexAt("03_05_2025,,03_07_2025,03_05_2025", "03_09_2025"), 2);
  EXPECT_EQ(LevelCurve::DaysPlayedIndexAt("", "03_09_2025"), 0);
  EXPECT_EQ(LevelCurve::LevelsAdvanced(-3, 5), 5);
  EXPECT_EQ(LevelCurve::LevelsAdvanced(5, 5), 0);
}

TEST(LevelCurve, MergesPassRecords) {
  using Record = std::vector<int>;
  const Record full = LevelCurve::PassRecord(3, 95, 80, 0, 1, 1), brief = LevelCurve::PassRecord(5, 60, -1, 0, 1, 1);
  EXPECT_EQ(LevelCurve::FormatPass(full), "3:95:80:0:1:1");
  EXPECT_EQ(LevelCurve::PassJson(brief), "[5,60]");
  EXPECT_EQ(LevelCurve::MergePass(full, brief), (Record{5, 95, 80, 0, 1, 1}));
  EXPECT_EQ(LevelCurve::MergePass(brief, full), full);
  EXPECT_EQ(LevelCurve::MergePass(brief, Record{2, 70}), (Record{5, 70}));
  EXPECT_EQ(LevelCurve::MergePass(full, Record{1, 99, 20, 4, 0, 0}), (Record{3, 99, 80, 4, 0, 0}));
  EXPECT_EQ(LevelCurve::MergePass({}, brief), brief);
  EXPECT_EQ(LevelCurve::MergePass(full, {}), full);
  EXPECT_EQ(LevelCurve::ParsePass(Split("3:95:80:0", ':')), (Record{3, 95}));
  EXPECT_EQ(LevelCurve::ParsePass(Split("3", ':')), (Record{3, 0}));
  EXPECT_EQ(LevelCurve::DaysOnLevel(DateTime::Of(2025, 3, 7, 23, 50), DateTime::Of(2025, 3, 8, 0, 10)), 1);
}

TEST(ActiveTime, CreditsAtMostTenMinutesAnAttempt) {
  EXPECT_EQ(ActiveTime::Bank(420, ActiveTime::Credit(0, 900)), 1020);
  EXPECT_EQ(ActiveTime::Credit(300, 420), 300);
  EXPECT_EQ(ActiveTime::Credit(600, 5), 0);
  EXPECT_EQ(ActiveTime::Credit(0, -5), 0);
  EXPECT_EQ(ActiveTime::Bank(0, 12.5), 13);
  EXPECT_EQ(ActiveTime::Bank(INT32_MAX, 9), INT32_MAX);
  EXPECT_EQ(ActiveTime::AtPass(false, 40), -1);
  EXPECT_EQ(ActiveTime::ReportedCurrent(false, 0, 0, false, 0), 0);
  EXPECT_EQ(ActiveTime::ReportedCurrent(false, 0, 0, false, 2), -1);
}

TEST(Measures, TellFramesLaunchesAndInputs) {
  EXPECT_EQ(FrameRate::BucketFor(0.0185f), 2);
  EXPECT_EQ(FrameRate::BucketFor(0.0186f), 3);
  EXPECT_EQ(FrameRate::BucketFor(2), 7);
  EXPECT_EQ(FrameRate::BucketFor(NAN), 7);
  EXPECT_EQ(FrameRate::SustainedFps(std::vector{0, 0, 50, 30, 20, 0, 0, 0}), 60);
  EXPECT_EQ(FrameRate::SustainedFps(std::vector{0, 0, 10, 10, 30, 50, 0, 0}), 30);
  EXPECT_EQ(FrameRate::SustainedFps(std::vector{0, 1}), 90);
  EXPECT_EQ(FrameRate::SustainedFps({}), 0);
  EXPECT_EQ(FirstPlayable::Classify(7, -1, -1, 2, 9, 1), "played");
  EXPECT_EQ(FirstPlayable::Classify(-1, 1, -1, 2, 9, 1), "ad_blocked");
  EXPECT_EQ(FirstPlayable::Classify(-1, 1, 2, 3, 3.5f, 1), "load_stall");
  EXPECT_EQ(FirstPlayable::Classify(-1, 1, 2, 3, 10, 1), "looked_and_left");
  EXPECT_EQ(InputProvenance::Classify(false, 0.35f, 0.35f), "touch");
  EXPECT_EQ(InputProvenance::Classify(false, -1, 0.35f), "none");
  EXPECT_EQ(InputProvenance::Classify(true, 0, 0.35f), "keyboard");
}

TEST(Sessions, ContinueAfterAShortAbsence) {
  using Action = SessionRules::ResumeAction;
  EXPECT_EQ(SessionRules::OnResume(true, 30, false, false, false, true), Action::Continue);
  EXPECT_EQ(SessionRules::OnResume(true, 90, false, false, false, true), Action::NewSession);
  EXPECT_EQ(SessionRules::OnResume(true, 1200, true, false, false, true), Action::Continue);
  EXPECT_EQ(SessionRules::OnResume(true, 1860, true, false, false, true), Action::NewSession);
  EXPECT_EQ(SessionRules::OnResume(true, 30, false, true, false, true), Action::NewSession);
  EXPECT_EQ(SessionRules::OnResume(true, -1, false, false, true, true), Action::NewSession);
  EXPECT_EQ(SessionRules::OnResume(true, 30, false, false, true, true), Action::None);
  EXPECT_EQ(SessionRules::OnResume(false, 90, false, false, false, false), Action::None);
  EXPECT_EQ(SessionMode::Resolve(true, true, true, true), 2);
  EXPECT_EQ(SessionMode::FromRecord(Split("0:9:60:1:4:1:3", ':')), 3);
  for (const char* record : {"0:9:60:1:4:1:7", "0:9:60:1:4:1:x", "0:9:60:1:4:1"})
    EXPECT_EQ(SessionMode::FromRecord(Split(record, ':')), 0);
}

}  // namespace
}  // namespace QV::Policy
