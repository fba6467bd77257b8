#include <gtest/gtest.h>

#include <algorithm>
#include <stdexcept>

#include "policy/rules/policy_sync.h"

using namespace QV::Policy;

namespace {

const DateTime kNow = DateTime::Of(2026, 3, 6, 9);

template <class Policy>
std::vector<std::string> Notes(Policy& record, const std::string& json) {
  EXPECT_EQ(record.Read(json), std::nullopt) << json;
  PolicyValidation validation;
  record.Validate(validation);
  if (validation.Rejected()) return {"rejected " + validation.RejectReason()};
  return validation.Notes;
}

}  // namespace

TEST(Records, ShippedRecordsStandUnclampedAndReadBackEqual) {
  for (const PolicyKind& kind : PolicyKinds) {
    const auto record = kind.Make(), copy = kind.Make();
    EXPECT_EQ(record->Key(), kind.Key);
    const std::string shipped = record->Json();
    EXPECT_TRUE(shipped.starts_with(R"({"schema_version":1,"policy_id":"local-default","enabled":true)")) << shipped;
    EXPECT_EQ(copy->Read(shipped), std::nullopt);
    PolicyValidation validation;
    copy->Validate(validation);
    EXPECT_EQ(validation.Notes, std::vector<std::string>{}) << kind.Key;
    EXPECT_EQ(copy->Json(), shipped);
  }
  const std::string core = CorePolicy().Json();
  EXPECT_NE(core.find(R"("game_camera_y":0.25,"game_camera_size":5.05,)"), core.npos);
  EXPECT_TRUE(core.ends_with(R"("fail_spin_frame_share":0.6})"));
}

TEST(Records, CoreRepairsWhatItCanAndSaysSo) {
  const std::pair<const char*, std::vector<std::string>> cases[] = {
      {R"({"midnight_free_skip_fails":0,"policy_id":"x","unknown":[1]})", {}},
      {R"({"midnight_free_skip_fails":10})", {"clamp core_v1.midnight_free_skip_fails 10->25"}},
      {R"({"midnight_ladder":"1,2,30"})", {"core_v1.midnight_ladder invalid ('1,2,30') — the normal curve plays"}},
      {R"({"house_ads_banner_mode":"Always"})", {R"(clamp core_v1.house_ads_banner_mode "Always" -> "nofill")"}},
      {R"({"house_ads_promo_banner":null})", {R"(clamp core_v1.house_ads_promo_banner "" -> "campaign")"}},
      {R"({"house_apps_ios_fallback_url":" HTTPS://a.example "})", {}},
      {R"({"house_apps_ios_fallback_url":"file:///etc"})",
       {R"(clamp core_v1.house_apps_ios_fallback_url "file:///etc" -> "")"}},
      {R"({"house_apps_list":"a|b"})", {R"(clamp core_v1.house_apps_list "a|b" -> default)"}},
      {R"({"sticky_working_score":3,"sticky_stale_score":2})",
       {"clamp core_v1.sticky_stuck_score 2.5->3", "clamp core_v1.sticky_stale_score 2->3"}},
      {R"({"rounds_lives":2,"rounds_lives_max":1,"rounds_revive_lives":4})",
       {"clamp core_v1.rounds_lives_max 1->2", "clamp core_v1.rounds_revive_lives 4->2"}},
      {R"({"rounds_bands":"1-20,20-LAST"})", {R"(clamp core_v1.rounds_bands "1-20,20-LAST" -> default)"}},
      {R"({"rounds_band_weights":"0,0"})", {R"(clamp core_v1.rounds_band_weights "0,0" -> default)"}},
      {R"({"reveal_feel_day":-5,"corner_logo_size":125})", {"clamp core_v1.reveal_feel_day -5->-1"}},
      {R"({"mediation_mode":" LIVE "})", {}},
      {R"({"mediation_mode":""})", {"core_v1.mediation_mode invalid ('') — mediation is off"}},
      {R"({"mediation_unit_android_rewarded":"ca-app-pub-1/","mediation_unit_ios_banner":"ca-app-pub-1/2"})",
       {"core_v1.mediation_unit #5 invalid ('ca-app-pub-1/') — today's unit is used"}},
      {R"({"pass_journey_days":"1,3,3"})", {"core_v1.pass_journey_* invalid — the 7.1.6 pass hold plays"}},
  };
  for (const auto& [json, notes] : cases) {
    CorePolicy core;
    EXPECT_EQ(Notes(core, json), notes) << json;
  }
  CorePolicy core;
  Notes(core,
        R"({"tenure_share_streak_days":[0,7,5000],"house_apps_list":"","house_apps_ios_fallback_url":" http://x "})");
  EXPECT_EQ(core.tenure_share_streak_days, std::vector{7});
  EXPECT_EQ(core.house_apps_list, CorePolicy().house_apps_list);
  EXPECT_EQ(core.house_apps_ios_fallback_url, "http://x");
}

TEST(Records, OthersKeepTheirFieldsInOrder) {
  InterstitialPolicy inter;
  EXPECT_EQ(Notes(inter, R"({"session_grace_failures":30,"early_life_grace_failures":10})"),
            (std::vector<std::string>{"clamp ads_interstitial_v1.session_grace_failures 30->20",
                                      "clamp ads_interstitial_v1.early_life_grace_failures 10->21 (must exceed "
                                      "session_grace_failures=20)"}));
  BannerPolicy banner;
  EXPECT_EQ(
      Notes(banner, R"({"collapsible_scenes":"Menu","collapsible_tier_play_dates":null})"),
      std::vector<std::string>{R"(clamp ads_banner_v1.collapsible_scenes "Menu"->"menu" (must be menu|game|both))"});
  EXPECT_TRUE(banner.collapsible_tier_play_dates.empty());
  AppOpenPolicy app_open;
  EXPECT_EQ(Notes(app_open, R"({"menu_wait_max_ms":300})"),
            std::vector<std::string>{"clamp ads_app_open_v1.menu_wait_min_ms 500->300"});
  WallPolicy wall;
  EXPECT_EQ(Notes(wall, R"({"continue_min_closeness":1})"),
            (std::vector<std::string>{"clamp wall_mode_v1.continue_min_closeness 1->0.99 (must leave room below "
                                      "forgiveness_min_progress ceiling=1)",
                                      "clamp wall_mode_v1.forgiveness_min_progress 0.75->1 (must exceed "
                                      "continue_min_closeness=0.99)"}));
  StreakPolicy streak;
  EXPECT_EQ(Notes(streak, R"({"grace_days":20})"),
            std::vector<std::string>{"clamp retention_streak_v1.repair_max_absence_days 14->21 (must exceed "
                                     "grace_days=20; inside grace the streak is already held free)"});
  EXPECT_EQ(Notes(streak, R"({"milestone_days":[]})"),
            std::vector<std::string>{"rejected retention_streak_v1.milestone_days=empty"});
}

TEST(Records, APromotionThatMakesNoSenseRefusesThePayload) {
  PromoPolicy promo;
  EXPECT_EQ(Notes(promo, R"({"promos":[{"name":"share","cooldown":0}]})"),
            std::vector<std::string>{"clamp promo_policy_v1.promos[share].cooldown 0->1"});
  ASSERT_NE(promo.Find("share"), nullptr);
  EXPECT_EQ(promo.Find("share")->pool, "positive");
  EXPECT_EQ(promo.Find("Share"), nullptr);
  EXPECT_EQ(Notes(promo, R"({"promos":[{"name":"a"},null]})"),
            std::vector<std::string>{"rejected promo_policy_v1.promos[1].name=missing"});
  EXPECT_EQ(Notes(promo, R"({"promos":[{"name":"share","pool":"odd"}]})"),
            std::vector<std::string>{"rejected promo_policy_v1.promos[share].pool=odd"});
  EXPECT_EQ(Notes(promo, R"({"promos":[]})"), std::vector<std::string>{"rejected promo_policy_v1.promos=empty"});
}

TEST(PolicyStore, ARefusedPayloadLeavesTheRecordInForce) {
  QVPolicyStore store;
  EXPECT_TRUE(store.Apply<XpPolicy>(R"({"policy_id":"march","per_attempt":9})", kNow).Committed());
  const std::tuple<std::string, ApplyOutcome, std::string> refused[] = {
      {" \n", ApplyOutcome::IgnoredEmpty, "empty payload"},
      {R"({"per_attempt":)", ApplyOutcome::RejectedMalformed, "parse_error"},
      {"[]", ApplyOutcome::RejectedMalformed, "type_error"},
      {R"({"per_attempt":"9"})", ApplyOutcome::RejectedMalformed, "type_error"},
      {R"({"per_attempt":99999999999})", ApplyOutcome::RejectedMalformed, "out_of_range"},
      {R"({"x":)" + std::string(100000, '['), ApplyOutcome::RejectedMalformed, "too_deep"},
      {std::string(1 << 20, '1'), ApplyOutcome::RejectedMalformed, "too_long"},
      {R"({"schema_version":2})", ApplyOutcome::RejectedSchema, "schema_version=2"},
  };
  for (const auto& [json, outcome, reason] : refused) {
    const ApplyResult result = store.Apply<XpPolicy>(json, kNow.AddSeconds(60));
    EXPECT_EQ(result.Outcome, outcome) << json.substr(0, 40);
    EXPECT_EQ(result.Reason, reason);
    EXPECT_EQ(result.PolicyId, "march");
    EXPECT_EQ(store.Effective<XpPolicy>(kNow).per_attempt, 9);
  }
  EXPECT_EQ(store.LastNotes().back(), "xp_v1: unsupported schema_version 2");
  EXPECT_EQ(store.Apply<StreakPolicy>(R"({"milestone_days":[]})", kNow).Outcome, ApplyOutcome::RejectedInvalid);
}

TEST(PolicyStore, ARecordRulesFor48HoursAndWhileItsSwitchIsOn) {
  QVPolicyStore store;
  store.Apply<CorePolicy>(R"({"rounds_lives":3})", kNow);
  DateTime last = kNow.AddDays(2), late = last;
  ++late.ticks;
  EXPECT_EQ(store.Effective<CorePolicy>(last).rounds_lives, 3);
  EXPECT_EQ(store.Effective<CorePolicy>(late).rounds_lives, 5);
  EXPECT_EQ(store.Effective<CorePolicy>(kNow.AddDays(-9)).rounds_lives, 3);

  const QVPolicySnapshot before = store.TakeSnapshot(kNow);
  EXPECT_TRUE(store.ApplyKillSwitch(R"({"policies":{"core":false}})").Committed());
  EXPECT_EQ(store.ApplyKillSwitch("{").Outcome, ApplyOutcome::RejectedMalformed);
  EXPECT_EQ(store.Effective<CorePolicy>(kNow).rounds_lives, 5);
  EXPECT_EQ(store.EffectiveRaw<CorePolicy>(kNow).rounds_lives, 3);
  EXPECT_EQ(before.Core.rounds_lives, 3);
  EXPECT_TRUE(store.CurrentKillSwitch().Allows("xp_v1"));

  store.ApplyKillSwitch(R"({"master_enabled":false,"policies":null})");
  for (const std::string_view key : KillSwitch::RegisteredKeys()) EXPECT_FALSE(store.CurrentKillSwitch().Allows(key));
  store.ApplyKillSwitch("{}");
  EXPECT_EQ(store.Effective<CorePolicy>(kNow).rounds_lives, 3);
  EXPECT_EQ(KillSwitch::AlgorithmKeys().front(), "algo_comeback_grant_v1");
  EXPECT_EQ(KillSwitch::AlgorithmKeys().back(), "algo_wall_entry_v1");
}

TEST(PolicySync, WhatTheServiceSentRulesAfterTheNextStart) {
  std::map<std::string, std::string> cache;
  std::map<std::string, std::string> remote = {
      {"core_v1", R"({"rounds_lives":99})"}, {"xp_v1", "{"}, {"killswitch_v1", R"({"policies":{"share":false}})"}};
  const auto reader = [](auto& texts) {
    return [&texts](const std::string& key) -> std::optional<std::string> {
      if (key.ends_with("wall_mode_v1")) throw std::runtime_error("broken");
      const auto found = texts.find(key);
      return found == texts.end() ? std::nullopt : std::optional(found->second);
    };
  };
  const auto start = [&](QVPolicyStore& store) {
    QVPolicySync sync(store);
    sync.ReadCache = reader(cache);
    sync.ReadRemote = reader(remote);
    sync.WriteCache = [&](const std::string& key, const std::string& text) { cache[key] = text; };
    sync.RestoreFromCache();
    return sync;
  };
  const auto has = [](const QVPolicySync& sync, std::string_view line) {
    return std::ranges::find(sync.LastLog(), line) != sync.LastLog().end();
  };

  QVPolicyStore first;
  QVPolicySync sync = start(first);
  sync.ApplyFromRemote(kNow);
  EXPECT_TRUE(has(sync, "remote core_v1 -> Committed"));
  EXPECT_TRUE(has(sync, "remote xp_v1 -> RejectedMalformed (parse_error)"));
  EXPECT_TRUE(has(sync, "remote share_v1 -> IgnoredEmpty (empty payload)"));
  EXPECT_TRUE(has(sync, "remote read failed wall_mode_v1: broken"));
  EXPECT_EQ(sync.LastLog().back(), "remote killswitch_v1 -> Committed");
  EXPECT_EQ(cache, (std::map<std::string, std::string>{{"pol_v2_core_v1", R"({"rounds_lives":99})"},
                                                       {"pol_v2_core_v1_ts", "2026-03-06T09:00:00.0000000Z"},
                                                       {"pol_v2_killswitch_v1", remote["killswitch_v1"]}}));

  cache["pol_v2_core_v1"] = R"({"rounds_lives":2})";
  QVPolicyStore second;
  EXPECT_TRUE(has(start(second), "restore core_v1 -> Committed"));
  EXPECT_EQ(second.Effective<CorePolicy>(kNow.AddDays(2)).rounds_lives, 2);
  EXPECT_EQ(second.Effective<CorePolicy>(kNow.AddDays(2).AddSeconds(1)).rounds_lives, 5);
  EXPECT_FALSE(second.CurrentKillSwitch().Allows("share_v1"));

  cache.erase("pol_v2_core_v1_ts");
  QVPolicyStore third;
  start(third);
  EXPECT_EQ(third.Effective<CorePolicy>(kNow).rounds_lives, 5);
}
