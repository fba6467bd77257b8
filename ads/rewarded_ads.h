#pragma once
#include "ads/ad_answer.h"
#include "ads/full_screen_ads.h"

namespace QV {

// One rewarded ad in hand, asked for again until there is one, and what comes of watching it.
class RewardedAds final : public FullScreenAds {
 public:
  RewardedAds() : FullScreenAds(platform::AdFormat::Rewarded, "rewarded") {}
  void Load_GAD_Rewarded();
  // True: one comes up behind a short notice, and `then` is answered once: rewarded also when the reward comes a little
  // after the ad's close, and for a continue that was watched long enough; not shown when the ad is gone after all.
  bool Show_GAD_Rewarded(AdPurpose purpose, AdDone then, bool show_using_counter);

 private:
  static engine::Routine Show_GAD_Rewarded_Action(RewardedAds& self, AdPurpose purpose, AdDone then);
  bool Stands_In_For_An_Interstitial() const;
  void Put_On_Screen(AdPurpose purpose);
  void Load_Failed();
  bool Watched_Long_Enough() const;
  AdAnswer Answer(AdPurpose purpose) const;
  void Pay(AdPurpose purpose);  // what is the player's whether or not who asked is still there
  void Tell_What_Was_Earned();  // once the game is in view again

  struct Watched {
    bool over = false, failed = false, rewarded = false;
  };
  Watched watched;
  bool showing = false;  // from the notice to the answer
  std::string earned_words;
  int retryAttemptRewarded = 0;
};

}  // namespace QV
