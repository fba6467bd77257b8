#pragma once
#include <map>
#include <mutex>
#include <set>

#include "platform/analytics.h"
#include "platform/crash_reports.h"
#include "platform/device.h"
#include "platform/notifications.h"
#include "platform/push.h"
#include "platform/remote_config.h"
#include "platform/services.h"

// What answers in place of the phone's services. Tests and the driver tell it how.
namespace platform {

// The manner of an answer. Whatever it is, the game gets it on the main thread, in a later frame.
struct Manner {
  bool succeeds = true;
  int times = 1;              // 0: never
  int frames = 1;             // until it comes
  bool other_thread = false;  // it is handed over from another one

  void Answer(const std::function<void()>& fn) const;
};

class RemoteConfigStandIn final : public RemoteConfig {
 public:
  std::string services = "Unavailable";       // "Available" lets analytics, fetches and push start
  std::map<std::string, std::string> remote;  // what the makers have set
  Manner manner;
  std::string failure = "Error";  // or "Throttled"

  void CheckServices(std::function<void(const std::string& status)> then) override;
  void SetDefaults(std::vector<std::pair<std::string, std::string>> defaults) override;
  void Fetch(double max_age_seconds, std::function<void(bool completed)> then) override;
  void Activate(std::function<void()> then) override;
  std::string Text(const std::string& key) const override;
  FetchInfo LastFetch() const override { return last_; }

  const std::map<std::string, std::string>& defaults() const { return defaults_; }

 private:
  std::map<std::string, std::string> defaults_, fetched_, active_;
  FetchInfo last_;
};

class AnalyticsStandIn final : public Analytics {
 public:
  struct Event {
    std::string name;
    std::vector<Parameter> parameters;
  };
  bool fails = false;  // every call throws
  bool collecting = false;
  std::vector<Event> events;
  std::map<std::string, std::string> properties;
  std::optional<std::string> user_id;

  void Collect(bool on) override;
  void Log(const std::string& event, const std::vector<Parameter>& parameters) override;
  void LogScreen(const std::string& name, const std::string& screen_class) override;
  void SetUserProperty(const std::string& name, const std::string& value) override;
  void SetUserId(const std::optional<std::string>& id) override;

  const Event* Find(std::string_view name) const;  // the last of that name

 private:
  void Check() const;
};

class CrashReportsStandIn final : public CrashReports {
 public:
  void SetKey(const std::string& name, const std::string& value) override;
  void Log(const std::string& line) override;
  void Record(const std::string& failure) override;
  void SetUserId(const std::string& id) override;
  void UncaughtIsFatal(bool) override {}

  struct Received {
    std::map<std::string, std::string> keys;
    std::vector<std::string> lines, failures;
    std::string user_id;
  };
  Received received() const;

 private:
  mutable std::mutex lock_;
  Received received_;
};

class PushStandIn final : public Push {
 public:
  Manner manner;      // of the permission's answer; failing refuses it
  std::string token;  // "": none
  int requests = 0;

  void RequestPermission(std::function<void(const PushPermission&)> then) override;
  void GetToken(std::function<void(const std::string& token)> then) override;
  void OnToken(std::function<void(const std::string& token)> fn) override { on_token_ = std::move(fn); }
  void OnMessage(std::function<void(const PushMessage&)> fn) override { on_message_ = std::move(fn); }

  void Deliver(const std::string& new_token) const;  // both do nothing while nobody listens
  void Deliver(const PushMessage& message) const;

 private:
  std::function<void(const std::string& token)> on_token_;
  std::function<void(const PushMessage&)> on_message_;
};

class NotificationsStandIn final : public Notifications {
 public:
  int shown = 0;
  void ClearShown() override { shown = 0; }
};

class DeviceStandIn final : public Device {
 public:
  std::function<void()> low_memory = [] {};  // call it to run short
  std::map<std::string, std::string> old_preferences;

  void OnLowMemory(std::function<void()> fn) override { low_memory = std::move(fn); }
  std::optional<std::string> OldPreference(const std::string& key) override;
};

// The ones behind Services::Get().
struct StandIns {
  RemoteConfigStandIn& remote_config;
  AnalyticsStandIn& analytics;
  CrashReportsStandIn& crash_reports;
  PushStandIn& push;
  NotificationsStandIn& notifications;
  DeviceStandIn& device;

  static StandIns Get();
};

}  // namespace platform
