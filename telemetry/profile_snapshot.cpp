#include "base/date_stamps.h"
#include "base/numbers.h"
#include "core/install.h"
#include "core/last_exit.h"
#include "core/preferences.h"
#include "core/stored.h"
#include "core/testers.h"
#include "engine/device.h"
#include "engine/guard.h"
#include "journal/first_session_state.h"
#include "journal/journey_funnel.h"
#include "platform/device.h"
#include "platform/services.h"
#include "policy/rules/policy_decisions.h"
#include "policy/rules/policy_sync.h"
#include "progress/days.h"
#include "progress/interruptions.h"
#include "progress/skips.h"
#include "remote/experiment_arms.h"
#include "remote/firebase_manager.h"
#include "remote/install_referrer_reader.h"
#include "remote/policy_bridge.h"
#include "telemetry/rules/install_referrer.h"
#include "telemetry/rules/sync_rules.h"
#include "telemetry/rules/sync_wire.h"
#include "telemetry/supabase_sync.h"

namespace QV {
namespace {

using Journal = QVJourneyFunnel;
using engine::Guard;

constexpr Stored<std::string> kInitialVersion{"initial_app_version"};

int Measured(int v) { return v < 0 ? -1 : v; }

std::string Policy_Ids(const Ref<QVPreferences>& state) {
  return Guard("QVSupabaseSync.Policy_Ids", std::string("none"), [&]() -> std::string {
    if (!state->qv_firebase_manager || !QVPolicyBridge::SafeSnapshot(state)) return "none";
    const QVPolicyBridge& bridge = *state->qv_firebase_manager->policy_bridge;
    std::vector<std::string> ids;
    for (const auto key : Policy::QVPolicySync::ProfileWireOrder) ids.push_back(bridge.PolicyIdFor(key));
    const std::string levels = QVFirebaseManager::Level_Config_Version();
    ids.push_back(levels.empty() ? "local-default" : levels);
    for (const auto key : Policy::QVPolicySync::ProfileWireLatePolicies) ids.push_back(bridge.PolicyIdFor(key));
    return Policy::Join(ids, ",");
  });
}

std::string Initial_App_Version() {
  const std::string first = kInitialVersion.Get();
  if (!first.empty()) return first;
  kInitialVersion.Set(engine::Device::Get().app_version);
  kInitialVersion.Save();
  return engine::Device::Get().app_version;
}

std::string Att_Status() {
  if (!engine::Device::Get().ios()) return "n_a";
  static constexpr const char* kCodes[] = {"not_determined", "restricted", "denied", "authorized"};
  const int status = platform::Services::Get().device->TrackingStatus();
  return status >= 0 && status <= 3 ? kCodes[status] : "";
}

std::string Device_Language() {
  const std::string_view code = Policy::DeviceLanguage::Code(engine::Device::Get().language);
  return code == "unknown" ? "" : std::string(code);
}

void Add_Player(Policy::ProfileRow& row, const Ref<QVPreferences>& state) {
  const engine::Device& device = engine::Device::Get();
  row.platform = device.ios() ? "IPhonePlayer" : "Android";
  row.app_version = device.app_version;
  row.current_level = state->current_level;
  row.max_level = Journal::Max_Level(state);
  row.levels_failed = state->levels_failed;
  row.day_of_life = QVInstall::Day_Of_Life();
  row.days_played = QVDays::Reported_Play_Dates(state);
  row.total_sessions = state->user_session_count;
  row.play_streak = state->play_streak;
  row.longest_streak = state->longest_streak;
  row.skips_held = state->skip_level_count;
  row.att_status = Att_Status();
  row.country = QVSupabaseSync::Device_Country();
  row.device_language = Device_Language();
  row.sound_on = state->sound_on;
}

void Add_Counts(Policy::ProfileRow& row, const Ref<QVPreferences>& state) {
  row.ads_interstitial = Journal::Ads_Shown("interstitial");
  row.ads_rewarded = Journal::Ads_Shown("rewarded");
  row.ads_app_open = Journal::Ads_Shown("app_open");
  row.ads_banner = Journal::Ads_Shown("banner");
  row.ad_revenue_micros = Journal::Ad_Revenue_Micros();
  row.ad_rev_interstitial_micros = Journal::Ad_Revenue_Micros("interstitial");
  row.ad_rev_rewarded_micros = Journal::Ad_Revenue_Micros("rewarded");
  row.ad_rev_app_open_micros = Journal::Ad_Revenue_Micros("app_open");
  row.ad_rev_banner_micros = Journal::Ad_Revenue_Micros("banner");
  row.ad_revenue_currency = Journal::Ad_Revenue_Currency();
  row.ad_revenue_precision = Journal::Ad_Revenue_Precision();
  row.push_scheduled = Journal::Push_Scheduled_Count();
  row.push_opened = Journal::Push_Opened_Count();
  row.policy_ids = Policy_Ids(state);
  row.dots_shot = state->dots_shot;
  row.dots_landed = state->dots_landed;
  row.first_try_passes = state->first_try_passes;
  row.skill_rating = state->skill_rating;
  row.levels_skipped_total = QVSkips::Used();
  row.most_failed_level = state->most_failed_level;
  row.most_failed_level_count = state->most_failed_level_count;
  row.install_hour = QVInstall::Hour();
  row.total_play_seconds = Policy::RoundHalfEven(state->totalPlayTime);
  row.user_rated = state->user_rated;
  row.user_shared = state->user_has_shared;
  row.is_tester = QVTesters::Touched();
  row.supp_moment_none = QVInterruptions::Suppression_Count("moment_none");
  row.supp_negative_event = QVInterruptions::Suppression_Count("negative_event");
  row.supp_session_cap = QVInterruptions::Suppression_Count("session_cap");
  row.supp_cooldown = QVInterruptions::Suppression_Count("cooldown");
  row.supp_wrong_category = QVInterruptions::Suppression_Count("wrong_category");
  row.supp_not_eligible = QVInterruptions::Suppression_Count("not_eligible");
  row.supp_outbid = QVInterruptions::Suppression_Count("outbid");
  row.supp_no_candidates = QVInterruptions::Suppression_Count("no_candidates");
}

void Add_Play(Policy::ProfileRow& row, const Ref<QVPreferences>& state) {
  row.last_exit_screen = QVLastExit::Screen();
  row.replay_mode = state->replay_mode;
  row.current_level_seconds = Journal::Current_Level_Seconds(state);
  row.current_level_active_secs = Journal::Current_Level_Active_Seconds(state);
  row.current_level_fails = state->fail_count;
  row.install_date = Policy::DateStamps::InstallDateForWire(QVInstall::Date());
  row.forgiveness_granted = Journal::Forgiveness_Granted_Total();
  row.ad_requests = Journal::Ad_Requests_Json();
  row.input_provenance = Journal::Input_Provenance_Json();
  row.first_playable = Journal::First_Playable_Json();
  row.fps_sustained = Journal::Sustained_Fps();
  row.jj_plus_mode = state->jj_plus_mode;
  row.plus_top_score = state->plus_top_score;
  row.last_plus_level = state->last_plus_level;
  row.hour_histogram = Journal::Hour_Hist_Json();
  row.sessions = Journal::Sessions_Json();
  row.initial_app_version = Initial_App_Version();
  row.journey_stage = Journal::Journey_Stage(state);
}

void Add_First_Day(Policy::ProfileRow& row) {
  row.d0_secs_to_first_pass = Measured(QVFirstSessionState::Secs_To_First_Pass());
  row.d0_secs_to_first_fail = Measured(QVFirstSessionState::Secs_To_First_Fail());
  row.d0_rounds = Measured(QVFirstSessionState::Rounds());
  row.d0_ads_seen = Measured(QVFirstSessionState::Ads_Seen());
  row.d0_interruptions = Measured(QVFirstSessionState::Interruptions());
  row.d0_fail_hold_total_ms = Measured(QVFirstSessionState::Hold_Total_Ms());
  row.d0_fail_hold_max_ms = Measured(QVFirstSessionState::Hold_Max_Ms());
  row.d0_exit_reason = QVFirstSessionState::Exit_Reason();
}

void Add_Journey(Policy::ProfileRow& row, const Ref<QVPreferences>& state) {
  const engine::Device& device = engine::Device::Get();
  row.stuck_grade = Guard("QVSupabaseSync.Profile/stuck_grade", std::string(), [&] {
    return Policy::PolicyDecisions::GradeStuckness(state->current_level, device.android(), state->fail_count);
  });
  row.stage_entered_at = Journal::Stage_Entered_At();
  row.last_action = Journal::Last_Action();
  row.action_trail = Journal::Action_Trail_Json();
  row.level_fails = Journal::Level_Fails_Json();
  row.journey = Journal::Journey_Json();
  row.milestones = Journal::Milestones_Json();
  row.experiments = QVExperiments::Experiments_Json();
  row.experiment_days = QVExperiments::Experiment_Days_Json();
  row.build_channel = Policy::BuildChannel::Resolve(false, device.development_build, device.ios(),
                                                    device.tester_build ? "Adhoc" : "Store");
  row.installer = platform::Services::Get().device->Installer();
  row.level_credit = Journal::Level_Credit_Json();
  row.inter_gate_no_fill = Journal::Inter_Gate_No_Fill_Total();
  row.more_menu = Journal::Shortcut_Taps_Json();
  QVInstallReferrerReader::Persist_Pending();
  row.install_source = Policy::InstallReferrer::ForProfile(QVInstallReferrerReader::Source());
  row.share_taps = Journal::Share_Taps_Json();
}

}  // namespace

std::string QVSupabaseSync::Device_Country() { return Policy::DeviceCountry::Normalise(engine::Device::Get().region); }

// A chapter that fails keeps its defaults; the others go out.
Policy::ProfileRow QVSupabaseSync::Snapshot() const {
  Policy::ProfileRow row;
  constexpr const char* kSite = "QVSupabaseSync.Snapshot";
  Guard(kSite, [&] { Add_Player(row, qvP); });
  Guard(kSite, [&] { Add_Counts(row, qvP); });
  Guard(kSite, [&] { Add_Play(row, qvP); });
  Guard(kSite, [&] { Add_First_Day(row); });
  Guard(kSite, [&] { Add_Journey(row, qvP); });
  Guard(kSite, [&] { Profile_Asked(row, *qvP); });
  return row;
}

}  // namespace QV
