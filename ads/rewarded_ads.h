#pragma once
#include <memory>

#include "ads/ad_answer.h"
#include "core/component.h"
#include "platform/ads.h"

namespace QV {

// One rewarded ad in hand, asked for again until there is one, and what comes of watching it.
class RewardedAds final : public QVComponent {
 public:
  void Load_GAD_Rewarded();
  bool Rewarded_Ad_In_Hand() const;
  // True: one comes up behind a short notice, and `then` is answered once: rewarded also when the reward comes a little
  // after the ad's close, and for a continue that was watched long enough; not shown when the ad is gone after all.
  bool Show_GAD_Rewarded(AdPurpose purpose, AdDone then, bool show_using_counter);

 private:
  struct Watched {  // what the service tells of the ad on screen; moments in real time
    double since = 0, opened_at = -1, closed_at = -1;
    bool rewarded = false, failed = false;
    bool over() const;
  };
  static engine::Routine Show_GAD_Rewarded_Action(RewardedAds& self, AdPurpose purpose, AdDone then);
  bool Stands_In_For_An_Interstitial() const;
  void Present();
  void Load_Failed();
  bool Watched_Long_Enough() const;
  AdAnswer Answer(AdPurpose purpose) const;
  void Pay(AdPurpose purpose) const;  // what is the player's whether or not who asked is still there
  void Log(const char* event) const;

  std::unique_ptr<platform::FullScreenAd> rewarded_GAD_View;
  Watched watched;
  bool showing = false;
  int retryAttemptRewarded = 0;
  double asked_at = -1;  // for the ad that is still to come; real time
};

// The notice before a full-screen ad and while its reward is late.
void Create_Ad_Progress_View(const Ref<QVPreferences>& state, std::string_view label);
void Hide_Ad_Progress_View(const Ref<QVPreferences>& state);

}  // namespace QV
