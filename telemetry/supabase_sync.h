#pragma once
#include <string>
#include <string_view>

#include "base/dates.h"
#include "core/build_settings.h"
#include "core/component.h"
#include "core/signal.h"

namespace QV {

namespace Policy {
struct ProfileRow;
struct QueueWrapper;
}  // namespace Policy

// The profile sync: events wait in the store until the backend has them, and go out in batches with a fresh profile of
// the player. It ships switched off; then nothing is kept nor sent, and only the install id works.
class QVSupabaseSync final : public QVComponent {
 public:
  using State = const Ref<QVPreferences>&;

  static inline std::string ProjectUrl = Build::kSyncAddress, AnonKey = Build::kSyncKey;
  static inline bool Enabled = !ProjectUrl.empty();
  static inline double Reply_Timeout = 10;                                  // seconds
  static inline Signal<Policy::ProfileRow&, QVPreferences&> Profile_Asked;  // what rooms above this one know
  static constexpr std::string_view QueueKey = "sb_queue", LastSendKey = "sb_last_send", EventSeqKey = "sb_event_seq",
                                    LastLandedDayKey = "sb_last_landed_day", NewDaySendTryKey = "sb_new_day_send_try";

  static bool Configured() { return Enabled && !ProjectUrl.empty() && !AnonKey.empty(); }
  static void Ensure(State state);  // makes the sync's object when it is configured

  static void Record(State state, std::string_view event, int value = 0) { Record_Durable(state, event, value); }
  static bool Record_Durable(State state, std::string_view event, int value = 0);  // was it queued and saved?
  static std::string Device_Country();                                             // "DE"; empty when unknown

  bool sending = false;       // one request at a time
  void Try_Send(bool force);  // force: without regard to the last send or to failures

 protected:
  void OnCreate() override;
  void OnStart() override;
  void OnPause(bool paused) override;
  void OnQuit() override;

 private:
  static Policy::QueueWrapper Load_Queue();
  static bool Save_Queue(const Policy::QueueWrapper& queue);
  static int Next_Event_Seq();
  static engine::Routine Send(Ref<QVSupabaseSync> self, Policy::QueueWrapper queue);
  Policy::ProfileRow Snapshot() const;  // profile_snapshot.cpp
  int Seconds_Between_Sends() const;
  bool Overlay_Up() const;
  void Close_Session();
  void Resume_Session();
  void Begin_Session();
  void Pay_Session(int seconds);
  void Send_If_New_Day();

  double session_started_ = 0;  // real seconds: when the player last came
  Policy::DateTime paused_at_utc_, retry_after_utc_;
  std::int64_t paused_on_local_day_ = 0;
  bool paused_for_overlay_ = false;
  int send_failures_ = 0;  // in a row
};

}  // namespace QV
