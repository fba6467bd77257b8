#include "ads/advertising_manager.h"
#include "core/alert_view_manager.h"
#include "core/build_settings.h"
#include "core/preferences.h"
#include "online.h"
#include "policy/rules/ad_policies.h"
#include "policy/rules/core_policy.h"
#include "policy/rules/kill_switch.h"
#include "policy/rules/policy_sync.h"
#include "policy/rules/retention_policies.h"

namespace QV {
namespace {

using Parameters = std::vector<platform::Analytics::Parameter>;
const Policy::CorePolicy kShipped;

struct RemoteConfigTest : OnlineTest {
  void Hours_Pass(int hours) { engine::Clock::Set(engine::Clock::Utc().AddSeconds(hours * 3600.0), 0); }
  // A later launch, when what was fetched last is no longer recent.
  void Launch_With(std::map<std::string, std::string> values) {
    Configure(std::move(values));
    Hours_Pass(13);
    Launch();
  }
};

TEST_F(RemoteConfigTest, WithoutServicesTheShippedRecordsRuleAndNothingIsSent) {
  service.remote_config.services = "UnavailableOther";
  Configure({{"core_v1", R"({"policy_id":"spring"})"}});
  Launch();
  EXPECT_EQ(core().Json(), kShipped.Json());
  EXPECT_TRUE(QVPolicyBridge::KillSwitchFor(state())->Allows("core_v1"));
  EXPECT_EQ(QVPolicyBridge::CoreFor(nullptr), nullptr);
  EXPECT_FALSE(state().firebase_ready);
  client().LogFirebaseAnalyticsEvent("lost", "lost");
  EXPECT_TRUE(service.analytics.events.empty());
  EXPECT_EQ(service.push.requests, 0);
}

TEST_F(RemoteConfigTest, ARemoteRecordIsClampedWithANoteAndRulesFor48Hours) {
  Configure({{"core_v1", R"({"policy_id":"spring","holdout_percent":500,"midnight_percent":2.5})"}});
  Launch();
  EXPECT_EQ(core().policy_id, "spring");
  EXPECT_EQ(core().holdout_percent, 100);
  EXPECT_EQ(core().midnight_percent, 2.5f);
  EXPECT_EQ(core().push_ask_at_launch, kShipped.push_ask_at_launch) << "keys that are absent keep their defaults";
  EXPECT_EQ(client().policy_bridge->Store.LastNotes(),
            std::vector<std::string>{"clamp core_v1.holdout_percent 500->100"});
  EXPECT_EQ(client().policy_bridge->PolicyIdFor("core_v1"), "spring");
  EXPECT_EQ(client().policy_bridge->PolicyIdFor("CORE_V1"), "unknown");

  service.remote_config.services = "UnavailableOther";
  Hours_Pass(47);
  Launch();
  EXPECT_EQ(core().policy_id, "spring") << "from the cache";
  Hours_Pass(2);
  Launch();
  EXPECT_EQ(core().policy_id, "local-default") << "restoring does not lengthen its life";
}

TEST_F(RemoteConfigTest, ARefusedPayloadLeavesTheOldRecordAndItsNeighbours) {
  const std::string cases[] = {R"({"policy_id":)",
                               R"({"schema_version":2,"policy_id":"bad"})",
                               R"({"policy_id":"bad","holdout_percent":"many"})",
                               "[]",
                               " ",
                               R"({"policy_id":"bad","x":)" + std::string(100'000, '[')};
  for (const std::string& refused : cases) {
    SCOPED_TRACE(refused.substr(0, 60));
    Launch_With({{"core_v1", R"({"policy_id":"good"})"}});
    Launch_With({{"core_v1", refused}, {"xp_v1", R"({"policy_id":"beside"})"}});
    EXPECT_EQ(core().policy_id, "good");
    EXPECT_EQ(QVPolicyBridge::XpFor(state())->policy_id, "beside");
  }
}

TEST_F(RemoteConfigTest, TheKillSwitchBringsTheShippedRecordsBack) {
  const std::string records = R"({"policy_id":"spring"})";
  Launch_With({{"core_v1", records}, {"xp_v1", records}, {"killswitch_v1", R"({"policies":{"core":false}})"}});
  EXPECT_EQ(core().policy_id, "local-default");
  EXPECT_EQ(QVPolicyBridge::XpFor(state())->policy_id, "spring");
  EXPECT_FALSE(QVPolicyBridge::KillSwitchFor(state())->Allows("core_v1"));
  EXPECT_EQ(QVPolicyBridge::CoreForAssignment().policy_id, "local-default");

  Launch_With({{"core_v1", records}, {"xp_v1", records}, {"killswitch_v1", R"({"master_enabled":false})"}});
  EXPECT_EQ(QVPolicyBridge::XpFor(state())->policy_id, "local-default");

  Launch_With({{"core_v1", records}, {"killswitch_v1", "{}"}});
  EXPECT_EQ(core().policy_id, "spring");
  EXPECT_EQ(QVPolicyBridge::CoreForAssignment().policy_id, "spring");
}

TEST_F(RemoteConfigTest, NewRecordsRuleFromTheSnapshotOn) {
  Launch();
  QVPolicyBridge& bridge = *client().policy_bridge;
  const Policy::CorePolicy* held = QVPolicyBridge::CoreFor(state());
  Configure({{"core_v1", R"({"policy_id":"spring"})"}});
  service.remote_config.Fetch(0, [](bool) {});
  service.remote_config.Activate([] {});
  bridge.ApplyFromRemote();
  EXPECT_EQ(held->policy_id, "local-default");
  bridge.TakeSnapshot();
  EXPECT_EQ(held->policy_id, "spring") << "one address for the life of the client";
}

TEST_F(RemoteConfigTest, AFetchIsReportedAndItsFailureToo) {
  Configure({{"ads_interstitial_v1", R"({"policy_id":"spring"})"}});
  Launch();
  ASSERT_TRUE(service.analytics.Find("config_fetch"));
  const Parameters sent = service.analytics.Find("config_fetch")->parameters;
  ASSERT_EQ(sent.size(), 4u);
  EXPECT_EQ(sent[0], (Parameters::value_type{"result", "success"}));
  EXPECT_EQ(sent[1], (Parameters::value_type{"source", "network"}));
  EXPECT_EQ(sent[2], (Parameters::value_type{"applied_version", "local-default"})) << "the record before this fetch";
  EXPECT_EQ(sent[3].name, "latency_ms");
  EXPECT_TRUE(std::holds_alternative<std::int64_t>(sent[3].value));
  EXPECT_EQ(service.analytics.Find("jj_policy_active")->parameters,
            (Parameters{{"pol_inter", "spring"}, {"schema", std::int64_t{1}}}));
  EXPECT_EQ(service.analytics.properties["pol_inter"], "spring");

  Hours_Pass(11);
  Launch();
  EXPECT_EQ(service.analytics.Find("config_fetch")->parameters[1].value, (Parameters::value_type{"", "cache"}.value));

  Hours_Pass(13);
  service.remote_config.manner.succeeds = false;
  service.remote_config.failure = "Throttled";
  service.remote_config.manner.frames = 40;
  Launch(4);
  EXPECT_EQ(service.analytics.Find("config_fetch")->parameters[0].value,
            (Parameters::value_type{"", "throttled"}.value));
  EXPECT_TRUE(service.analytics.Find("remote_config_failed_throttled"));
  EXPECT_EQ(QVPolicyBridge::InterstitialFor(state())->policy_id, "spring") << "the earlier values are activated";
}

TEST_F(RemoteConfigTest, AnAnswerThatComesTwiceCountsOnce) {
  service.remote_config.manner.times = 2;
  service.notifications.exists = true;
  Launch();
  EXPECT_EQ(std::ranges::count(service.analytics.events, "config_fetch", &platform::AnalyticsStandIn::Event::name), 1);
  EXPECT_EQ(service.push.requests, 1);
}

TEST_F(RemoteConfigTest, PlainValuesAreReadDefaultedAndKept) {
  Configure({{"discord_link", "file:///etc/passwd"},
             {"log_dau_data", "on"},
             {"ads_banners_network_pref", "none"},
             {"ad_rates_config_2", "old rates"},
             {"level_config_1_50", "levels"},
             {"level_config_version", "7"}});
  service.remote_config.manner.frames = 40;  // after the ads facade has chosen its networks
  Launch(3);
  EXPECT_EQ(client().discord_link, Build::kChatInvitation) << "it is opened as it stands";
  EXPECT_EQ(client().discord_promo_strat, "1");
  EXPECT_TRUE(state().log_dau_data);
  const QVAdvertisingManager& ads = *state().qv_advertising_manager;
  EXPECT_FALSE(ads.google_banner || ads.alt_banner);
  EXPECT_TRUE(ads.google_interstitial && !ads.alt_interstitial);
  EXPECT_EQ(ZSecurePrefs::GetString("level_config_version"), "7");

  service.remote_config.manner.frames = 1;
  service.remote_config.services = "UnavailableOther";
  Launch();
  EXPECT_EQ(client().level_config_1_50, "levels");
  EXPECT_EQ(client().ad_rates_config_2, "old rates");

  service.remote_config.services = "Available";
  Launch_With({{"ad_rates_config_reset", "reset"}, {"ad_rates_config_2", "new rates"}});
  EXPECT_EQ(ZSecurePrefs::GetString("ad_rates_config_2", "?"), "");
}

TEST_F(RemoteConfigTest, OnlyAnOlderVersionIsToldToUpdate) {
  for (const auto& [least, told] : {std::pair{"2.0.0", false}, {"1.9", false}, {"2.0.1", true}}) {
    Launch_With({{"min_version", least}});
    EXPECT_EQ(state().qv_alert_view_manager->Card_Name() == "force_update", told) << least;
  }
}

}  // namespace
}  // namespace QV
