#pragma once
#include <string_view>

#include "engine/ref.h"
#include "progress/rules/share_asks.h"

namespace QV {

class QVPreferences;

// When the player was asked to share, and whether they did.
struct QVShares {
  using State = const engine::Ref<QVPreferences>&;

  static void Note_Shared(QVPreferences& state);

  // --- the ask for a medal, by its place on the ladder
  static int Last_Tier();  // -1 before the first
  static void Note_Tier(int tier);

  // --- the offer on the pass screen, at most once a day
  static bool Offered_On_Pass_Today();
  static int Pass_Offers();
  static void Note_Pass_Offer();

  // --- the ask on a day of the streak's or the install's own
  static Policy::TenureShare::Decision Tenure_Ask(State state);
  static bool Tenure_Forced();  // by a tester: nothing counts
  static void Note_Tenure_Ask(const Policy::TenureShare::Decision& ask);
};

}  // namespace QV
