#include "platform/test_ads.h"

#include <cmath>
#include <memory>

#include "base/numbers.h"
#include "engine/app.h"
#include "engine/interface.h"
#include "engine/time.h"

namespace platform {
namespace {

using engine::Colour, engine::kWhite, engine::Object, engine::Rect, engine::Vec2;

constexpr Colour kGrey = Colour::Hex(0x8A8F94), kDark = Colour::Hex(0x2B2F33);

engine::Image& Plate(Object& parent, Vec2 at, Vec2 size, Colour colour, float corner) {
  Object& object = Object::Make("plate", parent);
  object.add<Rect>(at, size);
  auto& image = object.add<engine::Image>();
  image.colour = colour;
  image.corner = corner;
  return image;
}

engine::Text& Words(Object& parent, Vec2 at, Vec2 size, float type, Colour colour, const std::string& text) {
  Object& object = Object::Make("words", parent);
  object.add<Rect>(at, size);
  auto& words = object.add<engine::Text>();
  words.style.size = type;
  words.style.weight = 700;
  words.colour = colour;
  words.set_text(text);
  return words;
}

// The page is another app's: a button of the game's counts its time in frames, and none is played meanwhile.
struct Close final : engine::Touchable {
  // Must be set before a click arrives, since calling an empty std::function throws.
  std::function<void()> press;
  void OnPointerClick(const engine::PointerEvent&) override { press(); }
};

// What is posted still runs while the page covers the game.
struct Countdown {
  double ends = 0, closes = 0;  // from when on it can be closed
  bool earns = false;
  engine::Ref<Object> close = {};
  engine::Ref<engine::Text> label = {};

  void Tick() const {
    if (!label) return;
    const double now = engine::Time::real_now(), left = ends - now;
    // Rounds up, so 4.2 seconds left reads 5 and the number never shows 0 while time remains.
    const std::string seconds = QV::Policy::Text(static_cast<int>(std::ceil(left)));
    label->set_text(left > 0 ? (earns ? "Reward in " : "Close in ") + seconds : earns ? "Rewarded" : "");
    if (now >= closes) close->set_active(true);
    // The lambda holds a copy because the Countdown in the constructor is a local, gone before
    // later ticks run.
    if (left > 0) engine::App::Post([self = *this] { self.Tick(); });
  }
};

}  // namespace

TestPage::TestPage(const std::string& label, bool earns, double seconds, std::function<void(bool watched)> closed) {
  constexpr double kSeen = 0.5;  // a press that was meant for the game closes nothing
  const double now = engine::Time::real_now(), ends = now + seconds;
  // With 5 seconds, an earning page can be closed from 0.5 on but counts as watched only from 5;
  // any other page has both moments at 5.
  Countdown countdown{.ends = ends, .closes = earns ? now + kSeen : ends, .earns = earns};
  page_ = Object::Build("Test ad", {}, [&](Object& root) {
    root.add<engine::Canvas>(engine::Stack::Ads, 1);
    Plate(root, {}, {}, kGrey, 0).object().find<Rect>()->Fill();
    Words(root, {0, 60}, {1100, 160}, 96, kWhite, "Test ad");
    Words(root, {0, -60}, {1100, 100}, 48, kWhite, label);
    const float top = engine::Screen::canvas().y / 2 - 240;
    countdown.label = Words(root, {-180, top}, {700, 100}, 48, kWhite, "");
    auto& disc = Plate(root, {480, top}, {132, 132}, kDark, 66);
    countdown.close = disc.object();
    Words(disc.object(), {}, {132, 132}, 60, kWhite, "×");
    disc.object().set_name("test_ad_close");
    disc.object().add<Close>().press = [closed = std::move(closed), ends] { closed(engine::Time::real_now() >= ends); };
    disc.object().set_active(false);
  });
  page_->Keep();
  // Comes last, as the tick needs the label and button the builder has just stored.
  countdown.Tick();
}

void TestBanner::Fill(float height, bool collapsible) {
  engine::Destroy(strip_);
  strip_ = Object::Build("Test banner", {}, [&](Object& root) {
    root.add<engine::Canvas>(engine::Stack::Ads);
    const float unit = engine::Screen::pixels_per_unit();
    auto& plate = Plate(root, {}, {}, kGrey, 0);
    const auto rect = plate.object().find<Rect>();
    rect->set_anchors({0, 0}, {1, 0});
    rect->set_pivot({0.5f, 0});
    rect->set_position({0, engine::Screen::safe_area().y / unit});
    // Pixels become canvas units: 150 pixels at 3 per unit give 50.
    rect->set_size({0, height / unit});
    Words(plate.object(), {}, {1000, 100}, 48, kWhite, collapsible ? "Test banner, collapsible" : "Test banner");
  });
  strip_->Keep();
  // The new strip takes on the remembered flag, so a Fill after Show(false) stays hidden.
  Show(shown_);
}

void TestBanner::Show(bool shown) {
  // Kept even while there is no strip, for the next Fill to apply.
  shown_ = shown;
  if (strip_) strip_->set_active(shown);
}

}  // namespace platform
