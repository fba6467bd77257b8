/*
 * Counts how the player answers offers to continue a level, and how often each promotion was shown
 * and acted on. The continue counts belong to the level in kContinueLevel, and a call that names
 * another level hands them over and clears them first. Declines are stored with the day of the
 * last one, so the policy can judge how many still count today. Promotions are counted by name and
 * feed the session's counters too.
 */
#include <algorithm>

#include "base/numbers.h"
#include "core/stored.h"
#include "core/today.h"
#include "journal/journal_store.h"
#include "policy/rules/policy_decisions.h"
#include "policy/rules/wall_policies.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using namespace Journal;
using Policy::Text;

constexpr int kNever = QVJourneyFunnel::kNever;
constexpr Stored<int> kContinueLevel{"continue_state_level", -1};  // whose the next four are
constexpr Stored<int> kContinuesUsed{"continue_used_this_level"}, kDeclines{"continue_declines_this_level"};
constexpr Stored<std::string> kDeclinesDay{"continue_declines_day"};
// kNever means that this level has had no offer yet; 0 means one was shown and no failure has
// followed.
constexpr Stored<int> kFailsSinceOffer{"continue_fails_since_offer", kNever};
constexpr Stored<int> kContinues{"continues_total"};
constexpr StoredEach<int> kPromoShown{"promo_shown_"}, kPromoActed{"promo_acted_"};  // by promotion

}  // namespace

// --- continues: the counts belong to one level at a time

void QVJourneyFunnel::Continue_State_Sync(int level) {
  // This return keeps the counts while the level stays the same. With 2 continues used on level
  // 12, a call for 13 sets 0, and a later call for 12 starts from 0 again, because the 2 was not
  // kept.
  if (kContinueLevel.Get() == level) return;
  kContinueLevel.Set(level);
  kContinuesUsed.Set(0);
  kDeclines.Set(0);
  kFailsSinceOffer.Set(kNever);
  ZSecurePrefs::Save();
}

int QVJourneyFunnel::Continues_Used_This_Level(int level) {
  // Even a read can clear the counts, so pass the level being played and not one merely being
  // looked at.
  Continue_State_Sync(level);
  return kContinuesUsed.Get();
}

int QVJourneyFunnel::Continue_Declines_This_Level(int level) {
  Continue_State_Sync(level);
  return kDeclines.Get();
}

int QVJourneyFunnel::Continue_Declines_Today(State state, int level) {
  const int declines = Continue_Declines_This_Level(level);
  return Guard("QVJourneyFunnel.Continue_Declines_Today", declines, [&] {
    // Stands in when the bridge has no wall policy for this state.
    static const Policy::WallPolicy kShipped;
    const Policy::WallPolicy* wall = QVPolicyBridge::WallFor(state);
    return Policy::PolicyDecisions::ContinueDeclinesToday(wall ? wall : &kShipped, declines, kDeclinesDay.Get(),
                                                          Today());
  });
}

int QVJourneyFunnel::Failures_Since_Continue_Offer(int level) {
  Continue_State_Sync(level);
  return kFailsSinceOffer.Get();
}

void QVJourneyFunnel::Continue_Failure_Counted(int level) {
  const int fails = Failures_Since_Continue_Offer(level);
  // Failures before the first offer are not counted; adding 1 would turn the marker into an
  // ordinary number. After an offer the count runs 0, 1, 2.
  if (fails == kNever) return;
  kFailsSinceOffer.Set(fails + 1);
  ZSecurePrefs::Save();
}

void QVJourneyFunnel::Continue_Offer_Was_Shown(int level) {
  // Must come before the 0 is written, or the next call that syncs to this level would replace it
  // with kNever.
  Continue_State_Sync(level);
  kFailsSinceOffer.Set(0);
  ZSecurePrefs::Save();
}

void QVJourneyFunnel::Continue_Taken(State state, int level) {
  ++Continues_This_Session;
  Continue_State_Sync(level);
  kContinuesUsed.Raise();
  // The level's own count rises with or without a state, the total only with one.
  if (state) kContinues.Raise();
  ZSecurePrefs::Save();
  Note_Action(state, "cont:" + Text(level));
  Touch_Day(state, "cont", 1);  // no counter of a day: today gets its entry
}

void QVJourneyFunnel::Continue_Declined(State state, int level) {
  Guard("QVJourneyFunnel.Continue_Declined", [&] {
    // The day is overwritten only after this line, because Continue_Declines_Today compares the
    // old day with today. If it answers 0, the stored count restarts at 1; if it answers 2, it
    // becomes 3.
    kDeclines.Set(Policy::SaturatingAdd(Continue_Declines_Today(state, level), 1));
    kDeclinesDay.Set(Today());
    ZSecurePrefs::Save();
    Note_Action(state, "contno:" + Text(level));
  });
}

// --- promotions

void QVJourneyFunnel::Promo_Shown(State state, std::string_view name) {
  if (name.empty()) return;
  kPromoShown.Raise(name);
  ZSecurePrefs::Save();
  ++Promos_This_Session;
  Note_Interruptive_Shown();
  Note_Action(state, "promo:" + std::string(name));
}

void QVJourneyFunnel::Promo_Acted(State state, std::string_view name) {
  if (name.empty()) return;
  kPromoActed.Raise(name);
  ZSecurePrefs::Save();
  Note_Action(state, "took:" + std::string(name));
}

int QVJourneyFunnel::Promo_Shows(std::string_view name) { return name.empty() ? 0 : kPromoShown.Get(name); }

int QVJourneyFunnel::Promo_Dismissals(std::string_view name) {
  // A promotion counts as dismissed from the moment it is shown until it is acted on: 5 shows and
  // 2 acts give 3. The floor of 0 covers more acts than shows.
  return name.empty() ? 0 : std::max(0, Promo_Shows(name) - kPromoActed.Get(name));
}

}  // namespace QV
