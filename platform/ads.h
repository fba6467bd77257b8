#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace platform {

struct AdError {
  int code = 0;
  std::string message;
};
struct AdValue {  // what an ad earned
  std::int64_t micros = 0;
  std::string currency;
  int precision = 0;
};
enum class AdFormat { Interstitial, Rewarded, AppOpen };
enum class BannerSize { FullWidth, Standard };

// What an ad tells while it exists; it may be dropped from within. All on the main thread, but for paid, which comes on
// a thread of the service.
struct AdEvents {
  std::function<void()> impression, clicked;
  std::function<void()> opened, closed;  // something covers the screen, and is gone again
  std::function<void(const AdValue&)> paid;
};

// Loaded, and good for one show. The game is paused while it covers the screen. Dropping it destroys it.
class FullScreenAd {
 public:
  AdEvents events;
  std::function<void(const AdError&)> on_failed;  // it could not be shown

  virtual ~FullScreenAd() = default;
  virtual bool CanShow() const = 0;
  virtual void Show(std::function<void(int amount)> rewarded = {}) = 0;
};

// At the lower edge of the screen, to be seen from its first fill on unless hidden.
class BannerAd {
 public:
  AdEvents events;
  std::function<void()> on_loaded;
  std::function<void(const AdError&)> on_failed;  // an ad that it had before stays

  virtual ~BannerAd() = default;
  virtual void Load(bool collapsible) = 0;  // the service may fill it with a plain one
  virtual void Show() = 0;
  virtual void Hide() = 0;
  virtual float Width() const = 0;  // pixels
  virtual float Height() const = 0;
  virtual bool Collapsible() const = 0;  // the ad that it has
};

// The advertising service, with the player's consent.
class Ads {
 public:
  using Done = std::function<void(const std::string& error)>;  // "" when all went well

  virtual ~Ads() = default;
  virtual bool Exists() const = 0;  // on this phone; without it nothing is ever answered with an ad

  virtual void UpdateConsent(Done then) = 0;
  virtual void AskForConsent(Done then) = 0;  // shows the form when one is required, and answers when it is gone
  virtual bool MayRequestAds() const = 0;     // by the player's answer
  virtual bool PrivacyOptionsRequired() const = 0;
  virtual void ShowPrivacyOptions(Done then) = 0;

  virtual void SetTestDevices(std::vector<std::string> ids) = 0;
  virtual void SkipAdapters() = 0;  // before the start: no other networks
  virtual void Start(std::function<void()> then) = 0;
  virtual void OpenInspector(Done closed) = 0;

  // No ad comes with an error.
  virtual void Load(AdFormat format, const std::string& unit,
                    std::function<void(std::unique_ptr<FullScreenAd> ad, const AdError& error)> then) = 0;
  virtual std::unique_ptr<BannerAd> MakeBanner(const std::string& unit, BannerSize size) = 0;
};

}  // namespace platform
