#include <algorithm>

#include "base/numbers.h"
#include "core/secure_prefs.h"
#include "core/today.h"
#include "journal/journal_store.h"
#include "policy/rules/policy_decisions.h"
#include "policy/rules/wall_policies.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using namespace Journal;
using Policy::Text;

std::string Shown_Key(std::string_view promotion) { return "promo_shown_" + std::string(promotion); }
std::string Acted_Key(std::string_view promotion) { return "promo_acted_" + std::string(promotion); }

void Put(std::string_view key, int value) {
  ZSecurePrefs::SetInt(key, value);
  ZSecurePrefs::Save();
}

}  // namespace

// --- continues: the counts belong to one level at a time

void QVJourneyFunnel::Continue_State_Sync(int level) {
  if (ZSecurePrefs::GetInt("continue_state_level", -1) == level) return;
  ZSecurePrefs::SetInt("continue_state_level", level);
  ZSecurePrefs::SetInt("continue_used_this_level", 0);
  ZSecurePrefs::SetInt("continue_declines_this_level", 0);
  Put("continue_fails_since_offer", kNever);
}

int QVJourneyFunnel::Continues_Used_This_Level(int level) {
  Continue_State_Sync(level);
  return ZSecurePrefs::GetInt("continue_used_this_level");
}

int QVJourneyFunnel::Continue_Declines_This_Level(int level) {
  Continue_State_Sync(level);
  return ZSecurePrefs::GetInt("continue_declines_this_level");
}

int QVJourneyFunnel::Continue_Declines_Today(State state, int level) {
  const int declines = Continue_Declines_This_Level(level);
  return Guard("QVJourneyFunnel.Continue_Declines_Today", declines, [&] {
    static const Policy::WallPolicy kShipped;
    const Policy::WallPolicy* wall = QVPolicyBridge::WallFor(state);
    return Policy::PolicyDecisions::ContinueDeclinesToday(wall ? wall : &kShipped, declines,
                                                          ZSecurePrefs::GetString("continue_declines_day"), Today());
  });
}

int QVJourneyFunnel::Failures_Since_Continue_Offer(int level) {
  Continue_State_Sync(level);
  return ZSecurePrefs::GetInt("continue_fails_since_offer", kNever);
}

void QVJourneyFunnel::Continue_Failure_Counted(int level) {
  const int fails = Failures_Since_Continue_Offer(level);
  if (fails != kNever) Put("continue_fails_since_offer", fails + 1);
}

void QVJourneyFunnel::Continue_Offer_Was_Shown(int level) {
  Continue_State_Sync(level);
  Put("continue_fails_since_offer", 0);
}

void QVJourneyFunnel::Continue_Taken(State state, int level) {
  ++Continues_This_Session;
  Continue_State_Sync(level);
  Raise("continue_used_this_level");
  if (state) Raise("continues_total");
  ZSecurePrefs::Save();
  Note_Action(state, "cont:" + Text(level));
  Touch_Day(state, "cont", 1);  // no counter of a day: today gets its entry
}

void QVJourneyFunnel::Continue_Declined(State state, int level) {
  Guard("QVJourneyFunnel.Continue_Declined", [&] {
    ZSecurePrefs::SetInt("continue_declines_this_level",
                         Policy::SaturatingAdd(Continue_Declines_Today(state, level), 1));
    ZSecurePrefs::SetString("continue_declines_day", Today());
    ZSecurePrefs::Save();
    Note_Action(state, "contno:" + Text(level));
  });
}

// --- promotions

void QVJourneyFunnel::Promo_Shown(State state, std::string_view name) {
  if (name.empty()) return;
  Raise(Shown_Key(name));
  ZSecurePrefs::Save();
  ++Promos_This_Session;
  Note_Interruptive_Shown();
  Note_Action(state, "promo:" + std::string(name));
}

void QVJourneyFunnel::Promo_Acted(State state, std::string_view name) {
  if (name.empty()) return;
  Raise(Acted_Key(name));
  ZSecurePrefs::Save();
  Note_Action(state, "took:" + std::string(name));
}

int QVJourneyFunnel::Promo_Shows(std::string_view name) {
  return name.empty() ? 0 : ZSecurePrefs::GetInt(Shown_Key(name));
}

int QVJourneyFunnel::Promo_Dismissals(std::string_view name) {
  return name.empty() ? 0 : std::max(0, Promo_Shows(name) - ZSecurePrefs::GetInt(Acted_Key(name)));
}

}  // namespace QV
