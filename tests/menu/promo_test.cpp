// A promotion of the remote configuration.
#include "menu/buttons.h"
#include "menu/menu_manager.h"
#include "menu/views/promo_view.h"
#include "tests/remote/online.h"

namespace QV {
namespace {

class RemotePromotion : public OnlineTest {
 protected:
  void Return_From_Game() {
    state().first_session = false;
    state().last_scene = 2;
    state().LoadNextSceneAsync("Menu");
    Play(1);
  }
  static Ref<QVPromoView> Card() { return engine::FindAny<QVPromoView>(); }
};

TEST_F(RemotePromotion, ComesOnceADayAfterALevel) {
  Launch();
  Return_From_Game();
  EXPECT_FALSE(Card()) << "there is none";

  Set_Time(2026, 3, 8);
  Configure({{"promo_type", "promo_url"}, {"promo_title", "Hello"}, {"promo_URL", "https://a.example"}});
  Launch();
  Play(1);  // the day's own card
  EXPECT_FALSE(Card());
  Return_From_Game();
  ASSERT_TRUE(Card());
  Card()->Promo_Pressed();
  Play(1);
  EXPECT_FALSE(Card());
  EXPECT_EQ(service.device.opened, std::vector<std::string>{"https://a.example"});
  Return_From_Game();
  EXPECT_FALSE(Card()) << "seen today";
}

TEST_F(RemotePromotion, MayPutAButtonInTheMenu) {
  Configure({{"promo_button_url", "https://b.example"}});
  Launch();
  Return_From_Game();
  const auto& button = state().menu_manager->buttons->promo_button;
  ASSERT_TRUE(button->active());
  button->find<PromoButtonController>()->Promo_Button_Pressed();
  EXPECT_EQ(service.device.opened, std::vector<std::string>{"https://b.example"});
}

}  // namespace
}  // namespace QV
