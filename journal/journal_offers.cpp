/*
 * Reports offers as shown and taken, and remembers an ask so that following it later the same day
 * can still be credited. Offer_Shown arms the offer with the day of life; Offer_Taken_If_Asked
 * accepts it on that day only and disarms it, so one ask yields at most one such credit. The rest
 * keeps smaller records: a limit of one show for each level and day, taps on share asks and
 * shortcuts, and the highest level credited by source.
 */
#include <functional>

#include "base/numbers.h"
#include "core/install.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/stored.h"
#include "core/today.h"
#include "journal/journal_store.h"
#include "journal/rules/codes.h"
#include "policy/rules/policy_decisions.h"
#include "progress/rules/share_asks.h"
#include "remote/firebase_manager.h"

namespace QV {
namespace {

using namespace Journal;
using Policy::EventNames, Policy::LevelCredit, Policy::MoreMenu, Policy::OfferKeys, Policy::ShareAsk, Policy::Text;

constexpr StoredEach<int> kPendingDay{"ask_pending_day_"};  // by offer: the day of life it was asked on, -1: none
constexpr Stored<int> kPendingShareSurface{"ask_pending_surface_share"};
constexpr Stored<std::string> kRewardedSkipShown{"offer_rskip_shown_today"};  // with the level
constexpr Stored<int> kShareAskDay{"share_ask_last_dol", -1};
constexpr StoredEach<int> kShareTaps{"share_taps_"}, kShortcutTaps{"more_menu_"};  // by surface, by feature
constexpr StoredEach<int> kCredited{"level_credit_"};                              // by source: the highest level

// Returns counts in the order of the names, and the JSON writers get only these numbers, so they
// have to go through the same list in the same order. The key turns an item into its stored name:
// share surfaces need ShareAsk::Key, while the other lists already hold names.
template <class Names, class Key = std::identity>
std::vector<int> Counts(const StoredEach<int>& kept, const Names& names, Key key = {}) {
  std::vector<int> counts;
  for (const auto& name : names) counts.push_back(kept.Get(key(name)));
  return counts;
}

// The player may still follow this ask today.
void Arm_Pending(std::string_view offer, int value) {
  Guard("QVJourneyFunnel.Offer_Shown.pending", [&] {
    kPendingDay.Set(offer, QVInstall::Day_Of_Life());
    // Offer_Taken_If_Asked is not told the surface, so it is kept here for the share event.
    if (offer == "share") kPendingShareSurface.Set(value);
    ZSecurePrefs::Save();
  });
}

void Note_Share_Day() {
  Guard("QVJourneyFunnel.Offer_Shown.share_day", [&] {
    kShareAskDay.Set(QVInstall::Day_Of_Life());
    ZSecurePrefs::Save();
  });
}

}  // namespace

bool QVJourneyFunnel::Valid_Offer(State state, std::string_view offer, std::string_view half) {
  if (OfferKeys::IsValid(offer)) return true;
  // Without a state the key is still refused, only without the message.
  if (state)
    state->Debug("QVJourneyFunnel - UNKNOWN offer key '" + std::string(offer) + "' (" + std::string(half) +
                 "). Add it to QV.Policy.OfferKeys and to ALLOWED_EVENTS in supabase/functions/ingest/index, then "
                 "redeploy ingest. Event dropped.");
  return false;
}

void QVJourneyFunnel::Offer_Shown(State state, std::string_view offer, int value) {
  if (!Valid_Offer(state, offer, "shown")) return;
  // Done first, so that the value sent and the value armed below are the same.
  if (offer == "share") value = ShareAsk::ValueFor(value);
  // Comes before the check for repeats, so a repeated show still stamps the clock if its offer is
  // one that does.
  if (OfferKeys::StampsInterruptiveClock(offer)) Note_Interruptive_Shown();
  // A second rewarded skip on the same level and day ends here: it is neither sent nor armed.
  if (offer == "rewarded_skip" && !Rewarded_Skip_Shown_Due(state)) return;

  const std::string event = EventNames::OfferShown(offer);
  const auto queued = Send(state, event, value);
  if (offer == "share") Note_Share_Day();
  if (state && state->qv_firebase_manager) state->qv_firebase_manager->LogFirebaseAnalyticsEvent(event, event);
  // Send may give no answer at all, which differs from the answer false, so the policy gets both
  // facts: no answer arrives as false and false, a refusal as true and false.
  if (OfferKeys::ArmsTakenPendingOnShown(offer) &&
      Policy::PolicyDecisions::ShouldArmOfferPending(queued.has_value(), queued.value_or(false)))
    Arm_Pending(offer, value);
}

void QVJourneyFunnel::Offer_Taken(State state, std::string_view offer, int value) {
  if (Valid_Offer(state, offer, "taken")) Log_Every_Time(state, EventNames::OfferTaken(offer), value);
}

bool QVJourneyFunnel::Offer_Taken_If_Asked(State state, std::string_view offer) {
  if (!state || !Valid_Offer(state, offer, "taken")) return false;
  return Guard("QVJourneyFunnel.Offer_Taken_If_Asked", false, [&] {
    const int asked = kPendingDay.Get(offer, -1);
    // An offer armed on day 5 can be taken on day 5 only. On day 6 the stored day no longer
    // matches, and after a credit it is -1, so a second call returns false.
    if (asked < 0 || asked != QVInstall::Day_Of_Life()) return false;
    const int value = offer == "share" ? ShareAsk::ValueFor(kPendingShareSurface.Get()) : 0;
    // Disarmed and saved before the event goes out, so a stop in between cannot lead to the same
    // ask being credited twice.
    kPendingDay.Set(offer, -1);
    ZSecurePrefs::Save();
    Offer_Taken(state, offer, value);
    return true;
  });
}

// --- once for each level and day

bool QVJourneyFunnel::Rewarded_Skip_Shown_Due(State state) { return Shown_Due(state, kRewardedSkipShown.key()); }

// More than a question: a yes is stored at once, so the same level and day then get a no. Ask only
// when the show is about to be reported. Without a state the answer is yes and nothing is stored.
bool QVJourneyFunnel::Shown_Due(State state, std::string_view key) {
  if (!state) return true;
  return Guard("QVJourneyFunnel.Shown_Due", true, [&] {
    const Stored<std::string> shown(key);
    const auto answer = Policy::ShownThrottle::OncePerLevelPerDay(shown.Get(), state->current_level, Today());
    if (answer.due) {
      shown.Set(answer.updated);
      ZSecurePrefs::Save();
    }
    return answer.due;
  });
}

// --- share asks, shortcuts, ratings, credited levels

void QVJourneyFunnel::Share_Ask_Tapped(int surface) {
  // Checked before ShareAsk::Key, so a number that is no surface never becomes a stored name.
  if (!ShareAsk::IsSurface(surface)) return;
  Guard("QVJourneyFunnel.Share_Ask_Tapped", [&] {
    const std::string_view name = ShareAsk::Key(surface);
    kShareTaps.Set(name, ShareAsk::Increment(kShareTaps.Get(name)));
    ZSecurePrefs::Save();
  });
}

std::string QVJourneyFunnel::Share_Taps_Json() {
  return ShareAsk::TapsJson(Counts(kShareTaps, ShareAsk::All, ShareAsk::Key));
}

void QVJourneyFunnel::Shortcut_Tapped(std::string_view feature) {
  Guard("QVJourneyFunnel.Shortcut_Tapped", [&] {
    // The feature is not checked here, but Shortcut_Taps_Json walks MoreMenu::Features, so a new
    // feature has to be listed there for its taps to appear.
    kShortcutTaps.Set(feature, MoreMenu::Increment(kShortcutTaps.Get(feature)));
    ZSecurePrefs::Save();
  });
}

std::string QVJourneyFunnel::Shortcut_Taps_Json() { return MoreMenu::Json(Counts(kShortcutTaps, MoreMenu::Features)); }

bool QVJourneyFunnel::Share_Asked_Today() {
  // The fallback is true: if the day cannot be read, the player counts as already asked.
  return Guard("QVJourneyFunnel.Share_Asked_Today", true,
               [&] { return kShareAskDay.Get() == QVInstall::Day_Of_Life(); });
}

void QVJourneyFunnel::Rate_Flow_Result(State state, std::string_view path) {
  if (!state || !state->qv_firebase_manager || !Policy::RateFlowPath::IsKnownPath(path)) return;
  Guard("QVJourneyFunnel.Rate_Flow_Result", [&] {
    // The path goes with this event only; Send gets the bare name.
    Log_Event(state, "rate_flow_result", "path", path);
    Send(state, "rate_flow_result");
  });
}

void QVJourneyFunnel::Level_Credited(std::string_view source, int level) {
  if (!Policy::Holds(LevelCredit::Sources, source)) return;
  Guard("QVJourneyFunnel.Level_Credited", [&] {
    const int old = kCredited.Get(source), raised = LevelCredit::Raise(old, level);
    // With 40 stored, a credit for level 35 leaves 40, so nothing is saved or logged.
    if (raised == old) return;
    kCredited.Set(source, raised);
    ZSecurePrefs::Save();
    QVTestLog::Line("LEVEL_CREDIT", std::string(source) + " " + Text(old) + " -> " + Text(raised));
  });
}

std::string QVJourneyFunnel::Level_Credit_Json() { return LevelCredit::Json(Counts(kCredited, LevelCredit::Sources)); }

}  // namespace QV
