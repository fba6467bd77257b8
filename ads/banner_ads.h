#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "ads/rules/collapsible_banner.h"
#include "core/component.h"
#include "platform/ads.h"

namespace QV {

// The paid banner at the lower edge and the strip behind it. A banner of our own may take its place.
class BannerAds final : public QVComponent {
 public:
  void Request_Banner();  // the game wants one from now on
  void Load_GAD_Banner();
  void Show_GAD_Banner();
  void Hide_GAD_Banner();
  std::optional<float> Banner_Height() const;  // pixels

  void Show_GAD_Banner_Ad_View_Background();
  void Hide_GAD_Banner_Ad_View_Background();
  bool Banner_Background_Visible() const;

  // --- with our own ads
  void Suspend_Paid_Banner_For_House_Full_Screen();
  void Resume_Banner_After_House_Full_Screen();
  void Banner_Mode_Changed();
  bool House_Banner_May_Show() const;
  void Show_Held_House_Banner();

  // --- the form that opens larger until the player folds it (collapsible_banner.cpp)
  void Consider_Collapsible_Banner_Reload();
  void Replace_Collapsible_On_Game_Entry();
  bool Consume_Collapsible_Since_Play();
  void Force_Collapsible_Banner_Now();
  std::string Collapsible_Age() const;

  // --- what testers read
  std::string Banner_Geometry = "—", Collapsible_Status = "no banner load yet";
  void Note_Banner_Geometry();
  static void Force_Usual_Size();

 private:
  void Loaded();
  void Failed();
  void Make_View(platform::Ads& service);
  void Drop_View();
  void Take_Away();  // from the screen; it keeps its ad
  bool House_Banner_Takes_Over() const;
  bool Kept_Hidden_By_Intro() const;
  void Set_Showing(bool showing);

  Policy::CollapsibleBanner::Verdict Collapsible_Decision(bool& forced) const;
  bool Ask_For_Collapsible();
  void Note_What_Was_Served();
  void Sample_Geometry();
  void Count_Collapsible() const;
  bool Forces_Collapsible() const;
  bool Swap_Collapsible_For_Plain(std::string_view why);
  void Load_Plain(std::string_view why);

  std::unique_ptr<platform::BannerAd> banner_GAD_View;
  bool banner_wanted = false, banner_filled = false;
  bool load_deferred_while_hidden = false, paid_banner_suspended = false;
  int retryAttemptBanners = 0;

  bool first_banner_of_session_done = false;
  bool collapsible_requested_this_load = false, collapsible_request_was_forced = false, banner_is_collapsible = false;
  bool next_banner_load_is_plain = false, collapsible_since_play = false;
  double collapsible_served_at = -1;  // real time
};

}  // namespace QV
