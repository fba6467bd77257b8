#pragma once
#include <array>
#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "core/attempt.h"
#include "core/component.h"
#include "engine/draw.h"
#include "engine/routine.h"
#include "engine/scenes.h"

namespace QV {

class MenuManager;
class QVAdvertisingManager;
class QVAlertViewManager;
class QVAudioManager;
class QVConnectivity;
class QVDDOL;
class QVFirebaseManager;
class QVFPSCounter;
class QVGoogleAdsManager;
class QVGooglePlayServices;
class QVMainThreadDispatcher;
class QVNotificationManager;
class QVPlayTimeManager;
class QVPush;
class QVRateManager;
class QVShareManager;
class QVSimVolume;
class QVTheming;
class QVVersioning;
class QVVibrationManager;
class QV_Ad_View_Manager;

// The player's state for the life of the process, and the way from every manager to every other. One object. Stored
// fields are changed with Keep, which writes their key too (stored_fields.cpp has the keys).
class QVPreferences final : public engine::Component {
 public:
  // --- managers
  Ref<QVDDOL> qv_ddol;
  Ref<QVFirebaseManager> qv_firebase_manager;
  Ref<QVAdvertisingManager> qv_advertising_manager;
  Ref<QVGoogleAdsManager> qv_google_ads_manager;
  Ref<QVNotificationManager> qv_notification_manager;
  Ref<QVPush> qv_push;
  Ref<QVConnectivity> qv_connectivity;
  Ref<QVAudioManager> qv_audio_manager;
  Ref<QVVibrationManager> qv_vibration_manager;
  Ref<QVVersioning> qv_versioning;
  Ref<QVShareManager> qv_share_manager;
  Ref<QVRateManager> qv_rate_manager;
  Ref<QVAlertViewManager> qv_alert_view_manager;
  Ref<QVTheming> qv_theming;
  Ref<QVMainThreadDispatcher> qv_main_thread_dispatcher;
  Ref<QVPlayTimeManager> qv_play_time_manager;
  Ref<QVFPSCounter> qv_fps_counter;
  Ref<QVSimVolume> qv_sim_volume;
  Ref<QVGooglePlayServices> qv_google_play_services;  // added at the end of the start-up
  Ref<QV_Ad_View_Manager> qv_ad_view_manager;
  Ref<MenuManager> menu_manager;                 // while the menu is loaded
  std::vector<Ref<engine::Component>> managers;  // in the order of their start

  // --- settings of the build
  bool DEBUG_MODE = false;
  std::string app_url_android;
  std::array<engine::PicturePtr, 31> medal_tier_images;

  // --- progress
  int current_level = 0;  // the level to play next; at least 1 once loaded
  int last_level = 500;
  std::string level_first_attempt_date;        // like Now_Stamp()
  std::string level_first_attempt_date_final;  // of the level just passed
  int skip_level_count = 0;                    // skips held
  int free_skip_ads = 3;                       // rewarded ads until the next skip
  int play_streak = 0, longest_streak = 0, play_streak_updated = 0;
  int skill_rating = 0, pre_skill_value = 0;  // XP
  int plus_top_score = 0;
  int pending_challenge_level = 0, pending_stuck_level = 0;  // 0: none

  // --- chosen by the player
  bool dark_mode = false, sound_on = true, vibrate_on = true;
  int zoom_level = 0;
  std::string custom_dot_color, custom_background_color;  // six upper-case digits, or empty
  bool jj_3d_mode = false;                                // the older, unused presentation
  bool face_mode = false;
  bool daily_reminders_state = false, device_push_state = false;

  // --- statistics
  int dots_shot = 0, dots_landed = 0, levels_failed = 0, first_try_passes = 0;
  int fail_count = 0;               // at the current level, once an attempt
  int fail_count_final = 0;         // attempts the last passed level took
  int most_failed_level = 0;        // perhaps not passed yet
  int most_failed_level_count = 0;  // its fails, not how many such levels there are
  int user_session_count = 0, user_classified = 0;
  int levels_passed_today = 0;
  int total_play_dates = 0, stored_play_dates_count = 0;
  int current_interstitial_ad_counter = 0;
  double totalPlayTime = 0, totalPlayedTime2 = 0, adFreeTime = 0;  // seconds; stored in single precision

  // --- day of life
  bool first_session = false;          // the install day
  std::array<bool, 31> day_session{};  // [N]: day N of life, 1 … 30; at most one, and never with first_session
  int day_user = 0, ad_phasing_start = 0;
  std::array<int, 8> session_level{-1};  // [N]: the last level whose start was logged on day N; 0 is the install day

  std::array<int, 31> medal_tiers{15,  30,  50,  70,  85,  100, 115, 125, 150, 175, 200,  225,  250,  300,  350, 400,
                                  425, 450, 500, 550, 600, 650, 700, 750, 800, 900, 1000, 1100, 1200, 1300, 1400};

  // --- promotions
  int promo_share_counter = 0, promo_rate_counter = 0, promo_jj_plus_counter = 0, promo_custom_colors_counter = 0,
      promo_custom_zoom_counter = 0, promo_reminders_counter = 0, promo_discord_counter = 0;
  int share_prompt_counter = 0, promo_break_up = 0, promo_button_cycle = 1, last_share_level = 0, last_rate_level = 0;
  bool prompt_menu = false, prompt_rate = false, prompt_jj_plus = false, prompt_colors_view = false,
       prompt_zoom = false, prompt_share_jj = false, promo_button_enabled = false, promo_reminders = false;
  bool user_rated = false, user_has_shared = false;

  // --- whose attempt it is (attempt.cpp)
  void Choose_Attempt(Whose whose, int level = 0);  // the level of a replay, the daily or the jump ahead
  Whose Whose_Attempt() const { return whose_; }
  bool On_Own_Level() const { return whose_ == Whose::OwnLevel; }
  int Attempt_Level() const;  // what Play plays

 private:
  Whose whose_ = Whose::OwnLevel;
  struct {
    bool replay = false, daily = false, jump = false, rounds = false;
  } modes_;

 public:
  const bool &replay_mode = modes_.replay, &daily_mode = modes_.daily, &jump_mode = modes_.jump,
             &jj_plus_mode = modes_.rounds;  // they follow
  int replaying_level = 0;
  bool came_from_streak_notification = false, went_to_notif_device_settings = false;

  // --- scenes and touches
  int last_scene = 0;  // 0 cold launch, 1 menu, 2 game, 3 rounds
  // Asked while the menu is entered. How the own level ended, below, is also told again after a launch.
  bool Comes_From_A_Level() const { return last_scene == 2; }
  int last_touch_scene = 0;
  bool touch_up_ended = true;
  bool reload_game_after_view = false, hide_reminders_close_view = false;
  std::string preloaded_scene_name;
  bool press_feedback_armed = false;
  double press_feedback_at = -10;
  bool splash_launched = false, has_seen_intro = false;

  // --- the attempt and its outcome
  bool level_failed = false, level_passed = false, last_level_failed = false;
  int consec_passes = 0;
  bool first_attempt_today = false, played_today = false, new_day_check = false, declined_continue_this_fail = false;
  float dot_completion_ratio = 0, wall_best_ratio = 0;
  int wall_best_ratio_level = 0, nu_level_auto_play = 1, rounds_played_this_session = 0;
  bool fail_banked_this_attempt = false, daily_try_banked_this_attempt = false;

  // --- rounds mode
  std::set<int> rounds_used_levels;
  int rounds_last_band = -1, rounds_best_at_start = 0, rounds_revives_used = 0;
  bool rounds_new_best_announced = false, rounds_new_best_pending = false, rounds_life_pending = false,
       rounds_run_over = false, rounds_v2_run = false;
  int plus_current_score = 0, plus_lives_left = 0, last_plus_level = 0;
  bool jj_plus_new_level = false;

  // --- ads
  int inter_ads_this_session = 0;
  bool app_open_ads_enabled = true;
  int app_open_enabled_trigger = 40;
  std::string ads_collapsible_id;
  bool consent_granted = false, ios_idfa_enabled = false;

  // --- services
  bool firebase_ready = false, log_dau_data = false, push_notifications = false, game_services_ready = false;
  std::string push_auth_status = "unknown";
  int ios_push_trigger_level = 12, ios_tracking_trigger_level = 10;
  bool user_rank_fetched = false, waiting_for_new_rank = false, show_leaders_notif = false;
  int user_current_rank = 0, user_current_rank_menu = 0;

  // --- found at the start
  bool stats_available = false, installed_on_new_build = false, first_session_notif_sent = false;
  int heart_system_count = 8;
  float heartSystemTimeOut = 0;
  int ab_test_ad_rates_2 = 0, ab_test_indicators = 0, ab_test_dot_delay = 0, ab_test_fail_style = 0,
      ab_test_heart_system_2 = 0, ab_test_pulse_dot = 0, ab_test_zoom_level = 0, ab_test_promo_cycle = 0,
      ab_test_level_ratings = 0, ab_test_notif_time = 0, ab_test_color_levels_2 = 0, ab_test_level_curves = 0,
      ab_test_daily_ad_limits = 0, ab_test_free_skip = 0, ab_test_free_skip_count = 0, ab_test_simple = 0,
      ab_test_skill = 0, ab_test_group = 0, ab_test_stage = 0;

  // --- start-up (preferences.cpp, stored_fields.cpp)
  void Read_Fields();  // by the load (progress/load.h)
  template <class T>
  void Keep(T QVPreferences::*field) const;  // stores what it holds
  template <class T>
  void Keep(T QVPreferences::*field, std::type_identity_t<T> value) {
    this->*field = std::move(value);
    Keep(field);
  }
  static inline void (*start_up)(QVPreferences& state) = nullptr;  // set by the boot, run when the state is switched on
  void Go_To_Menu();
  void Enable_Managers();
  // Now, or when the first scene after the boot is up: what is shown earlier would die with the boot's scene.
  void Once_Up(std::function<void()> show);
  bool Up() const { return up_; }

  // --- scene changes (scene_road.cpp): the only ways from one scene to another
  void LoadNextSceneAsync(std::string_view scene, float timeout = 5);  // ignored while one runs
  bool isReloading() const;
  void Begin_Scene_Preload(std::string_view scene);
  bool Activate_Preloaded_Scene(std::string_view scene);
  void Cancel_Scene_Preload();
  void Press_Down_Feedback();
  void Press_Released();
  void Press_Cancelled();
  void Menu_Tap();
  bool Tap_Is_Of_Menu() const;  // not one that came over from the game; keys always are

  // --- medals, fails, counts
  std::vector<int> Medal_Tiers() const;   // 30, without the first
  std::vector<int> Medal_Ladder() const;  // 31
  int Next_Medal_Level() const;
  int Current_Medal_Level() const;  // held from its own level on; 0 before the first
  engine::PicturePtr Medal_Image(int index) const;
  void Reset_Fail_Banking() { fail_banked_this_attempt = daily_try_banked_this_attempt = false; }
  void Store_Play_Counts() const;  // the statistics that change with every dot

  // --- the device (device_queries.cpp)
  struct ColourPair {
    std::string_view first, second;  // "#1ABC9C"
  };
  ColourPair ReturnABTestColorSet() const;
  bool Check_If_User_In_AB_Test() const;                  // asleep
  bool IsTablet() const;                                  // asleep
  std::string RoundToNearestHour() const;                 // asleep
  std::string Fetch_Android_Prefs_Current_Level_Value();  // asleep

  static void LogWithTimestamp(std::string_view message);  // callers look at DEBUG_MODE first
  void Debug(std::string_view message) const {             // the same, only in debug mode
    if (DEBUG_MODE) LogWithTimestamp(message);
  }

  bool loaded = false;  // the load has run; nothing is written back before

 protected:
  void OnEnable() override;

 private:
  static engine::Routine Change_Scene(QVPreferences& self, engine::SceneLoadPtr load, float timeout);
  bool Preload_Held() const { return preload_ && !preload_->dropped(); }
  bool Stays_For_Update(std::string_view scene) const;
  void Show_What_Waited();

  engine::SceneLoadPtr preload_, change_;
  bool managers_on_ = false, up_ = false;
  std::vector<std::function<void()>> waiting_;  // for the first scene
};

}  // namespace QV
