#pragma once
#include <functional>
#include <string_view>

#include "ads/rules/offer_algorithms.h"
#include "menu/menu_room.h"
#include "social/own_promos.h"

namespace QV {

// At most one promotion of our own for each arrival, chosen among six; after a pass the game may ask to be rated or
// shared instead.
class MenuPromotions final : public MenuRoom {
 public:
  void Return_Promo_View(bool streak_view_showing);
  void Open_Promo_Card();  // of the remote configuration
  bool Offers_Allowed_Now();
  void Log_Offer_Decision(std::string_view offer, const Policy::OfferAlgorithms::Verdict& verdict);
  bool showing_menu_prompt = false;

 private:
  bool Promo_Yields();
  bool Check_Show_Promo();
  void Show_Best_Promo();
  bool Show_Selected_Promo(std::string_view name, PromoShare share = {}, std::function<void()> shown = {});
  void Show_Menu_Badge();
  bool Maybe_Ask_For_Rating_Or_Share();
  bool Maybe_Ask_Tenure_Share();
  bool May_Ask_For_Share(int level, int share_level);

  bool first_try_beat_this_arrival = false;
};

}  // namespace QV
