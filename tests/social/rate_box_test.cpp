#include "social/rate_box.h"

#include <gtest/gtest.h>

#include <utility>

#include "core/reliability.h"
#include "engine/device.h"
#include "platform/stand_ins.h"
#include "social/rate_box_view.h"
#include "tests/phone.h"

namespace RX {
namespace {

// A scene that carries the prompt.
struct RateBoxTest : testing::Test, QV::Phone {
  // Launches so many times; answers at which of them the box came, as "3 6".
  std::string Shown_In(int launches) {
    std::string shown;
    for (int n = 1; n <= launches; ++n)
      if (Start()) shown += (shown.empty() ? "" : " ") + std::to_string(n);
    return shown;
  }
  bool Start() {
    Launch();
    engine::Object::Build("Rate_Box", {}, [this](engine::Object& object) { settings(object.add<RateBox>()); });
    Play(0.2);
    return Box().id();
  }
  bool Event() {
    RateBox::IncreaseEventCount();
    Play(0.2);
    return Box().id();
  }
  static engine::Ref<RateBoxUI> Box() { return engine::FindAny<RateBoxUI>(); }
  std::string Opened() const { return service.device.opened.empty() ? "" : service.device.opened.back(); }

  std::function<void(RateBox&)> settings = [](RateBox& box) { box.displayOnLaunch = true; };
  platform::StandIns service = platform::StandIns::Get();
};

TEST_F(RateBoxTest, ComesAtEverySoManyLaunches) {
  int every = 3;
  bool online = false;
  settings = [&](RateBox& box) {
    box.displayOnLaunch = box.showOnAlternateSessions = true;
    box.alternateSessionCount = every;
    box.requireInternetConnection = online;
  };
  EXPECT_EQ(Shown_In(7), "3 6");
  online = true;  // without a network a launch that would show it does not count
  EXPECT_EQ(Shown_In(4), "");
  service.http.manner.succeeds = true;
  EXPECT_EQ(Shown_In(2), "1");
  every = 0;
  EXPECT_EQ(Shown_In(3), "");
  QV::QVReliability::Flush();
  EXPECT_TRUE(service.crash_reports.received().failures.empty()) << "its plain keys are not taken for damaged ones";
}

TEST_F(RateBoxTest, ComesAtEverySoManyEvents) {
  bool online = false;
  settings = [&](RateBox& box) {
    box.customEventCount = 2;
    box.requireInternetConnection = online;
  };
  EXPECT_FALSE(Start());
  EXPECT_FALSE(Event());
  EXPECT_FALSE(Start());
  EXPECT_TRUE(Event()) << "events count on from launch to launch";

  online = true;
  EXPECT_FALSE(Start());
  EXPECT_FALSE(Event());
  EXPECT_FALSE(Event());
  service.http.manner.succeeds = true;
  EXPECT_TRUE(Event()) << "the one without a network did not count";
}

TEST_F(RateBoxTest, RestsWhenPutOffAndEndsWhenRefused) {
  settings = [](RateBox& box) {
    box.displayOnLaunch = true;
    box.customEventCount = 1;
    box.postponeCooldownInMinutes = 60;
  };
  ASSERT_TRUE(Start());
  Box()->Later();
  Set_Time(2026, 3, 6, 9, 10);
  EXPECT_FALSE(Start());
  EXPECT_TRUE(Event()) << "events do not wait";
  Set_Time(2026, 3, 6, 10, 1);
  ASSERT_TRUE(Start());
  Box()->OptOut();
  Play(1);
  EXPECT_FALSE(Event());
  EXPECT_FALSE(Start());
}

TEST_F(RateBoxTest, ManyStarsLeadToTheStoreAndFewToAMail) {
  settings = [](RateBox& box) {
    box.displayOnLaunch = box.includeGivenRating = box.showAfterUpdateOnAndroid = true;
    box.minRatingToPublish = 4;
    box.toEmail = "us@tarnwick.example";
    box.subject = "My jj 2";
    box.text = "1 + 1";
  };
  ASSERT_TRUE(Start());
  Box()->Stars(2);
  Box()->Rate();
  Box()->Rate();
  EXPECT_EQ(Opened(), "mailto:us@tarnwick.example?subject=My%20jj%202%20%5B2%20Stars%5D&body=1%20%2B%201");
  EXPECT_EQ(service.device.opened.size(), 1u);
  const std::string version = std::exchange(engine::Device::Get().app_version, "3.0.0");
  ASSERT_TRUE(Start()) << "few stars are no reason not to ask again";
  Box()->Stars(4);
  Box()->Rate();
  EXPECT_TRUE(Opened().ends_with("/store/apps/details?id=com.tarnwick.jj2")) << Opened();
  EXPECT_FALSE(Start()) << "this version was rated";
  engine::Device::Get().app_version = "3.1.0";
  EXPECT_TRUE(Start());
  engine::Device::Get().app_version = version;
}

}  // namespace
}  // namespace RX
