#pragma once
#include <array>
#include <cstdint>
#include <limits>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/launch.h"
#include "engine/ref.h"
#include "journal/rules/filled_map.h"
#include "journal/rules/level_curve.h"

namespace QV {

class QVPreferences;

// The journey journal: what the player did and when. Every room reports here and asks here. It keeps no copy of what it
// stores: each operation reads, changes and saves its own keys. Main thread only; failures are reported, never thrown.
// A state object that is missing is accepted everywhere and mostly means that nothing is recorded.
struct QVJourneyFunnel {
  using State = const engine::Ref<QVPreferences>&;
  using DayMap = Policy::FilledMap<Policy::JourneyDayEntry>;  // by day of life
  using PassMap = Policy::FilledMap<std::vector<int>>;        // by level; a record's first number is the fails
  // Where its events are sent; nullopt when nothing sends them, false when this one was not taken. Set by the boot.
  using Sink = std::optional<bool> (*)(State state, std::string_view event, int value);
  static inline Sink sink = nullptr;
  static constexpr int kNever = std::numeric_limits<int>::max();  // a count or an elapsed time without a value

  // --- days (journal_days.cpp)
  static int Real_Days_Played_Index();
  static DayMap Journey_Map();
  static void Save_Journey_Map(DayMap map);
  // Fields: lvl f ads s sec p k fz fk fr fq fa mt sm. Any other name only makes sure that today has an entry.
  static void Touch_Day(State state, std::string_view field, int amount);
  static void Touch_Day_Batch(State state, std::span<const std::string_view> fields, std::span<const int> amounts);
  static void Levels_Advanced_Without_Play(State state, int from, int to);
  struct PlayedDays {
    std::vector<bool> active;  // one for each day of life up to today
    std::vector<int> level;    // the highest of each day, 0 when unknown
    int today = 0;
    int first_known_day = 0;  // what was played before is forgotten
  };
  static PlayedDays Played_By_Day(State state);
  static std::string Journey_Json();

  // --- milestones, actions, stages, events (journal_actions.cpp)
  static void Mark_Milestone(State state, std::string_view name);
  static void Shared(State state) { Mark_Milestone(state, "shared"); }
  static void Rated(State state) { Mark_Milestone(state, "rated"); }
  static void Push_Permission_Granted(State state) { Mark_Milestone(state, "push_granted"); }
  static void Streak_Milestone(State state, int day);
  static std::string Milestones_Json();
  static void Level_Reached(State state, int level);
  static void Note_Level(int level);
  static int Max_Level(State state);
  static void Note_Action(State state, std::string_view tag);  // "fail:31"
  static std::string Last_Action();
  static std::string Action_Trail_Json();
  static std::string Derive_Stage(State state);
  static std::string Journey_Stage(State state);
  static std::string Stage_Entered_At();
  static std::map<int, std::string> Medal_Dates(State state);  // medal boundary → "dd_MM_yyyy"
  static void Log_Every_Time(State state, std::string_view event, int value = 0);
  static void Wall_Entered(State state, int /*level*/) { Log_Every_Time(state, "journey_wall_entered"); }
  static void Wall_Cleared(State state, int /*level*/) { Log_Every_Time(state, "journey_wall_cleared"); }
  static void Comeback_Return(State state) { Log_Every_Time(state, "journey_comeback_return"); }

  // --- timers of the current level (journal_timers.cpp)
  static void Level_Attempt_Started(State state);  // then Active_Attempt_Started, at a level's creation and each retry
  static void Active_Attempt_Started(State state);
  static void Active_Attempt_Ended(bool save);
  static void Active_Attempt_Paused();
  static void Active_Attempt_Resumed();
  static int Current_Level_Active_Seconds(State state);  // -1: not measured
  static int Current_Level_Seconds(State state);
  static int Days_On_Current_Level(State state);
  static int Take_Level_Seconds(int level);
  static int Take_Level_Active_Seconds(int level);

  // --- passes (journal_passes.cpp)
  static void Level_Completed(State state, int level, int fails);  // once for each pass
  static PassMap Level_Fails_Map();
  static void Save_Level_Fails_Map(const PassMap& map);
  static std::string Level_Fails_Json();

  // --- launch, frames, inputs (journal_device.cpp). Marks are real seconds since the process started, -1 until set.
  static inline PerLaunch<float> App_Open_Shown_At = -1, App_Open_Dismissed_At = -1, Config_Resolved_At = -1,
                                 Menu_Interactive_At = -1, First_Tap_At = -1;
  static float Launch_Mark();
  static void Note_App_Open_Shown_Mark();
  static void Note_App_Open_Dismissed_Mark();
  static void Note_Config_Resolved_Mark();
  static void Note_Menu_Interactive_Mark();
  static void Note_First_Tap_Mark();
  static std::string First_Playable_Json();
  static void Note_Frame(float unscaled_seconds);  // every frame of play: counts only
  static void Flush_Frame_Samples();
  static std::array<int, 8> Fps_Hist();
  static int Sustained_Fps();
  static void Note_Shot_Provenance(std::string_view code);  // "touch", "keyboard", "none"
  static void Note_Fail_Provenance(std::string_view code);
  static std::string Input_Provenance_Json();

  // --- ads (journal_ads.cpp). Formats: "interstitial", "rewarded", "app_open", "banner".
  static void Note_Ad_Request(std::string_view format, std::string_view outcome);  // "r", "f", "x", "s"
  static std::string Ad_Requests_Json();
  static void Ad_Revenue(State state, std::string_view format, std::int64_t micros, std::string_view currency,
                         int precision);
  static std::string Ad_Revenue_Micros(std::string_view format = {});  // of all formats when none is named
  static std::string Ad_Revenue_Currency();
  static int Ad_Revenue_Precision();
  static void Ad_Shown(State state, std::string_view format);
  static int Ads_Shown(std::string_view format);  // ever
  static int Ads_Abandoned();
  static void Ad_Closed();
  static bool Ad_In_Progress();
  static void Check_Abandoned_Ad(State state);
  static void Banner_Impression(State state);
  static void Inter_Gate_No_Fill(State state, std::string_view reason);
  static void Count_Inter_Gate_No_Fill();
  static int Inter_Gate_No_Fill_Total();
  static void App_Open_Not_Ready(State state, std::string_view reason);
  static void Note_Interstitial_Shown();
  static int Seconds_Since_Interstitial();

  // --- sessions, fails, forgiveness (journal_sessions.cpp)
  static inline PerLaunch<int> Fails_This_Session, Promos_This_Session, Continues_This_Session, Forgiven_This_Session;
  static inline PerLaunch<bool> Day_First_Session;
  static void Day_Start(State state);  // once each local day
  static void Session_Pacing();
  static float Session_Seconds();
  static int Seconds_Away();
  static void Note_Interruptive_Shown();
  static int Seconds_Since_Last_Interruptive();
  static bool Interruptive_Shown_This_Session();
  static void Level_Failed_Deferred(State state, std::string_view provenance);
  static void Fail_Bookkeeping_Now(State state, int level, std::string_view provenance);
  static void Forgiveness_Granted(State state, int level);
  static int Forgiveness_Granted_Total();

  // --- recorded play sessions, for the profile (journal_play_sessions.cpp). The sync drives them: without it none
  // opens.
  static void Session_Started(State state);
  static bool Session_Resumed(State state, bool pause_seen, int seconds_away, bool from_overlay, bool day_changed);
  static bool Session_Telemetry_Close(State state, bool overlay);  // false: none was open, so there is nothing to pay
  static void Telemetry_Session_Open(State state);
  static bool Telemetry_Session_Continue(State state);
  static bool Telemetry_Session_Is_Open();
  static bool Telemetry_Can_Continue();
  static std::string Sessions_Json();

  // --- rewarded continues of one level at a time, promotions (journal_continues.cpp)
  static void Continue_State_Sync(int level);
  static int Continues_Used_This_Level(int level);
  static int Continue_Declines_This_Level(int level);
  static int Continue_Declines_Today(State state, int level);
  static int Failures_Since_Continue_Offer(int level);
  static void Continue_Failure_Counted(int level);
  static void Continue_Offer_Was_Shown(int level);
  static void Continue_Taken(State state, int level);
  static void Continue_Declined(State state, int level);
  static void Promo_Shown(State state, std::string_view name);  // "reminders", "share", "rate"
  static void Promo_Acted(State state, std::string_view name);
  static int Promo_Shows(std::string_view name);
  static int Promo_Dismissals(std::string_view name);

  // --- offers and asks (journal_offers.cpp). Offers are those of Policy::OfferKeys; others are dropped.
  static void Offer_Shown(State state, std::string_view offer, int value = 0);
  static void Offer_Taken(State state, std::string_view offer, int value = 0);
  static bool Offer_Taken_If_Asked(State state, std::string_view offer);
  static bool Valid_Offer(State state, std::string_view offer, std::string_view half);
  static bool Rewarded_Skip_Shown_Due(State state);
  static bool Shown_Due(State state, std::string_view key);
  static void Share_Ask_Tapped(int surface);
  static std::string Share_Taps_Json();
  static bool Share_Asked_Today();
  static void Shortcut_Tapped(std::string_view feature);  // one of Policy::MoreMenu
  static std::string Shortcut_Taps_Json();
  static void Rate_Flow_Result(State state, std::string_view path);
  static void Level_Credited(std::string_view source, int level);  // "restore", "jump_ahead"
  static std::string Level_Credit_Json();

  // --- reminders and play hours (journal_push.cpp)
  static void Push_Scheduled(State state);
  static void Push_Opened(State state, std::string_view raw_id, std::string_view title,
                          std::string_view first_day_words);  // of the last reminder after the first day
  static int Push_Scheduled_Count();
  static int Push_Opened_Count();
  static void Note_Play_Hour();
  static std::array<int, 24> Hour_Hist();
  static int Peak_Play_Hour(int min_sessions);  // -1: too few sessions to tell
  static std::string Hour_Hist_Json();
};

}  // namespace QV
