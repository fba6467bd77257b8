// Our own ads in the slots of paid ones.
#include "ads/house_ads.h"

#include "ads/ad_view_manager.h"
#include "ads/advertising_manager.h"
#include "ads/house_ad_view.h"
#include "ads/rules/house_ads.h"
#include "core/ddol.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "core/testers.h"
#include "platform/ads_stand_in.h"
#include "tests/remote/online.h"

namespace QV {
namespace {

class HouseAdsInPlay : public OnlineTest {
 protected:
  HouseAdsInPlay() {
    service.ads.exists = true;
    Configure({{"core_v1", R"({"policy_id":"a","house_ads_enabled":true,"house_ads_android":true})"}});
  }
  ~HouseAdsInPlay() override { QVTesters::Compiled_On = false; }

  void Launch_With_Art(double seconds = 2) {
    Launch(seconds);
    for (const auto format : Policy::HouseAds::Formats)
      QVHouseAds::Campaign(format) = {{"HouseApps/jj", "HouseApps/jj2"}, "https://apps.example/android/jj"};
  }
  static Ref<QVHouseAdView> Card() { return engine::FindAny<QVHouseAdView>(); }
  static bool Shows(std::string_view format, bool paid = false) {
    return QVHouseAds::Should_Show(state(), format, paid);
  }
  int closed = 0;
  bool Show(std::string_view format = "interstitial") {
    return QVHouseAds::Show_Full_Screen(state(), format, [this] { ++closed; });
  }
};

TEST_F(HouseAdsInPlay, TakeASlotOnlyWithArt) {
  Launch();
  EXPECT_FALSE(Shows("interstitial"));
  Launch_With_Art();
  EXPECT_TRUE(Shows("interstitial"));
  EXPECT_FALSE(Shows("interstitial", true));
  QVHouseAds::Campaign("interstitial").artworks = {"HouseApps/missing"};
  EXPECT_FALSE(Shows("interstitial"));

  EXPECT_FALSE(QVHouseAds::Set_Override("house")) << "only for testers";
  QVTesters::Compiled_On = true;
  EXPECT_TRUE(QVHouseAds::Set_Override("house"));
  EXPECT_TRUE(Shows("banner", true));
  EXPECT_FALSE(Shows("interstitial", true));
  EXPECT_TRUE(QVHouseAds::Set_Creative_Override("blank"));
  EXPECT_TRUE(Shows("interstitial", true)) << "a blank card needs none";
}

TEST_F(HouseAdsInPlay, ACardCanBeClosedAfterItsCountdownAndAnswersOnce) {
  Launch_With_Art();
  ASSERT_TRUE(Show());
  EXPECT_FALSE(Show()) << "one at a time";
  EXPECT_TRUE(QVHouseAds::full_screen_up);
  Play(4.5);
  Card()->Close_Pressed();
  EXPECT_TRUE(Card());
  Play(0.6);
  Card()->Close_Pressed();
  EXPECT_FALSE(Card());
  EXPECT_FALSE(QVHouseAds::full_screen_up);
  EXPECT_EQ(closed, 1);

  ASSERT_TRUE(Show("app_open"));
  Card()->Click_Pressed();
  EXPECT_FALSE(Card()) << "at once";
  EXPECT_EQ(service.device.opened.back(), "https://apps.example/android/jj");
  EXPECT_TRUE(state().qv_ddol->ignoreFocus);
  EXPECT_EQ(closed, 2);

  ASSERT_TRUE(Show());
  state().LoadNextSceneAsync("Menu");
  Play(1);
  EXPECT_FALSE(QVHouseAds::full_screen_up) << "the scene ended under it";
  EXPECT_EQ(closed, 3);
}

TEST_F(HouseAdsInPlay, TheStripWaitsForTheLaunchAndStaysThroughScenes) {
  Launch_With_Art(0.3);
  QVHouseAds::Show_Banner(state(), true);
  EXPECT_FALSE(Card()) << "the launch is not over";
  Play(2);
  QVHouseAds::Show_Banner(state(), true);
  const auto strip = Card();
  ASSERT_TRUE(strip);
  strip->Click_Pressed();
  state().LoadNextSceneAsync("Menu");
  Play(1);
  ASSERT_TRUE(strip) << "also when it was followed";
  EXPECT_TRUE(strip->object().active());
  QVHouseAds::Hide_Banner();
  EXPECT_FALSE(strip->object().active());
}

TEST_F(HouseAdsInPlay, WhereThePaidOnesFailOursComeAndLeadOn) {
  service.ads.loads[platform::AdFormat::Interstitial].succeeds = false;
  Launch_With_Art();
  std::vector<AdAnswer> answers;
  state().qv_advertising_manager->Show_Intersitial(false, [&](AdAnswer answer) { answers.push_back(answer); });
  Play(6);
  ASSERT_TRUE(Card());
  EXPECT_TRUE(answers.empty());
  Card()->Close_Pressed();
  EXPECT_EQ(answers, std::vector{AdAnswer::Closed});
}

TEST_F(HouseAdsInPlay, TheOlderOneCanBeClosedAfterThreeSeconds) {
  Launch();
  QV_Ad_View_Manager::Make();
  auto& overlay = *state().qv_ad_view_manager;
  EXPECT_FALSE(overlay.Show_IH_Inter() || overlay.Show_IH_Banner()) << "the overlay has none";
  engine::Object::Build("overlay", {}, [&](engine::Object& root) {
    for (auto* part : {&overlay.in_house_inter, &overlay.in_house_inter_close_button})
      *part = engine::Object::Build("part", root, [](engine::Object&) {});
    engine::Object::Build("progress", root,
                          [&](engine::Object& part) { overlay.in_house_inter_progress = part.add<engine::Image>(); });
  });
  state().first_session = true;
  EXPECT_FALSE(overlay.Show_IH_Inter());
  state().first_session = false;
  EXPECT_TRUE(overlay.Show_IH_Inter());
  Play(2.5);
  EXPECT_FALSE(overlay.in_house_inter_close_button->active());
  Play(1);
  EXPECT_TRUE(overlay.in_house_inter_close_button->active());
  overlay.Close_IH_Inter();
  Play(1);
  EXPECT_FALSE(overlay.in_house_inter->active());
}

}  // namespace
}  // namespace QV
