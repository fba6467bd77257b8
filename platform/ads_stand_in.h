#pragma once
#include <map>

#include "platform/ads.h"
#include "platform/manner.h"

namespace platform {

// How the player and the phone treat a full-screen ad.
struct AdShowing {
  bool succeeds = true;    // else it cannot be shown
  int times = 1;           // that its end is told; 0: it never comes up, without a word
  bool earns = true;       // a rewarded one is watched to its end
  double seconds = 5;      // on screen
  double last_page = 0;    // seconds that it stays up after its reward
  double reward_late = 0;  // its reward comes so long after its close
  AdValue value{.micros = 2500, .currency = "USD", .precision = 1};
};

class AdsStandIn final : public Ads {
 public:
  bool exists = false;
  bool drawn = false;                // plain test ads on the game's screen, which the player closes
  Manner consent, start;             // failing consent: it could not be asked for
  bool consents = true;              // the player's answer
  bool privacy_options = false;      // are they required?
  std::map<AdFormat, Manner> loads;  // failing: no ad
  Manner banners;
  bool collapsible = true;  // is a banner served so when asked?
  AdShowing showing;

  std::vector<std::string> test_devices, requests;  // the units asked for
  std::vector<AdFormat> shown;                      // what came up
  bool adapters = true;

  bool Exists() const override { return exists; }
  void UpdateConsent(Done then) override;
  void AskForConsent(Done then) override;
  bool MayRequestAds() const override { return exists && consents; }
  bool PrivacyOptionsRequired() const override { return exists && privacy_options; }
  void ShowPrivacyOptions(Done then) override { AskForConsent(std::move(then)); }
  void SetTestDevices(std::vector<std::string> ids) override { test_devices = std::move(ids); }
  void SkipAdapters() override { adapters = false; }
  void Start(std::function<void()> then) override;
  void OpenInspector(Done closed) override { AskForConsent(std::move(closed)); }
  void Load(AdFormat format, const std::string& unit,
            std::function<void(std::unique_ptr<FullScreenAd> ad, const AdError& error)> then) override;
  std::unique_ptr<BannerAd> MakeBanner(const std::string& unit, BannerSize size) override;
};

}  // namespace platform
