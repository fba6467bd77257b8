#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "core/component.h"
#include "core/launch.h"

namespace platform {
struct FetchInfo;
struct PushMessage;
struct PushPermission;
}  // namespace platform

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
  std::string promo_type, promo_title, promo_description, promo_URL, promo_close_text;  // a card on one day's arrival
  std::string promo_button_url;  // none: the menu has no such button

  // --- analytics (analytics.cpp). Nothing is sent, nor kept for later, before the state's firebase_ready; none throws.
  void LogFirebaseAnalyticsEvent(std::string_view name, std::string_view parameter_name);  // = 1.0
  void LogFirebaseAnalyticsEventValue(std::string_view name, std::string_view parameter_name, double value);
  void LogFirebaseAnalyticsEventParam(std::string_view name, std::string_view p_name, std::string_view p_value);
  void LogFirebaseAnalyticsEventPair(std::string_view name, std::string_view p1_name, std::string_view p1_value,
                                     std::string_view p2_name, std::string_view p2_value);
  void LogFirebaseAnalyticsEventPair(std::string_view name, std::string_view p1_name, std::string_view p1_value,
                                     std::string_view p2_name, std::int64_t p2_value);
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
  static inline PerLaunch<bool> Push_Dialog_In_Flight;                          // the system's dialog is up
  void SetupCloudMessaging(bool delay_setup, std::string_view ask_point = "");  // "launch", "soft_L12" or none
  bool Maybe_Soft_Prompt_iOS();  // shows the explainer card when its rules allow
  void Soft_Prompt_iOS_Call();
  bool Os_Dialog_Possible();
  void Record_Push_Authorization();
  void Record_Push_Authorization_After_Answer() { Record_Push_Authorization(); }

  // --- remote configuration (remote_config.cpp)
  void Fetch_Remote_Data();  // once a launch; later calls do nothing
  void Log_Promo_Shadow(std::string_view shadow_choice);
  bool Check_JSON_Valid(std::string_view text);

 protected:
  void OnEnable() override;

 private:
  void Setup();
  void Services_Checked(const std::string& status);
  void InitializeFirebase();
  void Clear_Legacy_User_Id();

  void Restore_Plain_Values();
  void FetchComplete(bool completed);
  void Activated(const platform::FetchInfo& info);
  void Report_Config_Fetch(std::string_view result);
  void Read_Plain_Values();
  void Choose_Ad_Networks();
  void Ask_For_Update();
  void Publish_Policy_User_Properties();
  void Log_Policy_Activation();
  void Recheck_Rewarded_Ads();

  void Start_Push();
  static engine::Routine Launch_Push_Ask(Ref<QVFirebaseManager> self);
  void Launch_Push_Ask_Now();
  void Request_Permission(std::string_view ask_point);
  void Note_Os_Ask(std::string_view ask_point, bool dialog_shown);
  void Permission_Answered(const platform::PushPermission& answer);
  void Schedule_Reminders_On_Grant();
  int Schedule_Daily_Reminder(std::string_view why);  // answers its hour
  void Ensure_Streak_Reminder();
  void Get_Android_Token();
  void Token_Received(const std::string& token);
  void First_Token();
  void Message_Received(const platform::PushMessage& message);

  bool services_checked_ = false, fetching_remote_data_ = false, fetch_answered_ = false,
       policy_activation_logged_ = false;
  double config_fetch_started_at_ = -1;        // real seconds
  std::int64_t config_fetch_time_before_ = 0;  // ticks
};

}  // namespace QV
