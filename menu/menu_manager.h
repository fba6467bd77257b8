#pragma once
#include <functional>
#include <initializer_list>
#include <limits>
#include <optional>
#include <string>
#include <string_view>

#include "ads/own_promos.h"
#include "ads/rules/offer_algorithms.h"
#include "ads/rules/skip_cluster.h"
#include "base/dates.h"
#include "core/component.h"
#include "core/launch.h"
#include "engine/interface.h"
#include "engine/text.h"

namespace QV {

namespace Policy {
struct AppOpenPolicy;
}  // namespace Policy
class MenuToggle;
class QVGooglePlayServices;
class QVHouseAppsRow;
class QVLightDarkModeController;

// The controller of the menu, one for each load of its scene. Each group below has a source file of its own; what has
// an empty body here waits for its room.
class MenuManager final : public QVComponent {
 public:
  using Part = SceneRef<engine::Object>;
  using Words = SceneRef<engine::Text>;

  // --- the scene
  SceneRef<QVLightDarkModeController> qv_light_dark_mode_controller{this, "qv_light_dark_mode_controller"};
  Part hero_main{this, "hero_main"}, hero_failed{this, "hero_failed"}, hero_passed{this, "hero_passed"},
      card_passed{this, "card_passed"};
  SceneRef<engine::Image> last_ground{this, "last_ground"};  // the board's, behind everything
  Part core_buttons{this, "core_buttons"}, play_button{this, "play_button"}, scores_button{this, "scores_button"},
      share_button{this, "share_button"}, rate_button{this, "rate_button"}, daily_button{this, "daily_button"},
      discord_button{this, "discord_button"}, face_button{this, "face_button"}, promo_button{this, "promo_button"};
  Part main_header{this, "main_header"}, stats_button{this, "stats_button"};
  Part leaders_notif{this, "leaders_notif"}, share_promo_notif{this, "share_promo_notif"},
      rate_promo_notif{this, "rate_promo_notif"};
  SceneRef<engine::Image> daily_badge{this, "daily_badge"};
  Part daily_badge_open{this, "daily_badge_open"}, daily_badge_tick{this, "daily_badge_tick"};  // "!" and a tick on it
  Words scores_label{this, "scores_label"}, week_goal_label{this, "week_goal_label"};
  Part menu_notif_badge{this, "menu_notif_badge"}, stats_notif_badge{this, "stats_notif_badge"};
  Words level_label_text{this, "level_label_text"}, level_label_word{this, "level_label_word"};  // "12" over "LEVEL"
  Words level_text{this, "level_text"};                                                          // on the Play button
  Words streak_label{this, "streak_label"}, medal_level{this, "medal_level"};
  Part replaying_level_obj{this, "replaying_level_obj"}, next_replay_obj{this, "next_replay_obj"},
      back_replay_obj{this, "back_replay_obj"};
  Words replaying_level_text{this, "replaying_level_text"};
  Part daily_active_obj{this, "daily_active_obj"};  // in the strip's place; a tap leads back to the player's own level
  Words daily_active_text{this, "daily_active_text"};
  Words level_failed_number{this, "level_failed_number"}, fail_text_2{this, "fail_text_2"},
      level_failed_timestamp{this, "level_failed_timestamp"}, level_failed_counter{this, "level_failed_counter"};
  Words level_hero{this, "level_hero"}, level_passed_timestamp{this, "level_passed_timestamp"},
      level_passed_counter{this, "level_passed_counter"};
  Part new_skip_menu{this, "new_skip_menu"}, skip_level_action{this, "skip_level_action"},
      watch_ad_skip{this, "watch_ad_skip"}, skip_level_badge{this, "skip_level_badge"},
      ads_left_badge{this, "ads_left_badge"};
  Part nav_menu_cluster{this, "nav_menu_cluster"};  // the settings
  Part more_menu{this, "more_menu"}, more_daily_button{this, "more_daily_button"},
      more_rounds_button{this, "more_rounds_button"}, more_calendar_button{this, "more_calendar_button"},
      more_stats_button{this, "more_stats_button"}, more_leaders_button{this, "more_leaders_button"},
      more_rate_button{this, "more_rate_button"}, more_share_button{this, "more_share_button"},
      about_button{this, "about_button"}, help_button{this, "help_button"};  // the list below the toggles
  using Toggle = SceneRef<MenuToggle>;
  Toggle sound_toggle{this, "sound_toggle"}, vibrate_toggle{this, "vibrate_toggle"}, dark_toggle{this, "dark_toggle"},
      view_3d_toggle{this, "view_3d_toggle"}, left_hand_toggle{this, "left_hand_toggle"},
      zoom_toggle{this, "zoom_toggle"}, custom_colors_toggle{this, "custom_colors_toggle"},
      replay_toggle{this, "replay_toggle"}, reminders_toggle{this, "reminders_toggle"};
  Part reminders_badge{this, "reminders_badge"}, reminders_off_badge_notif{this, "reminders_off_badge_notif"};
  Words reminders_badge_text{this, "reminders_badge_text"};

  // --- this arrival
  bool load_once = false, auto_starting = false;
  bool show_app_open_ad = false, house_app_open_launch = false;  // an ad is due; ours stands in for it
  bool jump_offer_pending = false, free_skip_awarded = false, pass_share_opening = false;
  int launch_card_holder = 0;  // of Policy::LaunchCards
  int victory_lap_level = 0;   // what the card on the fail screen offers
  int streak_days_missed = 0;  // found today, for the streak card
  bool streak_was_held = false, comeback_card_due = false, streak_repair_due = false;
  bool first_try_beat_this_arrival = false, showing_menu_prompt = false;
  Ref<engine::Object> streak_view;
  Ref<QVHouseAppsRow> house_apps_row;

  // --- arrival (arrival.cpp) and what a cold launch does first (cold_launch.cpp)
  void Init_Setup();
  void Animate_Start_Views_In(float anim_in_time, bool delay_anim);
  static engine::Routine Release_Menu_When_Ready(MenuManager& self, float ceiling_seconds,
                                                 std::function<void()> proceed);

  // --- the road into the game (play.cpp)
  void Play_Pressed(bool play_sound);
  void Start_Victory_Lap(int level);  // an earlier level, as a replay
  void Start_Stuck_Level();           // the state's pending_stuck_level

  // --- everything in line with the state (refresh.cpp)
  void Initial_States();
  void Check_Activated_States();

  // --- what a new player sees of the menu, and where (navigation.cpp)
  bool Minimal_Menu_On();
  void Refresh_Minimal_Menu();
  bool Nav_Allows(std::string_view element);  // "leaders", "rate", "share", "streak", "daily", "face", "chat"
  static void Set_Nav_Visible(const Ref<engine::Object>& object, bool visible);
  bool Simple_Suppresses(std::string_view surface);  // one of Policy::SimpleSurfaces::All
  bool Simple_Held_For_Reveal(std::string_view surface);
  void Apply_Minimal_Menu_Layout();
  bool Left_Handed();
  void Check_Discord_Display();
  void Discord_Button_Pressed();
  void Set_Face_Button();
  void Set_Promo_Button();
  void Start_Face_Mode(bool ignore_remote_flag = false);  // answers the tap; there is no such mode yet
  void House_Apps_Row_Sync();

  // --- after a fail (fail_screen.cpp)
  enum class Entrance { Resumed = 1, UnderAd, FromGame };
  void Level_Failed_Layout(Entrance entrance);
  void Alternate_Fail_Text();
  void Set_Failed_Timestamp_Str();
  void Place_Fail_Lines();
  void Apply_Fail_Hero_Lift(bool lines_showing);
  std::string Fail_Side_Close_Line(int days_on_level, int best_dots, int next_medal_at);

  // --- after a pass (pass_screen.cpp)
  void Level_Passed_Layout(Entrance entrance);
  void Set_Passed_Timestamp_Str();
  void Note_Share_Moment(int level_passed, int tries);

  // --- one card for each arrival (launch_card.cpp)
  bool Claim_Launch_Card(int card);
  bool Arrival_Free_For(int card);
  bool Modal_Card_Showing();

  // --- skips (skips.cpp)
  bool Rewarded_Skip_Available();
  void Offer_Skip_Level();
  void Layout_Skip_Cluster(Policy::SkipCluster::Pair pair);
  void Midnight_Free_Skip();
  void Award_Skip_Level();
  void Rewarded_Loaded_On_Fail_Menu();
  void Watch_Ad_To_Skip();
  void Skip_Level_Action_Pressed();

  // --- medals (medals.cpp)
  void Check_Medals();
  void Award_Skipped_Medal(int medal, bool ceremony);
  void Set_Next_Medal_Label();
  void Medal_Tap();
  void Open_Arc_View();
  void Achievements_Pressed();

  // --- replays (replay.cpp)
  void Replay_Pressed();  // chooses a level, or ends the replay
  void Plus_Pressed();    // the rounds
  void Open_Replay_Picker();
  void Open_Replay_Level_Picker();
  void Open_Promo_Card();
  void Begin_Replay(int level);
  void Choose_Replay(int level);  // the next Play plays it
  void Next_Replay_Pressed() { Step_Replay(1); }
  void Back_Replay_Pressed() { Step_Replay(-1); }
  void Test_Inc_Level() { Test_Step_Level(1); }  // in builds for testers
  void Test_Dec_Level() { Test_Step_Level(-1); }

  // --- scores, sharing, rating (social_buttons.cpp)
  void Leaders_Pressed();
  void Leaders_Pressed_2();  // the board of XP
  void Share_Pressed();
  void Rate_Pressed();
  void Set_Scores_Rank(bool new_rank);
  void Update_Streak_Leaderboard();

  // --- settings (settings.cpp)
  void Settings_Pressed();
  void Close_Settings();
  void Fast_Close_Settings();  // at once, when a level starts
  void Sound_Pressed();
  void Vibrate_Pressed();
  void Dark_Mode_Toggle();  // its words
  void Dark_Mode_Toggle_Pressed();
  void Left_Hand_Pressed();
  void View_3D_Pressed();
  void Set_Reminders_Button_State();
  void Reminders_Turned_Off();
  static std::string Return_Reminder_String();  // "10:00 am"; "" without a time

  // --- what opens from there (more_menu.cpp)
  void More_Open_Daily();
  void More_Open_Streak();  // the calendar
  void More_Open_Stats();
  void More_Open_Leaders();
  void More_Open_Rate();
  void More_Open_Share();
  void About_Pressed();
  void Help_Pressed();
  void Reminders_Pressed();
  void Show_Custom_Colors_View();
  void Show_Zoom();
  void View_Stats();
  void Save_Stats();
  void Log_Usage_Data();

  // --- streak (streak.cpp)
  bool Check_Streak();  // counts the day; true: its card comes up
  bool Has_Extended_Streak_Today() const;
  void Set_Streak_Label();
  void Update_Streak_Icon_State();
  void Show_Streak_View_Pop(bool free_skip_awarded);  // as soon as no other card shows
  void Check_Streak_Repair_Offer();
  void Start_Streak_Repair_Ad();

  // --- the daily challenge (daily_entry.cpp)
  void Check_Pending_Challenge();  // a level that a link named
  void Set_Daily_Button();
  void Start_Daily_Challenge();  // the button: its card, else the level itself
  void Enter_Daily_Mode();
  void Exit_Daily_Mode();
  void Show_Daily_Notice_View();

  // --- cards that ask, offer and tell (promotions.cpp, asks.cpp, announcements.cpp, recap.cpp, jump_ahead.cpp)
  void Return_Promo_View(bool streak_view_showing);
  bool Check_Show_Promo();  // of the remote configuration
  bool Show_Selected_Promo(std::string_view name, PromoShare share = {});
  bool Offers_Allowed_Now();
  void Log_Offer_Decision(std::string_view offer, const Policy::OfferAlgorithms::Verdict& verdict);
  void Check_Announcements();
  void Check_New_Levels_Announcement();
  void Set_Week_Goal_Label();
  void Maybe_Show_Weekly_Recap();
  void Maybe_Show_Second_Session_Goal();
  void Offer_Jump_Ahead_Timed();
  bool Offer_Jump_Ahead_If_Due();
  void Start_Jump_Ahead();
  void Exit_Jump_Ahead();

 protected:
  void OnStart() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  static constexpr float kNotYet = std::numeric_limits<float>::quiet_NaN();  // a height that was not captured yet
  static constexpr float kButtonsY = -350;

  // A failure is only a line in the debug log.
  template <class Fn>
  bool Logged(const char* what, Fn&& fn) const {
    try {
      fn();
      return true;
    } catch (const std::exception& e) {
      Log_Failure(what, e.what());
      return false;
    }
  }
  void Log_Failure(std::string_view what, std::string_view why) const;
  void Open_Leaders(std::string_view event, void (QVGooglePlayServices::*show)());
  void Log_Screen(std::string_view name);
  void Log_Event(std::string_view name);
  void Log_Event_Param(std::string_view name, std::string_view what, std::string_view text);
  void Log_Event_Value(std::string_view name, std::string_view what, double value);
  std::optional<Policy::DateTime> Read_Stamp(const char* key, std::string& text);  // brings older forms up to date

  void Arrive();
  void From_Launch();
  void From_Game();
  void After_Fail();
  void After_Pass();
  void After_Other();
  void Freshen_Ads();
  void Take_Up_Ball();  // where the board left it (ball.cpp)
  void Gather_Ground(engine::Colour colour, const Ref<engine::Image>& sphere);
  void Leave_Ball();
  Ref<engine::Object> Hero() const;  // the one that shows
  void Show_Headers();
  void Show_Buttons();
  void Show_Heroes(std::initializer_list<Ref<engine::Object>> shown);  // and hide the others
  void Enter(Entrance entrance, std::initializer_list<Ref<engine::Object>> heroes);

  struct AdWait;
  bool App_Open_Ready() const;
  bool App_Open_Due(const Policy::AppOpenPolicy* policy);
  bool Ad_Ready(const AdWait& wait, int elapsed) const;
  void Hurry_Ad(AdWait& wait, int elapsed);
  void Show_After_Launch(bool auto_start, const std::string& left_screen);
  void Start_By_Itself();
  void Show_Left_Screen(const std::string& screen);

  bool Tap_Counts() const;
  void Answer_Opener(std::string_view event);
  bool Take_Tap();  // of a button: answered, if it counts
  void Open_Touch_Gate();
  void Note_First_Attempt();
  bool Past_The_End();
  void Reset_Idle_Time();
  void Start_Replay_Of(int level, std::string_view event);

  static void Print_On_Ball(engine::Text& print, std::string_view words);  // the more, the smaller
  bool On_Fail_Screen() const;                                             // of the player's own level
  void Offer_Skips();
  float Skip_Cluster_Centre_Y() const;

  void Keep_Streak_Reminder(bool new_day);
  bool Count_Streak_Day();
  bool Carry_Streak_Over();
  void Reward_Streak_Day();
  void Give_Skip();
  bool Grant_Return_Skip();
  void Queue_Streak_Card();
  void Draw_Streak_View_Pop(bool skip_awarded);
  static engine::Routine Show_Streak_View_When_Clear(MenuManager& self, bool skip_awarded);

  bool In_Other_Mode() const;
  bool Promo_Yields();
  bool Is_Reminders_Card_Level() const;
  void Show_Best_Promo();
  void Show_Menu_Badge();
  bool Maybe_Ask_For_Rating_Or_Share();
  bool Maybe_Ask_Tenure_Share();
  bool May_Ask_For_Share(int level, int share_level);
  bool Check_Announcements_Once();
  bool Announce_Milestone(std::string_view label, const std::string& key);
  void Celebrate_First_Medal();
  void Show_Medal_Won();
  void Animate_Medal();
  void Set_Level_Lines();
  bool Launch_Card_Free(int card);

  void Set_Toggles();
  void Stack_Settings();
  void Apply_Midnight_More_Menu();
  void Set_Left_Hand_Toggle();
  void Set_View_3D_Toggle();
  void Spread_Small_Buttons();
  void Set_Daily_Badge(bool done);
  void Start_Daily_Countdown();
  void Stop_Daily_Countdown();
  void Refresh_Daily_Countdown();
  void Renew_Daily();
  void Enter_Replay(int level);
  void Leave_Special_Modes();
  void Step_Replay(int by);
  void Test_Step_Level(int by);
  void Set_Replay_Strip();

  bool Offer_Help();
  bool Offer_Stuck_Route();
  bool Offer_Victory_Lap();
  bool Tell_Recap();
  void Tell_Close_Line();
  void Set_Fail_Lines();
  void Alternate_Fail_Text_2();
  void Pulse_Share_Button();

  static inline PerLaunch<bool> victory_lap_offered_this_session;
  float fail_hero_home_y = kNotYet, fail_timestamp_home_y = kNotYet, fail_counter_home_y = kNotYet;
  int daily_badge_day = -1;  // the UTC day it was drawn for
  bool opening_settings = false, announce_silently = false, skip_offer_logged = false;
  bool minimal_menu_decided = false, minimal_menu_on = false;
  int minimal_menu_day_index = 0;
  struct Authored {
    float scores_x, play_x;
    engine::Vec2 play_size;
  };
  std::optional<Authored> authored;  // captured before the first change
};

}  // namespace QV
