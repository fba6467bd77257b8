#pragma once
#include <string>
#include <string_view>

#include "ads/rules/allocator.h"
#include "engine/ref.h"
#include "policy/rules/player_context.h"
#include "policy/rules/policy_sync.h"

namespace engine {
class Text;
}

namespace QV {

class QVPreferences;

// The game's one door to the policy records. The remote configuration client owns the only bridge; everyone else asks
// the static accessors, which cost next to nothing and answer null only when the state object or the client is missing.
class QVPolicyBridge {
 public:
  using State = engine::Ref<const QVPreferences>;

  // --- the records in force
  static const Policy::QVPolicySnapshot* SafeSnapshot(State state);
  static const Policy::CorePolicy* CoreFor(State state);
  static const Policy::InterstitialPolicy* InterstitialFor(State state);
  static const Policy::BannerPolicy* BannerFor(State state);
  static const Policy::AppOpenPolicy* AppOpenFor(State state);
  static const Policy::RewardedPolicy* RewardedFor(State state);
  static const Policy::WallPolicy* WallFor(State state);
  static const Policy::SkipPolicy* SkipFor(State state);
  static const Policy::PromoPolicy* PromoFor(State state);
  static const Policy::StreakPolicy* StreakFor(State state);
  static const Policy::NotifPolicy* NotifFor(State state);
  static const Policy::XpPolicy* XpFor(State state);
  static const Policy::SharePolicy* ShareFor(State state);
  static const Policy::LegendPolicy* LegendFor(State state);  // always the shipped record: nothing remote sets it
  static const Policy::KillSwitch* KillSwitchFor(State state);
  // From the cache alone, for what runs before the client is switched on. Reads the store: not for every frame.
  static Policy::CorePolicy CoreForAssignment();

  // --- the player as the decision gates see them (player_context.cpp)
  static Policy::PlayerContext ContextFor(engine::Ref<QVPreferences> state);
  static Policy::Allocator::Limits LimitsFor(engine::Ref<QVPreferences> state);

  // --- small stored counters beside the records (bookkeeping.cpp)
  static void Detect_New_Levels_Once(engine::Ref<QVPreferences> state);
  static void Set_Medal_Label(engine::Ref<engine::Text> label, std::string_view preferred, std::string_view fallback);
  static bool Zoom_Already_Held(engine::Ref<QVPreferences> state);
  static bool Comeback_Card_Due(engine::Ref<QVPreferences> state, int days_missed);  // true at most once a day
  static void Record_Suppression(std::string_view reason);                           // one of Allocator::Reason::All
  static int Suppression_Count(std::string_view reason);
  static void Grant_Streak_Repair(engine::Ref<QVPreferences> state);
  static int Days_Since_Last_Repair();  // INT_MAX: never
  static bool Repair_Looks_Available(engine::Ref<QVPreferences> state);
  static void Record_Rate_Ask_Blocked(engine::Ref<QVPreferences> state, std::string_view reason);
  static bool Repair_Install_Hour_Once(engine::Ref<QVPreferences> state);
  static int ReminderHourFor(engine::Ref<QVPreferences> state);
  static void Record_Level_End();
  static void Record_Interruption(engine::Ref<QVPreferences> state);
  static bool Push_Ask_May_Interrupt();

  // --- the client's side, in this order over a launch
  QVPolicyBridge();
  void RestoreFromCache();
  void SetRemoteDefaults();
  void ApplyFromRemote();  // the old records rule on until TakeSnapshot
  const Policy::QVPolicySnapshot& TakeSnapshot();
  std::string PolicyIdFor(std::string_view policy_key) const;  // "unknown" for any other key

  Policy::QVPolicyStore Store;
  Policy::QVPolicySync Sync{Store};
  Policy::QVPolicySnapshot Snapshot;
  bool DebugLogging = false;

 private:
  void Log(std::string_view message) const;
};

}  // namespace QV
