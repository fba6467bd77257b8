#pragma once
#include "game/outcome/outcome.h"

namespace QV {

// The last shot again, for a rewarded ad.
class ContinueOffer final : public OutcomePart {
 public:
  bool continue_offer_pending = false, watching_continue_ad = false;

  void Evaluate_Rewarded_Continue(bool close_shot_fail);  // once for each fail
  bool Rewarded_Continue_Possible() const;
  static bool Continue_Test_Mode();  // a tester wants to see the offer at every fail
  void Watch_Ad_To_Continue();
  void Decline_Rewarded_Continue();
};

}  // namespace QV
