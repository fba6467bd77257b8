#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "ads/rules/allocator.h"
#include "engine/ref.h"

namespace engine {
class Text;
}

namespace QV {

class QVPreferences;

namespace Policy {
struct AppOpenPolicy;
struct BannerPolicy;
struct CorePolicy;
struct InterstitialPolicy;
struct KillSwitch;
struct LegendPolicy;
struct NotifPolicy;
struct PlayerContext;
struct PromoPolicy;
struct QVPolicySnapshot;
struct RewardedPolicy;
struct SharePolicy;
struct SkipPolicy;
struct StreakPolicy;
struct WallPolicy;
struct XpPolicy;
class QVPolicyStore;
class QVPolicySync;
}  // namespace Policy

// The game's one door to the policy records. The remote configuration client owns the only bridge; everyone else asks
// the static accessors, which cost next to nothing and answer null only when the state object or the client is missing.
class QVPolicyBridge {
 public:
  using Reader = engine::Ref<const QVPreferences>;
  using State = const engine::Ref<QVPreferences>&;

  // --- the records in force
  static const Policy::QVPolicySnapshot* SafeSnapshot(Reader state);
  static const Policy::CorePolicy* CoreFor(Reader state);
  static const Policy::InterstitialPolicy* InterstitialFor(Reader state);
  static const Policy::BannerPolicy* BannerFor(Reader state);
  static const Policy::AppOpenPolicy* AppOpenFor(Reader state);
  static const Policy::RewardedPolicy* RewardedFor(Reader state);
  static const Policy::WallPolicy* WallFor(Reader state);
  static const Policy::SkipPolicy* SkipFor(Reader state);
  static const Policy::PromoPolicy* PromoFor(Reader state);
  static const Policy::StreakPolicy* StreakFor(Reader state);
  static const Policy::NotifPolicy* NotifFor(Reader state);
  static const Policy::XpPolicy* XpFor(Reader state);
  static const Policy::SharePolicy* ShareFor(Reader state);
  static const Policy::LegendPolicy* LegendFor(Reader state);  // always the shipped record: nothing remote sets it
  static const Policy::KillSwitch* KillSwitchFor(Reader state);
  // From the cache alone, for what runs before the client is switched on. Reads the store: not for every frame.
  static Policy::CorePolicy CoreForAssignment();

  // --- the player as the decision gates see them (player_context.cpp)
  static Policy::PlayerContext ContextFor(State state);
  static Policy::Allocator::Limits LimitsFor(State state);

  // --- small stored counters beside the records (bookkeeping.cpp)
  static void Detect_New_Levels_Once(State state);
  static void Set_Medal_Label(engine::Ref<engine::Text> label, std::string_view preferred, std::string_view fallback);
  static void Show_Next_Medal(State state, engine::Ref<engine::Text> label);
  static bool Zoom_Already_Held(State state);
  static bool Comeback_Card_Due(State state, int days_missed);  // true at most once a day
  static void Record_Suppression(std::string_view reason);      // one of Allocator::Reason::All
  static int Suppression_Count(std::string_view reason);
  static void Grant_Streak_Repair(State state);
  static int Days_Since_Last_Repair();  // INT_MAX: never
  static bool Repair_Looks_Available(State state);
  static void Record_Rate_Ask_Blocked(State state, std::string_view reason);
  static bool Repair_Install_Hour_Once(State state);
  static int ReminderHourFor(State state);
  static void Record_Level_End();
  static void Record_Interruption(State state);
  static bool Push_Ask_May_Interrupt();

  // --- the client's side, in this order over a launch
  QVPolicyBridge();
  ~QVPolicyBridge();
  void RestoreFromCache();
  void SetRemoteDefaults();
  void ApplyFromRemote();  // the old records rule on until TakeSnapshot
  const Policy::QVPolicySnapshot& TakeSnapshot();
  std::string PolicyIdFor(std::string_view policy_key) const;  // "unknown" for any other key

  // Whoever reads a record includes that record, so that a new remote number rebuilds its readers alone.
 private:
  struct Records;
  std::unique_ptr<Records> records_;

 public:
  Policy::QVPolicyStore& Store;
  Policy::QVPolicySync& Sync;
  Policy::QVPolicySnapshot& Snapshot;
  bool DebugLogging = false;

 private:
  void Log(std::string_view message) const;
};

}  // namespace QV
