#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "core/component.h"
#include "core/signal.h"

namespace platform {
struct FetchInfo;
}  // namespace platform

namespace QV {

class QVPolicyBridge;

// Remote configuration and analytics. One component on the root object, switched on by the start-up.
class QVFirebaseManager final : public QVComponent {
 public:
  QVFirebaseManager();
  ~QVFirebaseManager() override;

  const std::unique_ptr<QVPolicyBridge> policy_bridge;

  static inline Signal<QVPreferences&> Cache_Restored,  // the records of the last launch are in force
      Started,                                          // events go out, and the configuration has been asked for
      Install_Properties_Due, Config_Resolved,          // the fetch has an answer
      Config_Applied;                                   // its records are in force

  // --- plain remote values
  std::string ads_banners_network_pref, ads_inters_network_pref;
  std::string log_dau_data = "off", min_version;
  std::string show_discord = "off", discord_link, discord_promo_strat = "1";
  std::string ad_rates_config_2, ad_rates_config_reset;
  static std::string Kept_Ad_Rates();  // those of the last launch until this one's are there
  std::string level_config_1_50, level_config_51_100, level_config_101_150;
  static std::string Level_Config_Version();                                            // empty for the built-in levels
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
  struct TextParameter {
    std::string_view name, value;
  };
  struct IntegerParameter {
    std::string_view name;
    std::int64_t value;
  };
  void LogFirebaseAnalyticsEventTriple(std::string_view name, TextParameter a, TextParameter b,
                                       TextParameter c);  // asleep
  void LogFirebaseAnalyticsEventQuad(std::string_view name, TextParameter a, TextParameter b, TextParameter c,
                                     IntegerParameter d);
  void LogFirebaseAnalyticsEventFourText(std::string_view name, TextParameter a, TextParameter b, TextParameter c,
                                         TextParameter d);
  void Log_Screen_View(std::string_view screen_name, std::string_view screen_class);
  void LogDetailedAnalyticsEventBackgroundStates(std::string_view event_name, bool first_session);
  void Set_User_Property(std::string_view name, std::string_view value);
  void Publish_Install_Properties();

  // --- remote configuration (remote_config.cpp)
  void Fetch_Remote_Data();      // once a launch; later calls do nothing
  bool Records_Awaited() const;  // those of the last launch are too old to rule, and newer ones may come
  void Log_Promo_Shadow(std::string_view shadow_choice);  // asleep
  bool Check_JSON_Valid(std::string_view text);           // asleep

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
  void Ask_For_Update();
  void Publish_Policy_User_Properties();
  void Log_Policy_Activation();

  bool services_checked_ = false, fetching_remote_data_ = false, fetch_answered_ = false, config_applied_ = false,
       policy_activation_logged_ = false;
  double config_fetch_started_at_ = -1;        // real seconds
  std::int64_t config_fetch_time_before_ = 0;  // ticks
};

}  // namespace QV
