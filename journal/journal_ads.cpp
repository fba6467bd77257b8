/*
 * Keeps the ad books: request outcomes, missing fills, revenue, and ads shown or abandoned.
 * Ad_Shown leaves a marker in the store and Ad_Closed wipes it; a marker found by
 * Check_Abandoned_Ad at the next run means that the ad was never closed. Totals live in the store,
 * so they carry over from run to run. Most changes are saved at once, while banner impressions are
 * saved in batches.
 */
#include <algorithm>
#include <limits>

#include "base/numbers.h"
#include "core/preferences.h"
#include "core/stored.h"
#include "engine/time.h"
#include "journal/first_session_state.h"
#include "journal/journal_store.h"
#include "journal/rules/codes.h"
#include "journal/rules/journal_texts.h"
#include "journal/rules/measures.h"

namespace QV {
namespace {

using namespace Journal;
using Policy::AdNoFill, Policy::AdRequestOutcome, Policy::JsonMembers;

constexpr std::string_view kFormats[] = {"interstitial", "rewarded", "app_open", "banner"};
constexpr int kMostAbandoned = 100'000, kMostNoFills = 100'000'000;
// The value before any revenue has come; Ad_Revenue can only lower it.
constexpr int kWorstPrecision = 3;
constexpr int kBannersPerSave = 25;

constexpr StoredEach<int> kShown{"ads_"};  // by format
constexpr Stored<int> kNoFills{"inter_gate_no_fill_total"}, kAbandoned{"ads_abandoned_total"};
constexpr Stored<std::string> kAdOnScreen{"ad_in_progress"};  // "interstitial|31"
constexpr Stored<std::string> kLastInterstitial{"last_inter_shown"};
constexpr Stored<std::string> kRevenue{"ad_revenue_micros", "0"}, kCurrency{"ad_revenue_currency"};
constexpr StoredEach<std::string> kRevenueOf{"ad_rev_", "_micros"};
constexpr Stored<int> kPrecision{"ad_revenue_precision", kWorstPrecision};

// Money stays in whole millionths, wider than the store's integers.
std::string Sum(std::string_view stored, std::int64_t micros) {
  // Text that is no number counts as 0. "1500000" and 250 give "1500250"; a sum too large stays at
  // the greatest 64-bit value instead of wrapping.
  std::int64_t total = Policy::ParseLong(stored).value_or(0);
  if (__builtin_add_overflow(total, micros, &total)) total = std::numeric_limits<std::int64_t>::max();
  return Policy::Text(total);
}

}  // namespace

// --- requests

void QVJourneyFunnel::Note_Ad_Request(std::string_view format, std::string_view outcome) {
  // The key is built from both names, so an empty format or an unknown outcome is turned away
  // before it could make a key of its own.
  if (format.empty() || !AdRequestOutcome::IsKnownOutcome(outcome)) return;
  Guard("QVJourneyFunnel.Note_Ad_Request", [&] {
    Raise(AdRequestOutcome::Key(format, outcome));
    ZSecurePrefs::Save();
  });
}

// Lists the formats in kFormats, leaving out zero counts and formats without any. A request noted
// under another format is stored but does not appear here.
std::string QVJourneyFunnel::Ad_Requests_Json() {
  JsonMembers formats;
  for (const std::string_view format : kFormats) {
    JsonMembers outcomes;
    for (const std::string_view outcome : AdRequestOutcome::All)
      if (const int count = Stored<int>(AdRequestOutcome::Key(format, outcome)).Get(); count > 0)
        outcomes.Add(outcome, count);
    if (!outcomes.empty()) formats.AddObject(format, outcomes);
  }
  return formats.Object();
}

void QVJourneyFunnel::Inter_Gate_No_Fill(State state, std::string_view reason) {
  // Without the analytics manager the miss is not counted either, so the total matches what was
  // handed over for logging.
  if (!state || !state->qv_firebase_manager || !AdNoFill::IsKnownReasonCode(reason)) return;
  Guard("QVJourneyFunnel.Inter_Gate_No_Fill", [&] {
    Log_Event(state, "inter_gate_no_fill", "reason", reason);
    Count_Inter_Gate_No_Fill();
  });
}

void QVJourneyFunnel::Count_Inter_Gate_No_Fill() {
  // At the cap the total stops rising, and the store is not written again.
  if (Inter_Gate_No_Fill_Total() >= kMostNoFills) return;
  kNoFills.Raise();
  ZSecurePrefs::Save();
}

int QVJourneyFunnel::Inter_Gate_No_Fill_Total() { return std::max(0, kNoFills.Get()); }

// Keeps no total of its own; the reason is logged by name and sent as its number.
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
  // Nothing earned changes nothing, not even the currency or the precision.
  if (micros < 1) return;
  With(state, "QVJourneyFunnel.Ad_Revenue", [&] {
    kRevenue.Set(Sum(kRevenue.Get(), micros));
    // Revenue without a format goes into the grand total alone, so the formats may add up to less.
    if (!format.empty()) kRevenueOf.Set(format, Sum(kRevenueOf.Get(format), micros));
    if (!currency.empty()) kCurrency.Set(currency);
    // The lowest precision seen is kept: after 3, a 1 is stored and a later 2 is ignored. Negative
    // values are skipped.
    if (precision >= 0 && precision < Ad_Revenue_Precision()) kPrecision.Set(precision);
    ZSecurePrefs::Save();
  });
}

// An empty format asks for the grand total.
std::string QVJourneyFunnel::Ad_Revenue_Micros(std::string_view format) {
  return format.empty() ? kRevenue.Get() : kRevenueOf.Get(format, "0");
}
std::string QVJourneyFunnel::Ad_Revenue_Currency() { return kCurrency.Get(); }
int QVJourneyFunnel::Ad_Revenue_Precision() { return kPrecision.Get(); }

// --- ads on the screen

void QVJourneyFunnel::Ad_Shown(State state, std::string_view format) {
  With(state, "QVJourneyFunnel.Ad_Shown", [&] {
    kShown.Raise(format);
    // The marker is saved before the other notes, so it is already in the store if the app ends
    // while the ad is up.
    kAdOnScreen.Set(std::string(format) + "|" + Policy::Text(state->current_level));
    ZSecurePrefs::Save();
    QVFirstSessionState::Note_Ad_Seen(state);
    Touch_Day(state, "ads", 1);
  });
}

int QVJourneyFunnel::Ads_Shown(std::string_view format) { return kShown.Get(format); }
int QVJourneyFunnel::Ads_Abandoned() { return kAbandoned.Get(); }

void QVJourneyFunnel::Ad_Closed() {
  Guard("QVJourneyFunnel.Ad_Closed", [] {
    kAdOnScreen.Set("");
    ZSecurePrefs::Save();
  });
}

bool QVJourneyFunnel::Ad_In_Progress() { return !kAdOnScreen.Get().empty(); }

// An ad that the last run of the app left on the screen: the player never came back from it.
void QVJourneyFunnel::Check_Abandoned_Ad(State state) {
  // Has to run before this run shows its first ad, whose marker would otherwise be taken for one
  // left behind.
  With(state, "QVJourneyFunnel.Check_Abandoned_Ad", [&] {
    const std::string left = kAdOnScreen.Get();
    if (left.empty()) return;
    // Wiped first, so one ad is reported once, even if the event turns out to be unknown below.
    Ad_Closed();
    // "interstitial|31" becomes "ad_abandoned_interstitial"; the level after the bar is dropped.
    const std::string event = "ad_abandoned_" + left.substr(0, left.find('|'));
    if (!Policy::Holds(Policy::EventNames::Fixed, event)) return;
    // The cap stops the count, not the event, which is still logged.
    if (kAbandoned.Get() < kMostAbandoned) {
      kAbandoned.Raise();
      ZSecurePrefs::Save();
    }
    Log_Every_Time(state, event);
  });
}

void QVJourneyFunnel::Banner_Impression(State state) {
  With(state, "QVJourneyFunnel.Banner_Impression", [] {
    // Saves at 25, 50 and so on. If the app ends in between, up to 24 impressions may be lost
    // unless another save has written them.
    if (kShown.Raise("banner") % kBannersPerSave == 0) ZSecurePrefs::Save();
  });
}

void QVJourneyFunnel::Note_Interstitial_Shown() {
  kLastInterstitial.Set(Policy::FormatInstant(engine::Clock::Utc()));
  ZSecurePrefs::Save();
}

int QVJourneyFunnel::Seconds_Since_Interstitial() {
  const auto shown = Policy::ParseInstant(kLastInterstitial.Get());
  // An absent or unreadable time gives kNever, so callers must allow for that value.
  return shown ? WholeSeconds(engine::Clock::Utc().SecondsSince(*shown)) : kNever;
}

}  // namespace QV
