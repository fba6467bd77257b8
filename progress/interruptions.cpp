#include "progress/interruptions.h"

#include <algorithm>

#include "ads/rules/allocator.h"
#include "ads/rules/interruption_spacing.h"
#include "base/numbers.h"
#include "core/preferences.h"
#include "core/stored.h"
#include "engine/guard.h"
#include "journal/first_session_state.h"
#include "remote/firebase_manager.h"

namespace QV {

using namespace Policy;
using engine::Guard;

namespace {

constexpr Stored<int> kLevelEnds{"level_ends_since_interruption"};
constexpr Stored<bool> kAnyInterruption{"had_any_interruption"};
constexpr StoredEach<int> kSuppressed{"supp_"};  // by reason

}  // namespace

void QVInterruptions::Record_Level_End() {
  Guard("QVInterruptions.Record_Level_End", [] {
    kLevelEnds.Raise();
    ZSecurePrefs::Save();
  });
}

void QVInterruptions::Record_Interruption(State state) {
  Guard("QVInterruptions.Record_Interruption", [] {
    kAnyInterruption.Set(true);
    kLevelEnds.Set(0);
    ZSecurePrefs::Save();
  });
  QVFirstSessionState::Note_Interruption(state);
}

bool QVInterruptions::Push_Ask_May_Interrupt() {
  return Guard("QVInterruptions.Push_Ask_May_Interrupt", true,
               [] { return InterruptionSpacing::PushAskMayInterrupt(kAnyInterruption.Get(), kLevelEnds.Get()); });
}

void QVInterruptions::Record_Suppression(std::string_view reason) {
  if (std::ranges::find(Allocator::Reason::All, reason) == std::end(Allocator::Reason::All)) return;
  Guard("QVInterruptions.Record_Suppression", [&] { kSuppressed.Raise(reason); });
}

int QVInterruptions::Suppression_Count(std::string_view reason) { return kSuppressed.Get(reason); }

void QVInterruptions::Record_Rate_Ask_Blocked(State state, std::string_view reason) {
  if (!state || reason.empty() || !state->qv_firebase_manager) return;
  state->qv_firebase_manager->LogFirebaseAnalyticsEventParam("offer_rate_blocked", "reason", reason);
}

}  // namespace QV
