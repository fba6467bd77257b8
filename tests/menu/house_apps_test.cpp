// Our other apps in the settings.
#include "core/alert_view_manager.h"
#include "core/card_view.h"
#include "core/preferences.h"
#include "menu/buttons.h"
#include "menu/menu_manager.h"
#include "menu/settings.h"
#include "menu/views/house_apps_row.h"
#include "tests/remote/online.h"

namespace QV {
namespace {

class HouseAppsInTheMenu : public OnlineTest {
 protected:
  static MenuManager& menu() { return *state().menu_manager; }
  void Arrive() {
    Launch();
    state().last_scene = 3;
    state().LoadNextSceneAsync("Menu");
    Play(1);
  }
  void Open_Settings() {
    Tap(menu().buttons->main_header->child("Settings_Button"));
    Play(0.5);
    menu().settings->more_menu->find<engine::ScrollView>()->set_place(1);
    Play(1);
  }
  void Tap(const Ref<engine::Object>& button) {
    const engine::Vec2 at = button->find<engine::Rect>()->on_screen().centre();
    engine::Input::Press(0, at);
    Play(kFrame);
    engine::Input::Release(0);
    Play(0.5);
  }
  // "row_shown jj2", …
  std::vector<std::string> Told() {
    std::vector<std::string> told;
    for (const auto& event : service.analytics.events)
      if (event.name == "house_apps")
        told.push_back(std::get<std::string>(event.parameters.at(0).value) + " " +
                       std::get<std::string>(event.parameters.at(1).value));
    service.analytics.events.clear();
    return told;
  }
  using Lines = std::vector<std::string>;
};

TEST_F(HouseAppsInTheMenu, TheRowOpensAllAppsAndTheirStores) {
  Arrive();
  for (const int opening : {1, 2}) {
    Open_Settings();
    EXPECT_EQ(Told(), opening == 1 ? Lines{"row_shown jj2"} : Lines()) << "shown once for each menu";
    menu().settings->Close_Settings();
    Play(1);
  }
  Open_Settings();
  auto& row = *menu().settings->house_apps_row;
  Tap(row.object().child("Apps_Row"));
  ASSERT_TRUE(row.modal);
  EXPECT_TRUE(state().qv_alert_view_manager->Modal_Card_Showing());

  const auto list = row.modal->child("Ground/Page/Apps/List");
  EXPECT_FALSE(list->child("App_jj2/Get"));
  EXPECT_TRUE(list->child("App_jj2/Here"));
  Play(1);  // the list is read first
  Tap(list->child("App_jj/Get"));
  EXPECT_EQ(service.device.opened, Lines{"https://apps.example/android/jj"});
  Tap(list->child("App_jj/Name"));
  EXPECT_TRUE(row.modal) << "only what lies around the list closes it";
  Tap(row.modal->child("Ground/Page/Close"));
  EXPECT_FALSE(row.modal);
  EXPECT_FALSE(state().qv_alert_view_manager->Modal_Card_Showing());
  EXPECT_EQ(Told(), (Lines{"row_tap jj2", "app_tap jj", "close jj2"}));
}

TEST_F(HouseAppsInTheMenu, TheRowFloatsForAMomentAndRests) {
  Arrive();
  Open_Settings();
  const auto row = menu().settings->house_apps_row->object().child("Apps_Row");
  const auto moves = [&] {
    const float before = row->position().y;
    Play(0.2);
    return row->position().y != before;
  };
  EXPECT_TRUE(moves());
  menu().settings->Help_Pressed();
  Play(1);
  EXPECT_FALSE(moves()) << "under a card";
  engine::FindAny<CardView>()->parent_view->Destroy();
  EXPECT_TRUE(moves());
  Play(4);
  EXPECT_FALSE(moves());
}

TEST_F(HouseAppsInTheMenu, ARemoteListMayNameAppsWithoutAnIconOrAPage) {
  Configure({{"core_v1", R"({"policy_id":"a","house_apps_list":"../jj|Up|out;new|New|soon",
                             "house_apps_android_fallback_url":""})"}});
  Arrive();
  Open_Settings();
  auto& row = *menu().settings->house_apps_row;
  EXPECT_TRUE(row.object().child("Apps_Row/Tile_new/Letters"));
  row.Row_Tapped();
  EXPECT_FALSE(row.modal->child("Ground/Page/Apps/List/App_new/Get"));

  Set_Time(2026, 3, 9);
  Configure({{"core_v1", R"({"policy_id":"b","house_apps_min_level":2})"}});
  Arrive();
  EXPECT_FALSE(menu().settings->house_apps_row);
}

}  // namespace
}  // namespace QV
