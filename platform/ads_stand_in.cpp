/*
 * Plays an advertising service within the program, following the public fields of AdsStandIn:
 * whether a request succeeds, how it is answered, and how a full-screen ad is watched. The service
 * records the units asked for and the ads that came up. Each ad copies its settings, so later
 * changes reach only ads requested afterwards. What an ad tells goes through its Teller, which
 * leaves it out once the ad is destroyed.
 */
#include "platform/ads_stand_in.h"

#include <thread>
#include <utility>

#include "engine/app.h"
#include "engine/interface.h"
#include "engine/time.h"
#include "platform/test_ads.h"

namespace platform {
namespace {

const char kNoService[] = "no advertising service on this phone";
const AdError kNoFill{3, "no fill"};
const std::map<AdFormat, std::string> kNames{
    {AdFormat::Interstitial, "Interstitial"}, {AdFormat::Rewarded, "Rewarded"}, {AdFormat::AppOpen, "App open"}};

// Posts itself again until the time has come, so the delay follows real time and not a number of
// frames.
void PostAt(double real_time, std::function<void()> fn) {
  engine::App::Post(
      [real_time, fn = std::move(fn)] { engine::Time::real_now() < real_time ? PostAt(real_time, fn) : fn(); });
}

// Posts what concerns an ad, to be left out when the ad is gone by then.
class Teller {
 public:
  void Post(std::function<void()> fn) const { engine::App::Post(Guarded(std::move(fn))); }
  void PostIn(double seconds, std::function<void()> fn) const {
    PostAt(engine::Time::real_now() + seconds, Guarded(std::move(fn)));
  }
  // The weak pointer expires together with the Teller, a member of the ad. That is why functions
  // passed here may capture the ad's this: they are not called after its end.
  std::function<void()> Guarded(std::function<void()> fn) const {
    return [alive = std::weak_ptr(alive_), fn = std::move(fn)] {
      if (!alive.expired()) fn();
    };
  }

 private:
  std::shared_ptr<int> alive_ = std::make_shared<int>();
};

// By a copy: it may drop the ad that holds it.
template <class Handler, class... A>
void Call(const Handler handler, const A&... arguments) {
  if (handler) handler(arguments...);
}

void Pay(const AdEvents& events, const AdValue& value) {
  // Runs the handler on another thread, as AdEvents announces for paid, and waits for it to end.
  // The handler must therefore not wait for the main thread. A value of 0 is not told at all.
  if (value.micros > 0) std::thread([paid = events.paid, value] { Call(paid, value); }).join();
}

class FullScreenStandIn final : public FullScreenAd {
 public:
  FullScreenStandIn(AdFormat format, const AdShowing& how, bool drawn, std::vector<AdFormat>& shown)
      : format_(format), how_(how), drawn_(drawn), shown_(shown) {}
  ~FullScreenStandIn() override {
    // Lifts the cover when the ad is dropped while it is up. It goes past tell_, which would leave
    // it out, and captures nothing, because the ad is gone when it runs.
    if (covers_) engine::App::Post([] { engine::App::Cover(false); });
  }

  bool CanShow() const override { return !used_; }

  void Show(std::function<void(int amount)> rewarded) override {
    // The ad counts as used even when showing fails, so a second Show always ends here. With times
    // at 0 the failure is not told either.
    if (std::exchange(used_, true) || !how_.succeeds)
      return Tell([this] { Call(on_failed, AdError{1, "the ad could not be shown"}); });
    if (how_.times == 0) return;
    shown_.push_back(format_);
    // Every step is posted by itself, because a handler may drop the ad. The steps after that are
    // then left out, where a single function would go on with a destroyed object.
    tell_.Post([this] { engine::App::Cover(covers_ = true); });
    tell_.Post([this] { Call(events.opened); });
    tell_.Post([this] { Call(events.impression); });
    tell_.Post([this] { Pay(events, how_.value); });
    const auto leave = [this, rewarded = std::move(rewarded)](bool earned) { Leave(earned, rewarded); };
    // With no page to close, the ad ends by itself after its seconds.
    if (!drawn_) return tell_.PostIn(how_.seconds, [this, leave] { leave(how_.earns); });
    page_ = std::make_unique<TestPage>(kNames.at(format_), format_ == AdFormat::Rewarded, how_.seconds, leave);
  }

 private:
  void Tell(const std::function<void()>& fn) const {
    for (int i = 0; i < how_.times; ++i) tell_.Post(fn);
  }
  void Leave(bool earned, const std::function<void(int amount)>& rewarded) {
    // Both delays start here, when the watching ends. With reward_late 2 and last_page 0 the
    // reward comes two seconds after the close, and only if the ad is still held by then.
    if (earned) tell_.PostIn(how_.reward_late, [rewarded] { Call(rewarded, 1); });
    tell_.PostIn(how_.last_page, [this] {
      page_.reset();
      engine::App::Cover(covers_ = false);
      Tell([this] { Call(events.closed); });
    });
  }

  const AdFormat format_;
  const AdShowing how_;
  const bool drawn_;
  std::vector<AdFormat>& shown_;  // the service's
  const Teller tell_;
  std::unique_ptr<TestPage> page_;
  bool used_ = false, covers_ = false;
};

class BannerStandIn final : public BannerAd {
 public:
  BannerStandIn(const AdsStandIn& service, BannerSize size)
      : size_(size),
        exists_(service.exists),
        collapses_(service.collapsible),
        drawn_(service.drawn),
        manner_(service.banners),
        value_(service.showing.value) {}

  void Load(bool collapsible) override {
    manner_.Answer(tell_.Guarded([this, collapsible] {
      // A failure returns before anything is changed, so an ad from an earlier load stays as it
      // was.
      if (!exists_ || !manner_.succeeds) return Call(on_failed, exists_ ? kNoFill : AdError{0, kNoService});
      collapsible_ = collapsible && collapses_;
      if (drawn_) drawing_.Fill(Height(), collapsible_);
      tell_.Post([this] { Call(events.impression); });
      tell_.Post([this] { Pay(events, value_); });
      // Called last, since the handler may drop the banner, and no member may be touched after
      // that.
      Call(on_loaded);
    }));
  }
  void Show() override { drawing_.Show(true); }
  void Hide() override { drawing_.Show(false); }
  float Width() const override { return size_ == BannerSize::Standard ? kStandard.x : engine::Screen::width(); }
  float Height() const override {
    return size_ == BannerSize::Standard ? kStandard.y : kHeight * engine::Screen::pixels_per_unit();
  }
  bool Collapsible() const override { return collapsible_; }

 private:
  static constexpr engine::Vec2 kStandard{960, 150};
  static constexpr float kHeight = 192;  // in canvas units
  const BannerSize size_;
  const bool exists_, collapses_, drawn_;
  const Manner manner_;
  const AdValue value_;
  const Teller tell_;
  TestBanner drawing_;
  bool collapsible_ = false;
};

}  // namespace

void AdsStandIn::UpdateConsent(Done then) {
  const std::string error = !exists ? kNoService : consent.succeeds ? "" : "consent could not be asked for";
  consent.Answer([then = std::move(then), error] { then(error); });
}

void AdsStandIn::AskForConsent(Done then) { UpdateConsent(std::move(then)); }

void AdsStandIn::Start(std::function<void()> then) {
  // Without a service, or when the start is set to fail, the caller never hears back.
  if (exists && start.succeeds) start.Answer(then);
}

void AdsStandIn::Load(AdFormat format, const std::string& unit,
                      std::function<void(std::unique_ptr<FullScreenAd> ad, const AdError& error)> then) {
  requests.push_back(unit);
  // A format that was never set up gets a default Manner here. The answer uses the settings as
  // they are now, but writes to shown through this, so the service must outlive it. If it is given
  // twice, each time brings an ad of its own.
  const Manner manner = loads[format];
  const AdError error = exists ? kNoFill : AdError{0, kNoService};
  manner.Answer(
      [this, then = std::move(then), error, fills = exists && manner.succeeds, format, how = showing, drawn = drawn] {
        fills ? then(std::make_unique<FullScreenStandIn>(format, how, drawn, shown), {}) : then(nullptr, error);
      });
}

std::unique_ptr<BannerAd> AdsStandIn::MakeBanner(const std::string& unit, BannerSize size) {
  requests.push_back(unit);
  return std::make_unique<BannerStandIn>(*this, size);
}

}  // namespace platform
