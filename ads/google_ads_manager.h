#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "ads/ad_answer.h"
#include "core/component.h"

namespace QV {

class RewardedAds;

// The client of the advertising service: it holds one ad of each format and shows it when its own gates allow. Only the
// ads facade and the game's entry and return call it. Without a service nothing is ever loaded or on screen.
class QVGoogleAdsManager final : public QVComponent {
 public:
  int current_interstitial_ad_counter = 0;  // natural breaks since the last interstitial

  void Setup();  // asks for consent and starts the service, which then sets the facade's google_ads_ready
  std::string Mediated_Unit(std::string_view format) const;  // of "banner", "interstitial", "rewarded", "app_open"

  // --- banner, at the lower edge, and the strip behind it
  bool isBannerShowing = false;
  std::optional<float> Banner_Height() const;  // pixels; none without a banner, or when the service cannot tell
  void Request_Banner();                       // the game wants one from now on
  void Show_GAD_Banner();
  void Hide_GAD_Banner();
  void Show_GAD_Banner_Ad_View_Background();
  void Hide_GAD_Banner_Ad_View_Background();
  bool Banner_Background_Visible() const;
  void Consider_Collapsible_Banner_Reload();  // on the menu's arrival from the game
  void Replace_Collapsible_On_Game_Entry();

  // --- interstitial
  void Load_GAD_Interstitials();
  // True: a paid or house one comes up, and its end answers, once. False: no answer comes.
  bool Show_GAD_Interstitial(bool show_using_counter, AdDone then);

  // --- rewarded
  void Load_GAD_Rewarded();
  bool Show_GAD_Rewarded(AdPurpose purpose, AdDone then, bool show_using_counter);  // as with an interstitial
  bool Rewarded_Ad_In_Hand() const;

  // --- level skips earned with rewarded ads (rewarded_skips.cpp)
  int Rewarded_Ads_Required() const;  // for one skip, 1 … 5
  int Free_Skip_Ads_Watched() const;  // towards the next one
  void Rebaseline_Free_Skip_Ads();    // after the number of ads for a skip has changed
  static int Rewarded_Skips_Today();
  void Grant_Rewarded_Skip_Credit();  // for one ad watched; enough of them make a skip

  // --- app-open
  void Load_App_Open_Ad();
  void Ensure_App_Open_Fresh(std::string_view why, bool now);
  void Show_App_Open_Ad();
  bool App_Open_Ready() const;
  bool App_Open_Stale() const;
  bool App_Open_Loading() const;
  bool App_Open_Failed_Since(double real_time) const;
  static int App_Opens_Today();
  static double Seconds_Since_Last_App_Open();  // -1: never shown

 protected:
  void OnEnable() override;

 private:
  void Consent_Known(const char* state, bool granted);
  void Init_Google_Ads();
  void Decide_Mediation();

  Ref<RewardedAds> rewarded;
};

}  // namespace QV
