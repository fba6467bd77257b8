#pragma once
#include <string_view>

#include "ads/full_screen_ads.h"

namespace QV {

// The ad on the player's arrival: a fresh one is kept in hand while this player may be shown one today.
class AppOpenAds final : public FullScreenAds {
 public:
  AppOpenAds() : FullScreenAds(platform::AdFormat::AppOpen, "app_open") {}

  // --- loading. `why` is for the log.
  void Load_App_Open_Ad();
  void Ensure_App_Open_Fresh(std::string_view why, bool now);
  bool App_Open_Ready() const;
  bool App_Open_Stale() const;
  bool App_Open_Loading() const { return Requested(); }
  bool App_Open_Failed_Since(double real_time) const { return app_open_failed_at >= real_time; }

  void Show_App_Open_Ad();

  static int App_Opens_Today();
  static double Seconds_Since_Last_App_Open();  // -1: never shown

 protected:
  void OnFrame() override;
  void OnPause(bool paused) override;

 private:
  bool App_Open_Load_Wanted() const;
  void Request_App_Open(bool keep_held, std::string_view why);
  void Load_Failed(const platform::AdError& error);
  void Load_Again_In(float seconds);

  bool May_Show() const;
  std::string_view Why_None();  // a code of AdNoFill; drops one that is too old
  bool Show_House_App_Open(std::string_view reason, bool ready);
  void Show_Paid();
  void Ended(End end);
  void Handle_App_Open_Not_Ready(std::string_view reason);
  void Note_App_Open_Shown();
  void Refund_App_Open_Shown();

  double app_open_failed_at = -1, app_open_fresh_check_at = 0;  // real time
  int app_open_load_failures = 0;
  std::string app_open_prev_stamp;  // before the last show was counted
};

}  // namespace QV
