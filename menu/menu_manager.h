#pragma once
#include "menu/menu_room.h"

namespace QV {

class Announcements;
class ArrivalCards;
class DailyEntry;
class FailScreen;
class JumpAheadEntry;
class MenuBall;
class MenuButtons;
class MenuLaunch;
class MenuMedals;
class MenuPlay;
class MenuPromotions;
class MenuReplay;
class MenuSettings;
class MenuSkips;
class MenuStage;
class MenuStreak;
class PassScreen;
class QVLightDarkModeController;
class SocialButtons;

// The front of the menu, one for each load of its scene: what every arrival does, and the way to each room.
class MenuManager final : public MenuComponent {
 public:
  SceneRef<QVLightDarkModeController> qv_light_dark_mode_controller{this, "qv_light_dark_mode_controller"};

  // --- the rooms behind, for each other, the scene and the cards
  SceneRef<MenuStage> stage{this, "stage"};
  SceneRef<MenuBall> ball{this, "ball"};
  SceneRef<MenuButtons> buttons{this, "buttons"};
  SceneRef<MenuLaunch> cold_launch{this, "cold_launch"};
  SceneRef<MenuPlay> play{this, "play"};
  SceneRef<FailScreen> fail_screen{this, "fail_screen"};
  SceneRef<PassScreen> pass_screen{this, "pass_screen"};
  SceneRef<MenuSkips> skips{this, "skips"};
  SceneRef<MenuMedals> medals{this, "medals"};
  SceneRef<MenuStreak> streak{this, "streak"};
  SceneRef<MenuReplay> replay{this, "replay"};
  SceneRef<DailyEntry> daily{this, "daily"};
  SceneRef<JumpAheadEntry> jump_ahead{this, "jump_ahead"};
  SceneRef<MenuSettings> settings{this, "settings"};
  SceneRef<SocialButtons> social{this, "social"};
  SceneRef<ArrivalCards> cards{this, "cards"};
  SceneRef<MenuPromotions> promotions{this, "promotions"};
  SceneRef<Announcements> announcements{this, "announcements"};

  // --- everything in line with the state (refresh.cpp)
  void Initial_States();
  void Check_Activated_States();
  void Offer_What_Waits();  // once the menu is let go
  void Follow_Config();     // records that came while the menu stood

 protected:
  void OnStart() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  void Arrive();
  void From_Game();
  void After_Fail();
  void After_Pass();
  void After_Other();
  void Freshen_Ads();
  void Init_Setup();
  void Save_Stats();

  bool load_once = false;
};

}  // namespace QV
