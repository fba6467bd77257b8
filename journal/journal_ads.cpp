#include <algorithm>
#include <limits>

#include "base/numbers.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "engine/time.h"
#include "journal/first_session_state.h"
#include "journal/journal_store.h"
#include "telemetry/rules/codes.h"
#include "telemetry/rules/journal_texts.h"
#include "telemetry/rules/measures.h"

namespace QV {
namespace {

using namespace Journal;
using Policy::AdNoFill, Policy::AdRequestOutcome, Policy::JsonMembers;

constexpr std::string_view kFormats[] = {"interstitial", "rewarded", "app_open", "banner"};
constexpr int kMostAbandoned = 100'000, kMostNoFills = 100'000'000;
constexpr int kWorstPrecision = 3;
constexpr int kBannersPerSave = 25;

std::string Revenue_Key(std::string_view format) {
  return format.empty() ? "ad_revenue_micros" : "ad_rev_" + std::string(format) + "_micros";
}

// Money stays in whole millionths, wider than the store's integers.
void Add_Revenue(const std::string& key, std::int64_t micros) {
  std::int64_t total = Policy::ParseLong(ZSecurePrefs::GetString(key)).value_or(0);
  if (__builtin_add_overflow(total, micros, &total)) total = std::numeric_limits<std::int64_t>::max();
  ZSecurePrefs::SetString(key, Policy::Text(total));
}

}  // namespace

// --- requests

void QVJourneyFunnel::Note_Ad_Request(State, std::string_view format, std::string_view outcome) {
  if (format.empty() || !AdRequestOutcome::IsKnownOutcome(outcome)) return;
  Guard("QVJourneyFunnel.Note_Ad_Request", [&] {
    Raise(AdRequestOutcome::Key(format, outcome));
    ZSecurePrefs::Save();
  });
}

std::string QVJourneyFunnel::Ad_Requests_Json() {
  JsonMembers formats;
  for (const std::string_view format : kFormats) {
    JsonMembers outcomes;
    for (const std::string_view outcome : AdRequestOutcome::All)
      if (const int count = ZSecurePrefs::GetInt(AdRequestOutcome::Key(format, outcome)); count > 0)
        outcomes.Add(outcome, count);
    if (!outcomes.empty()) formats.AddObject(format, outcomes);
  }
  return formats.Object();
}

void QVJourneyFunnel::Inter_Gate_No_Fill(State state, std::string_view reason) {
  if (!state || !state->qv_firebase_manager || !AdNoFill::IsKnownReasonCode(reason)) return;
  Guard("QVJourneyFunnel.Inter_Gate_No_Fill", [&] {
    Log_Event(state, "inter_gate_no_fill", "reason", reason);
    Count_Inter_Gate_No_Fill();
  });
}

void QVJourneyFunnel::Count_Inter_Gate_No_Fill() {
  if (Inter_Gate_No_Fill_Total() >= kMostNoFills) return;
  Raise("inter_gate_no_fill_total");
  ZSecurePrefs::Save();
}

int QVJourneyFunnel::Inter_Gate_No_Fill_Total() {
  return std::max(0, ZSecurePrefs::GetInt("inter_gate_no_fill_total"));
}

void QVJourneyFunnel::App_Open_Not_Ready(State state, std::string_view reason) {
  if (!state || !state->qv_firebase_manager || !AdNoFill::IsKnownReasonCode(reason)) return;
  Guard("QVJourneyFunnel.App_Open_Not_Ready", [&] {
    Log_Event(state, "app_open_not_ready", "reason", reason);
    Send(state, "app_open_not_ready", AdNoFill::ValueFor(reason));
  });
}

// --- revenue

void QVJourneyFunnel::Ad_Revenue(State state, std::string_view format, std::int64_t micros, std::string_view currency,
                                 int precision) {
  if (micros < 1) return;
  With(state, "QVJourneyFunnel.Ad_Revenue", [&] {
    Add_Revenue(Revenue_Key({}), micros);
    if (!format.empty()) Add_Revenue(Revenue_Key(format), micros);
    if (!currency.empty()) ZSecurePrefs::SetString("ad_revenue_currency", currency);
    if (precision >= 0 && precision < Ad_Revenue_Precision()) ZSecurePrefs::SetInt("ad_revenue_precision", precision);
    ZSecurePrefs::Save();
  });
}

std::string QVJourneyFunnel::Ad_Revenue_Micros(std::string_view format) {
  return ZSecurePrefs::GetString(Revenue_Key(format), "0");
}
std::string QVJourneyFunnel::Ad_Revenue_Currency() { return ZSecurePrefs::GetString("ad_revenue_currency"); }
int QVJourneyFunnel::Ad_Revenue_Precision() { return ZSecurePrefs::GetInt("ad_revenue_precision", kWorstPrecision); }

// --- ads on the screen

void QVJourneyFunnel::Ad_Shown(State state, std::string_view format) {
  With(state, "QVJourneyFunnel.Ad_Shown", [&] {
    Raise("ads_" + std::string(format));
    ZSecurePrefs::SetString("ad_in_progress", std::string(format) + "|" + Policy::Text(state->current_level));
    ZSecurePrefs::Save();
    QVFirstSessionState::Note_Ad_Seen(state);
    Touch_Day(state, "ads", 1);
  });
}

void QVJourneyFunnel::Ad_Closed(State) {
  Guard("QVJourneyFunnel.Ad_Closed", [] {
    ZSecurePrefs::SetString("ad_in_progress", "");
    ZSecurePrefs::Save();
  });
}

bool QVJourneyFunnel::Ad_In_Progress() { return !ZSecurePrefs::GetString("ad_in_progress").empty(); }

// An ad that the last run of the app left on the screen: the player never came back from it.
void QVJourneyFunnel::Check_Abandoned_Ad(State state) {
  With(state, "QVJourneyFunnel.Check_Abandoned_Ad", [&] {
    const std::string left = ZSecurePrefs::GetString("ad_in_progress");
    if (left.empty()) return;
    Ad_Closed(state);
    const std::string event = "ad_abandoned_" + left.substr(0, left.find('|'));
    if (!Policy::Holds(Policy::EventNames::Fixed, event)) return;
    if (ZSecurePrefs::GetInt("ads_abandoned_total") < kMostAbandoned) {
      Raise("ads_abandoned_total");
      ZSecurePrefs::Save();
    }
    Log_Every_Time(state, event);
  });
}

void QVJourneyFunnel::Banner_Impression(State state) {
  With(state, "QVJourneyFunnel.Banner_Impression", [] {
    if (Raise("ads_banner") % kBannersPerSave == 0) ZSecurePrefs::Save();
  });
}

void QVJourneyFunnel::Note_Interstitial_Shown() {
  ZSecurePrefs::SetString("last_inter_shown", Policy::FormatInstant(engine::Clock::Utc()));
  ZSecurePrefs::Save();
}

int QVJourneyFunnel::Seconds_Since_Interstitial() {
  const auto shown = Policy::ParseInstant(ZSecurePrefs::GetString("last_inter_shown"));
  return shown ? WholeSeconds(engine::Clock::Utc().SecondsSince(*shown)) : kNever;
}

}  // namespace QV
