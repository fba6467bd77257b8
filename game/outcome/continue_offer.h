#pragma once
#include "ads/ad_answer.h"
#include "game/outcome/outcome.h"

namespace QV {

// The last shot again, for a rewarded ad: offered after a close fail at a level that has cost many, and played on from
// there. Every way in which the ad can end leads on.
class ContinueOffer final : public OutcomePart {
 public:
  bool continue_offer_pending = false, watching_continue_ad = false;
  Ref<engine::Object> continue_offer_view;  // the card, once there was an offer
  float covered = 0;                        // by it from below, of the screen's height

  void Evaluate_Rewarded_Continue(bool close_shot_fail);  // once for each fail
  bool Rewarded_Continue_Possible() const;                // an ad is there; a free retry can wait
  static bool Continue_Test_Mode();                       // a tester wants to see the offer at every fail
  void Watch_Ad_To_Continue();
  void Decline_Rewarded_Continue();

 private:
  bool Ready() const;
  bool Ad_Loaded() const;
  bool Gate_Allows(float closeness) const;
  int Extra_Continue(float closeness) const;
  bool Continue_Record_Attempt() const;
  bool Continue_Same_Shot_Rebuy() const;
  void Note_Fail_Facts(float closeness) const;
  std::string Continue_Offer_Headline() const;
  void Show_Continue_Offer_View();
  void Note_Shown() const;
  void Withdraw();
  void Decline_Continue_Silently();
  void Answered(AdAnswer answer);
  void Grant_Rewarded_Continue();
  void Drop(const char* why);

  int continue_bought_shot_dots = -1, continue_bought_shot_times = 0;  // the dots left when one was last granted
};

}  // namespace QV
