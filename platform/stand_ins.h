#pragma once
#include <map>
#include <mutex>
#include <set>

#include "platform/analytics.h"
#include "platform/crash_reports.h"
#include "platform/device.h"
#include "platform/games.h"
#include "platform/http.h"
#include "platform/install_referrer.h"
#include "platform/manner.h"
#include "platform/notifications.h"
#include "platform/push.h"
#include "platform/remote_config.h"
#include "platform/review.h"
#include "platform/services.h"
#include "platform/share_sheet.h"

// What answers in place of the phone's services. Tests and the driver tell it how; until then it answers as a phone
// does that lacks the service.
namespace platform {

class AdsStandIn;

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
  void LogAll(bool) override {}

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
  bool exists = false;
  bool allowed = true;     // the phone's switch
  bool permitted = false;  // by the player
  bool takes = true;       // what is to be scheduled
  Manner manner;           // of the permission's answer; failing refuses it
  int shown = 0, requests = 0, settings_opened = 0;
  std::map<std::string, NotificationChannel> channels;
  std::map<int, Notification> scheduled;

  bool Exists() const override { return exists; }
  bool Allowed() const override { return exists && allowed; }
  bool HasPermission() const override { return exists && permitted; }
  void RequestPermission() override;
  void OpenSettings() override { ++settings_opened; }
  void AddChannel(const NotificationChannel& channel) override { channels[channel.id] = channel; }
  bool Schedule(const Notification& notification) override;
  void Cancel(int id) override { scheduled.erase(id); }
  void CancelAll() override { scheduled.clear(); }
  NotificationStatus StatusOf(int id) const override;
  std::optional<Notification> Opened() const override { return opened_; }
  void ClearShown() override { shown = 0; }

  void Tap(int id);  // the player opens the game with it

 private:
  std::optional<Notification> opened_;
};

class GamesStandIn final : public Games {
 public:
  bool exists = false;
  Manner manner{.succeeds = false};
  std::map<std::string, OwnScore> boards;
  std::set<std::string> unlocked;
  std::vector<std::string> screens;  // that were opened: a board, or "achievements"

  bool Exists() const override { return exists; }
  void SignIn(std::function<void(int status)> then) override;
  bool SignedIn() const override { return signed_in_; }
  std::string PlayerId() const override { return signed_in_ ? "player" : ""; }
  void PostScore(std::int64_t score, const std::string& board, Done then) override;
  void ReadOwnScore(const std::string& board, std::function<void(const OwnScore&)> then) override;
  void LoadScores(const std::string& board, std::function<void(const ScoreRows&)> then) override;
  void Unlock(const std::string& achievement, Done then) override;
  void LoadAchievements(std::function<void(const std::vector<std::string>& unlocked)> then) override;
  void ShowBoard(const std::string& board) override { screens.push_back(board); }
  void ShowAchievements() override { screens.push_back("achievements"); }

 private:
  bool signed_in_ = false;
};

class ReviewStandIn final : public Review {
 public:
  bool exists = false;
  Manner manner{.succeeds = false};
  int launched = 0;

  bool Exists() const override { return exists; }
  void Request(Done then) override;
  void Launch(Done then) override;
};

class ShareSheetStandIn final : public ShareSheet {
 public:
  bool exists = false;
  Manner manner{.succeeds = false};
  std::optional<std::string> target;  // the app that the player chooses
  std::vector<Share> shares;

  bool Exists() const override { return exists; }
  void Open(const Share& share, Done then) override;
};

class InstallReferrerStandIn final : public InstallReferrer {
 public:
  Manner manner{.succeeds = false};
  std::string referrer;

  void Read(std::function<void(int code, const std::string& referrer)> then) override;
};

class HttpStandIn final : public Http {
 public:
  Manner manner{.succeeds = false};
  HttpAnswer answer{.status = 200, .body = "", .error = ""};
  std::vector<HttpRequest> requests;

  void Send(const HttpRequest& request, std::function<void(const HttpAnswer&)> then) override;
};

class DeviceStandIn final : public Device {
 public:
  std::function<void()> low_memory = [] {};  // call it to run short
  std::map<std::string, std::string> old_preferences;
  std::string system = "Android OS 14 / API-34", graphics = "OpenGL ES 3.2", installer;
  int tracking_status = -1;
  std::vector<std::string> opened;                    // links
  void (*browser)(const std::string& url) = nullptr;  // opens them for players

  void OpenLink(const std::string& url) override {
    opened.push_back(url);
    if (browser) browser(url);
  }
  void OnLowMemory(std::function<void()> fn) override { low_memory = std::move(fn); }
  std::optional<std::string> OldPreference(const std::string& key) override;
  std::string System() const override { return system; }
  std::string Graphics() const override { return graphics; }
  std::string Installer() const override { return installer; }
  int TrackingStatus() const override { return tracking_status; }
};

// The ones behind Services::Get(). Ads have a header of their own: platform/ads_stand_in.h.
struct StandIns {
  RemoteConfigStandIn& remote_config;
  AnalyticsStandIn& analytics;
  CrashReportsStandIn& crash_reports;
  PushStandIn& push;
  NotificationsStandIn& notifications;
  AdsStandIn& ads;
  GamesStandIn& games;
  ReviewStandIn& review;
  ShareSheetStandIn& share_sheet;
  InstallReferrerStandIn& install_referrer;
  HttpStandIn& http;
  DeviceStandIn& device;

  static StandIns Get();
};

// How a service answers from now on: "ok", "fail", "late", "twice", "never", "thread", or several joined by "+"; after
// a blank what it hands over: a token, a referrer, the chosen app, a reply's body, or the notification that was opened.
// Throws for a service or an answer that does not exist.
void Instruct(const std::string& service, const std::string& answer);

}  // namespace platform
