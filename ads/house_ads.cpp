#include "ads/house_ads.h"

namespace QV {

bool QVHouseAds::Should_Show(State /*state*/, std::string_view /*format*/, bool /*paid_ad_ready*/) { return false; }
bool QVHouseAds::Show_Full_Screen(State, std::string_view /*format*/, std::function<void()> /*on_closed*/) {
  return false;
}
void QVHouseAds::Show_Banner(State /*state*/, bool /*admin_preview*/) {}
void QVHouseAds::Hide_Banner() {}
void QVHouseAds::Settle_Launch(State /*state*/, std::string_view /*why*/) {}

bool QVHouseAds::Override_Allowed() { return false; }
std::string QVHouseAds::Override() { return ""; }
std::string QVHouseAds::Creative_Override() { return ""; }
std::string QVHouseAds::Promo_Override(std::string_view /*format*/) { return ""; }
bool QVHouseAds::Set_Override(std::string_view /*value*/) { return false; }
bool QVHouseAds::Set_Creative_Override(std::string_view /*value*/) { return false; }
bool QVHouseAds::Set_Promo_Override(std::string_view /*format*/, std::string_view /*value*/) { return false; }
std::string QVHouseAds::Creative_For(State /*state*/, std::string_view /*format*/) { return ""; }
std::string QVHouseAds::Promo_For(State /*state*/, std::string_view /*format*/) { return "campaign"; }

}  // namespace QV
