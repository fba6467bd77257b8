#pragma once
#include <string_view>

#include "ads/ad_answer.h"
#include "ads/full_screen_ads.h"
#include "ads/rules/interstitial_loop.h"

namespace QV {

// The interstitial at a natural break of the game: paid, or one of our own.
class InterstitialAds final : public FullScreenAds {
 public:
  InterstitialAds() : FullScreenAds(platform::AdFormat::Interstitial, "interstitial") {}
  void Load_GAD_Interstitials();
  // True: one comes up, and `then` is answered once. Uncounted ones ask no rule.
  bool Show_GAD_Interstitial(bool show_using_counter, AdDone then);

 private:
  void Load_Again_In(float seconds);

  // --- is one due? (interstitial_gate.cpp)
  bool Due();
  Policy::InterstitialLoop::Input Situation() const;
  Policy::InterstitialLoop::Result Decide(const Policy::InterstitialLoop::Input& input) const;
  void Log_Gate(const Policy::InterstitialLoop::Input& input, const Policy::InterstitialLoop::Result& result) const;
  bool Held_By_Experiment() const;

  std::string_view Why_None();  // a code of AdNoFill; drops one that is too old
  void Handle_Inter_Gate_No_Fill(std::string_view reason);
  bool Show_House_Interstitial(AdDone then);
  void Show_Interstitial_Action(AdDone then);
  void Note_Shown();

  int retryAttemptInters = 0;
};

}  // namespace QV
