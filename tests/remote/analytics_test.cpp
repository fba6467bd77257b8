/*
 * Checks what the client reports to the analytics and crash-report services by reading back what
 * the service object received. Launch comes first in each test, since it brings the client up and
 * names the install. The install id is compared with the one kept in the preferences.
 */
#include "core/preferences.h"
#include "online.h"

namespace QV {
namespace {

using Parameters = std::vector<platform::Analytics::Parameter>;

TEST_F(OnlineTest, EventsCarryTextsIntegersAndNumbers) {
  Launch();
  QVFirebaseManager& client = this->client();
  // Returns an empty list if the event was not sent, so the comparison fails instead of reading
  // through a null pointer.
  const auto sent = [&](const char* name) {
    const auto* event = service.analytics.Find(name);
    return event ? event->parameters : Parameters{};
  };
  client.LogFirebaseAnalyticsEvent("a", "a");
  EXPECT_EQ(sent("a"), (Parameters{{"a", 1.0}}));
  client.LogFirebaseAnalyticsEventValue("b", "seconds", 2.5);
  EXPECT_EQ(sent("b"), (Parameters{{"seconds", 2.5}}));
  client.LogFirebaseAnalyticsEventFlagParam("share_validated", "share_validated", "phrase", "hi");
  EXPECT_EQ(sent("share_validated"), (Parameters{{"share_validated", 1.0}, {"phrase", "hi"}}));
  client.LogFirebaseAnalyticsEventQuad("c", {"1", "x"}, {"2", "y"}, {"3", "z"}, {"4", 4});
  // The int 4 arrives as a 64-bit integer, where a flag arrives as 1.0.
  EXPECT_EQ(sent("c"), (Parameters{{"1", "x"}, {"2", "y"}, {"3", "z"}, {"4", std::int64_t{4}}}));
  client.LogFirebaseAnalyticsEventFourText("d", {"1", "x"}, {"2", "y"}, {"3", "z"}, {"4", {}});
  EXPECT_EQ(sent("d"), (Parameters{{"1", "x"}, {"2", "y"}, {"3", "z"}, {"4", ""}}));

  state().levels_failed = 3;
  client.LogDetailedAnalyticsEventBackgroundStates("to_background", true);
  EXPECT_EQ(sent("to_background"), (Parameters{{"current_level", std::int64_t{state().current_level}},
                                               {"first_session", "true"},
                                               {"fail_count", std::int64_t{3}}}));
}

TEST_F(OnlineTest, AFailingServiceCostsAReportAndNothingElse) {
  Launch();
  service.analytics.fails = true;
  client().LogFirebaseAnalyticsEventPair("a", "1", "x", "2", "y");
  client().Set_User_Property("a", "b");
  const auto failures = service.crash_reports.received().failures;
  ASSERT_GE(failures.size(), 2u);
  // The key holds the place of the latest failure, so it names the second of the two calls.
  EXPECT_EQ(service.crash_reports.received().keys["qv_where"], "QVFirebaseManager.Set_User_Property");
}

TEST_F(OnlineTest, TheInstallIsNamedAndItsOldUserIdClearedOnce) {
  service.analytics.user_id = "someone";
  Launch();
  EXPECT_FALSE(service.analytics.user_id);
  EXPECT_EQ(service.analytics.properties["install_id"], ZSecurePrefs::GetString("sb_install_id"));
  EXPECT_EQ(service.analytics.properties["exp_core717"], "simple");
  EXPECT_EQ(service.crash_reports.received().user_id, ZSecurePrefs::GetString("sb_install_id"));
  service.analytics.user_id = "kept";
  // The second launch must leave the new id alone, which shows that the clearing is done once and
  // not at every launch.
  Launch();
  EXPECT_EQ(service.analytics.user_id, "kept");
}

}  // namespace
}  // namespace QV
