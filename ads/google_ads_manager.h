#pragma once
#include <functional>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "ads/ad_answer.h"
#include "ads/rules/ad_revenue_buffer.h"
#include "core/component.h"
#include "platform/ads.h"

namespace QV {

class AppOpenAds;
class BannerAds;
class InterstitialAds;
class RewardedAds;

// The client of the advertising service, and the front of its formats: each has its own class. Only the ads facade, our
// own ads and the game's entry and return call it. Without a service nothing is ever loaded or on screen.
class QVGoogleAdsManager final : public QVComponent {
 public:
  void Setup();  // asks for consent and starts the service, which then sets the facade's google_ads_ready
  platform::Ads* Open_Service() const;  // to ask for ads: none until consent is answered and the service has started
  std::string Mediated_Unit(std::string_view format) const;  // of "banner", "interstitial", "rewarded", "app_open"

  // --- banner, at the lower edge, and the strip behind it
  bool isBannerShowing = false;
  std::optional<float> Banner_Height() const;  // pixels; none without a banner
  void Request_Banner();                       // the game wants one from now on
  void Show_GAD_Banner();
  void Hide_GAD_Banner();
  void Show_GAD_Banner_Ad_View_Background();
  void Hide_GAD_Banner_Ad_View_Background();
  bool Banner_Background_Visible() const;
  void Consider_Collapsible_Banner_Reload();  // on the menu's arrival from the game
  void Replace_Collapsible_On_Game_Entry();
  bool Consume_Collapsible_Since_Play();  // did one open since last asked?

  // --- the banner's slot, for our own ads
  void Suspend_Paid_Banner_For_House_Full_Screen();
  void Resume_Banner_After_House_Full_Screen();
  void Banner_Mode_Changed();          // ours may show now, or no longer
  bool House_Banner_May_Show() const;  // a banner is wanted, and there is no paid one
  void Show_Held_House_Banner();       // the launch has settled

  // --- interstitial
  int current_interstitial_ad_counter = 0;  // natural breaks since the last one
  void Count_Break();
  void Set_Breaks(int breaks);
  static void Forget_Todays_Interstitials();
  void Load_GAD_Interstitials();
  // True: a paid or house one comes up, and its end answers, once. False: no answer comes.
  bool Show_GAD_Interstitial(bool show_using_counter, AdDone then);

  // --- rewarded
  void Load_GAD_Rewarded();
  bool Show_GAD_Rewarded(AdPurpose purpose, AdDone then, bool show_using_counter);  // as with an interstitial
  bool Rewarded_Ad_In_Hand() const;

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

  // --- what the formats share
  void Note_Fullscreen_Closed();
  double Seconds_Since_Fullscreen() const;                                               // infinite: none was shown
  std::function<void(const platform::AdValue&)> Books_Revenue(std::string_view format);  // for any thread

  // --- for testers; in other builds these do nothing
  Ref<BannerAds> banner;
  bool Test_Devices_Registered = false;
  void Serve_Real_Ads_This_Session();  // until the next start
  void Open_Ad_Inspector();

 protected:
  void OnEnable() override;
  void OnPause(bool paused) override;

 private:
  void Consent_Known(const char* state, bool granted);
  void Init_Google_Ads();
  void Register_Test_Devices();
  void Decide_Mediation();
  void Flush_Ad_Revenue();

  Ref<InterstitialAds> interstitial;
  Ref<RewardedAds> rewarded;
  Ref<AppOpenAds> app_open;
  const std::shared_ptr<Policy::AdRevenueBuffer> ad_revenue_buffer = std::make_shared<Policy::AdRevenueBuffer>();
  double last_fullscreen_closed_at = -std::numeric_limits<double>::infinity();  // real time
};

}  // namespace QV
