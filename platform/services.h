#pragma once
#include <memory>

namespace platform {

class Analytics;
class CrashReports;
class Device;
class Notifications;
class Push;
class RemoteConfig;

// The phone's services: an interface each, and a stand-in that answers here. Answers always reach the game on the main
// thread, in a later frame. Without a configured service the game runs whole on its shipped settings.
struct Services {
  static Services& Get();

  std::unique_ptr<RemoteConfig> remote_config;
  std::unique_ptr<Analytics> analytics;
  std::unique_ptr<CrashReports> crash_reports;
  std::unique_ptr<Push> push;
  std::unique_ptr<Notifications> notifications;
  std::unique_ptr<Device> device;

  void Renew();  // as on a phone that never ran the game

  Services();
  ~Services();
};

}  // namespace platform
