#pragma once
#include <memory>

namespace platform {

class Ads;
class Analytics;
class CrashReports;
class Device;
class Games;
class Http;
class InstallReferrer;
class Notifications;
class Push;
class RemoteConfig;
class Review;
class ShareSheet;

// The phone's services: an interface each, and a stand-in that answers here. Answers always reach the game on the main
// thread, in a later frame. Without a configured service the game runs whole on its shipped settings.
struct Services {
  static Services& Get();

  std::unique_ptr<RemoteConfig> remote_config;
  std::unique_ptr<Analytics> analytics;
  std::unique_ptr<CrashReports> crash_reports;
  std::unique_ptr<Push> push;
  std::unique_ptr<Notifications> notifications;
  std::unique_ptr<Ads> ads;
  std::unique_ptr<Games> games;
  std::unique_ptr<Review> review;
  std::unique_ptr<ShareSheet> share_sheet;
  std::unique_ptr<InstallReferrer> install_referrer;
  std::unique_ptr<Http> http;
  std::unique_ptr<Device> device;

  void Renew();  // as on a phone that never ran the game

  Services();
  ~Services();
};

}  // namespace platform
