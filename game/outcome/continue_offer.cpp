#include "game/outcome/continue_offer.h"

#include "core/preferences.h"

namespace QV {

// Not in the game yet: the last shot for a rewarded ad.
void ContinueOffer::Evaluate_Rewarded_Continue(bool /*close_shot*/) {
  continue_offer_pending = qvP->declined_continue_this_fail = false;
}
bool ContinueOffer::Rewarded_Continue_Possible() const { return false; }
bool ContinueOffer::Continue_Test_Mode() { return false; }
void ContinueOffer::Watch_Ad_To_Continue() {}
void ContinueOffer::Decline_Rewarded_Continue() {}

}  // namespace QV
