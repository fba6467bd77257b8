#include "progress/interruptions.h"

#include <algorithm>

#include "ads/rules/allocator.h"
#include "ads/rules/interruption_spacing.h"
#include "base/numbers.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "engine/guard.h"
#include "journal/first_session_state.h"
#include "remote/firebase_manager.h"

namespace QV {

using namespace Policy;
using engine::Guard;

namespace {

std::string SuppressionKey(std::string_view reason) { return "supp_" + std::string(reason); }

}  // namespace

void QVInterruptions::Record_Level_End() {
  Guard("QVInterruptions.Record_Level_End", [] {
    const int ends = ZSecurePrefs::GetInt("level_ends_since_interruption");
    ZSecurePrefs::SetInt("level_ends_since_interruption", SaturatingAdd(ends, 1));
    ZSecurePrefs::Save();
  });
}

void QVInterruptions::Record_Interruption(State state) {
  Guard("QVInterruptions.Record_Interruption", [] {
    ZSecurePrefs::SetInt("had_any_interruption", 1);
    ZSecurePrefs::SetInt("level_ends_since_interruption", 0);
    ZSecurePrefs::Save();
  });
  QVFirstSessionState::Note_Interruption(state);
}

bool QVInterruptions::Push_Ask_May_Interrupt() {
  return Guard("QVInterruptions.Push_Ask_May_Interrupt", true, [] {
    return InterruptionSpacing::PushAskMayInterrupt(ZSecurePrefs::GetInt("had_any_interruption") == 1,
                                                    ZSecurePrefs::GetInt("level_ends_since_interruption"));
  });
}

void QVInterruptions::Record_Suppression(std::string_view reason) {
  if (std::ranges::find(Allocator::Reason::All, reason) == std::end(Allocator::Reason::All)) return;
  Guard("QVInterruptions.Record_Suppression",
        [&] { ZSecurePrefs::SetInt(SuppressionKey(reason), SaturatingAdd(Suppression_Count(reason), 1)); });
}

int QVInterruptions::Suppression_Count(std::string_view reason) { return ZSecurePrefs::GetInt(SuppressionKey(reason)); }

void QVInterruptions::Record_Rate_Ask_Blocked(State state, std::string_view reason) {
  if (!state || reason.empty() || !state->qv_firebase_manager) return;
  state->qv_firebase_manager->LogFirebaseAnalyticsEventParam("offer_rate_blocked", "reason", reason);
}

}  // namespace QV
