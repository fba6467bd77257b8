#include "social/push_permission.h"

#include "core/preferences.h"
#include "core/stored.h"
#include "engine/device.h"
#include "social/reminder_record.h"
#include "social/rules/push_auth_status.h"
#include "social/rules/push_device_state.h"
#include "telemetry/rules/sync_wire.h"

namespace QV {
namespace {

using Policy::PushAsk, Policy::PushAuthStatus, Policy::PushDeviceState;

constexpr Stored<int> kRequested{"ios_one_off_dialog_state"};  // on every system
constexpr Stored<int> kFirstLevel{"push_os_ask_level"};
constexpr Stored<std::string> kFirstPoint{"push_ask_point"};  // "launch", "soft_L12"
constexpr Stored<std::string> kAnswer{"push_auth_status"};
constexpr Stored<std::string> kToken{"push_fcm"}, kRegistered{"push"};
constexpr Stored<int> kAndroidAsks{PushAsk::AsksKey(true)};

Stored<int> Asks_Here() { return Stored<int>(PushAsk::AsksKey(engine::Device::Get().android())); }
Stored<int> Last_Level_Here(int missing = 0) {
  return Stored<int>(PushAsk::LastAskLevelKey(engine::Device::Get().android()), missing);
}

}  // namespace

// --- the system's dialog

bool QVPushPermission::Requested() { return kRequested.Get() != 0; }

void QVPushPermission::Note_Request(int level) {
  if (kFirstLevel.Get() < 1 && level > 0) kFirstLevel.Set(level);
  kRequested.Set(1);
  kRequested.Save();
}

void QVPushPermission::Note_Ask_Point(std::string_view point, bool dialog_shown) {
  if (!Policy::PushAskPoint::ShouldRecord(kFirstPoint.Get(), point, dialog_shown)) return;
  kFirstPoint.Set(std::string(point));
  kFirstPoint.Save();
}

void QVPushPermission::Note_Answer(QVPreferences& state, bool held) {
  state.push_auth_status = held ? "authorized" : kAndroidAsks.Get() > 0 ? "denied" : "not_determined";
  state.push_notifications = PushAuthStatus::IsGranted(state.push_auth_status);
  kAnswer.Set(state.push_auth_status);
  kAnswer.Save();
}

// --- every ask

int QVPushPermission::Asks() { return Asks_Here().Get(); }
int QVPushPermission::Last_Ask_Level(int before_any) { return Last_Level_Here(before_any).Get(); }

void QVPushPermission::Count_Ask(int level) {
  Asks_Here().Raise();
  Last_Level_Here().Set(level);
  kRequested.Save();
}

// --- the phone's switch

void QVPushPermission::Note_Device_Switch(QVPreferences& state, bool on) {
  if (!on) kToken.Forget();
  state.Keep(&QVPreferences::device_push_state, on);
}

// --- the token

bool QVPushPermission::Has_Token() { return !kToken.Get().empty(); }

void QVPushPermission::Keep_Token(std::string_view token) {
  kToken.Set(std::string(token));
  kRegistered.Set("on");
  kToken.Save();
}

// --- who asks about it

void QVPushPermission::Tell_Profile(Policy::ProfileRow& row, QVPreferences& state) {
  const std::string device(PushDeviceState::Code(state.device_push_state ? "on" : "off", kAndroidAsks.Get()));
  row.push_auth_status = PushDeviceState::IsConclusive(device) ? device : state.push_auth_status;
  row.push_granted = PushAuthStatus::IsGranted(row.push_auth_status);
  row.push_ask_level = kFirstLevel.Get();
  row.push_ask_point = kFirstPoint.Get();
  row.push_schedule_ok = QVReminders::Waiting();
}

void QVPushPermission::Tell_Console(std::string& line) { line += Has_Token() ? " fcm=present" : " fcm=none"; }

}  // namespace QV
