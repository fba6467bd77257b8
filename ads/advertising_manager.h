#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "ads/ad_answer.h"
#include "core/component.h"
#include "core/launch.h"
#include "core/signal.h"

namespace QV {

// The one door to advertising: everyone asks here, and only this facade talks to the advertising client. Ads are
// refused in the Midnight experience and while the service is not ready.
class QVAdvertisingManager final : public QVComponent {
 public:
  // --- which network serves a format; the second one shows nothing
  bool google_banner = false, google_interstitial = false, google_rewarded = false;
  bool alt_banner = true, alt_interstitial = true;
  bool google_ads_ready = false;  // set by the client once the service is up
  bool alt_ads_ready = false;

  // --- start-up
  bool init_setup_called = false;
  bool started_loading_ads = false;
  bool app_open_ad_load_started = false;
  void Init_Setup();
  void Follow_Config();     // the remote configuration has come
  int Att_Trigger_Level();  // asleep: for iOS, whose prompt would follow
  bool Check_Ads_Ready_State() const;

  // --- banner
  bool banner_ad_load_started = false;
  bool showing_intro_hide_banner = false;             // the first level's intro keeps it hidden
  void Load_Banners();                                // again at every level end until the load has started
  static inline PerLaunch<bool> Held_For_Pass_Share;  // nothing grows while the player looks at the card to share
  void Show_Banners();
  void Hide_Banners();

  // --- full-screen ads. Each call has one answer; Not_Shown may come within it. Capture handles, not this: the scene
  // may be gone by then.
  bool full_screen_up = false;  // one covers the game: no key plays it

  void Load_Interstitials();
  void Show_Intersitial(bool show_using_counter, AdDone then = {});
  // Past an interstitial, if one is due and wanted.
  static void Enter_Game(const Ref<QVPreferences>& state, bool with_ad = true);
  bool Return_Interstitial_Ready() const;  // asleep

  void Load_Rewarded_Ads();
  void Show_Rewarded(AdPurpose purpose, AdDone asker, bool show_using_counter = false);  // says why no reward comes
  std::function<void()> on_rewarded_loaded;        // one is in hand now, and may be offered
  static inline Signal<QVPreferences&> Paid_Late;  // a reward came after the answer
  bool Return_Rewarded_Ready() const;
  bool Return_Rewarded_Loaded();  // may one be offered? Requests one when none is in hand
  void Refresh_Rewarded_State();
  bool Check_Rewarded_Ready();
  int Next_Rewarded_Ready();  // rounds until the next interstitial

  // --- app-open
  bool showing_app_open_ad = false;
  std::function<void()> on_app_open_over;  // once: what may come up in the menu waits for the end of the launch's ad
  void App_Open_Over();
  bool Covered() const;  // by an ad

  // --- how many natural breaks lie between two interstitials
  int current_interstitial_ad_limit = 5;
  void Calculate_Ad_Limit();
  // A text of the remote "ad_rates_config_2".
  static std::optional<std::string> GetFieldFromJson(std::string_view json, std::string_view node,
                                                     std::string_view field);

 protected:
  void OnEnable() override;

 private:
  static engine::Routine Start_Loading_Ads(QVAdvertisingManager& self);
  void Choose_Networks();
  void Load_Everything();
  void Load_App_Open_Once();
  void Note_Ad_On_Screen();
  AdDone Answering(AdDone then);
};

}  // namespace QV
