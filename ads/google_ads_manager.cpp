#include "ads/google_ads_manager.h"

namespace QV {

void QVGoogleAdsManager::Setup() {}

std::optional<float> QVGoogleAdsManager::Banner_Height() const { return std::nullopt; }
void QVGoogleAdsManager::Request_Banner() {}
void QVGoogleAdsManager::Show_GAD_Banner() {}
void QVGoogleAdsManager::Hide_GAD_Banner() {}
void QVGoogleAdsManager::Show_GAD_Banner_Ad_View_Background() {}
void QVGoogleAdsManager::Hide_GAD_Banner_Ad_View_Background() {}
bool QVGoogleAdsManager::Banner_Background_Visible() const { return false; }
void QVGoogleAdsManager::Consider_Collapsible_Banner_Reload() {}
void QVGoogleAdsManager::Replace_Collapsible_On_Game_Entry() {}

void QVGoogleAdsManager::Load_GAD_Interstitials() {}
bool QVGoogleAdsManager::Show_GAD_Interstitial(bool /*show_using_counter*/, AdDone) { return false; }

void QVGoogleAdsManager::Load_GAD_Rewarded() {}
bool QVGoogleAdsManager::Show_GAD_Rewarded(AdPurpose, AdDone, bool /*show_using_counter*/) { return false; }
bool QVGoogleAdsManager::Return_GAD_Rewarded_Loaded() const { return false; }
bool QVGoogleAdsManager::Rewarded_Ad_In_Hand() const { return false; }

void QVGoogleAdsManager::Load_App_Open_Ad() {}
void QVGoogleAdsManager::Ensure_App_Open_Fresh(std::string_view /*why*/, bool /*now*/) {}
void QVGoogleAdsManager::Show_App_Open_Ad() {}
bool QVGoogleAdsManager::App_Open_Ready() const { return false; }
bool QVGoogleAdsManager::App_Open_Stale() const { return false; }
bool QVGoogleAdsManager::App_Open_Loading() const { return false; }
bool QVGoogleAdsManager::App_Open_Failed_Since(double /*real_time*/) const { return false; }
int QVGoogleAdsManager::App_Opens_Today() { return 0; }
double QVGoogleAdsManager::Seconds_Since_Last_App_Open() { return -1; }

}  // namespace QV
