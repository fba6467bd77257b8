#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "core/preferences.h"

namespace QV {

class QVPolicyBridge;

// Remote configuration, analytics and push registration. One component on the root object, switched on by the start-up.
class QVFirebaseManager final : public QVComponent {
 public:
  QVFirebaseManager();
  ~QVFirebaseManager() override;

  const std::unique_ptr<QVPolicyBridge> policy_bridge;

  // --- plain remote values
  std::string ads_banners_network_pref, ads_inters_network_pref;
  std::string log_dau_data = "off", min_version;
  std::string show_discord = "off", discord_link, discord_promo_strat = "1";
  std::string ad_rates_config_2, ad_rates_config_reset;
  std::string level_config_1_50, level_config_51_100, level_config_101_150;
  std::string promo_type, promo_title, promo_description, promo_URL, promo_close_text;  // no key fills these

  // --- analytics (analytics.cpp). Nothing is sent, nor kept for later, before the state's firebase_ready; none throws.
  void LogFirebaseAnalyticsEvent(std::string_view name, std::string_view parameter_name);  // = 1.0
  void LogFirebaseAnalyticsEventValue(std::string_view name, std::string_view parameter_name, double value);
  void LogFirebaseAnalyticsEventParam(std::string_view name, std::string_view p_name, std::string_view p_value);
  void LogFirebaseAnalyticsEventPair(std::string_view name, std::string_view p1_name, std::string_view p1_value,
                                     std::string_view p2_name, std::string_view p2_value);
  void LogFirebaseAnalyticsEventFlagParam(std::string_view name, std::string_view flag_name, std::string_view p_name,
                                          std::string_view p_value);
  void LogFirebaseAnalyticsEventTriple(std::string_view name, std::string_view p1_name, std::string_view p1_value,
                                       std::string_view p2_name, std::string_view p2_value, std::string_view p3_name,
                                       std::string_view p3_value);
  void LogFirebaseAnalyticsEventQuad(std::string_view name, std::string_view p1_name, std::string_view p1_value,
                                     std::string_view p2_name, std::string_view p2_value, std::string_view p3_name,
                                     std::string_view p3_value, std::string_view p4_name, std::int64_t p4_value);
  void LogFirebaseAnalyticsEventFourText(std::string_view name, std::string_view p1_name, std::string_view p1_value,
                                         std::string_view p2_name, std::string_view p2_value, std::string_view p3_name,
                                         std::string_view p3_value, std::string_view p4_name,
                                         std::string_view p4_value);
  void Log_Screen_View(std::string_view screen_name, std::string_view screen_class);
  void LogDetailedAnalyticsEventBackgroundStates(std::string_view event_name);
  void Set_User_Property(std::string_view name, std::string_view value);
  void Publish_Install_Properties();

  // --- the permission to notify (push.cpp)
  static inline bool Push_Dialog_In_Flight = false;                             // the system's dialog is up
  void SetupCloudMessaging(bool delay_setup, std::string_view ask_point = "");  // "launch", "soft_L12" or none
  bool Maybe_Soft_Prompt_iOS();  // shows the explainer card when its rules allow
  void Soft_Prompt_iOS_Call();
  bool Os_Dialog_Possible();
  void Record_Push_Authorization();
  void Record_Push_Authorization_After_Answer() { Record_Push_Authorization(); }
  void Token_Received(const std::string& token);

  // --- remote configuration (remote_config.cpp)
  void Fetch_Remote_Data();  // once a launch; later calls do nothing
  void Log_Promo_Shadow(std::string_view shadow_choice);
  bool Check_JSON_Valid(std::string_view text);
  bool Att_Request_In_Flight() const { return false; }

 protected:
  void OnEnable() override;
};

}  // namespace QV
