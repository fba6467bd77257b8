#pragma once
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/component.h"
#include "policy/rules/experiments.h"
#include "progress/rules/share_cards.h"

namespace QV {

class MenuManager;
class PanelPage;
class PanelPen;
struct PanelButton;
struct TesterChoice;

// The panel of development and tester builds: the rest of the game knows only core/testers.h. Each group below has a
// source file of its own.
class QVAdminTestingView final : public QVComponent {
 public:
  // --- the shell (shell.cpp)
  QVAdminTestingView();
  ~QVAdminTestingView() override;
  enum Tab { Journey, Modes, Views };
  Tab tab = Journey;
  std::string status;    // under the tabs: what came of the last action
  bool peeking = false;  // minimised: the game can be played
  void Close_Panel();

  // --- the real save, parked while a test runs (save_parking.cpp)
  static bool Test_Active();
  static void Parking(const std::function<void()>& act);  // whatever this writes: all that the panel sets off
  static void Snapshot_Real_Save();
  static bool Restore_Real_Save();  // false: none is parked
  static void Wipe();
  bool Restore_To_Normal();  // and every test mode off; true: the panel has closed
  void Exit_Test_Mode();     // the modes stay

  // --- players made up (scenarios.cpp)
  static constexpr std::string_view kExpJourney = "Exp. user journey";  // the section of a typical first month
  struct Scenario {
    std::string Section, Name, Describes;
    std::function<void()> Apply;  // writes the player's state after the wipe
    bool KeepModes = false;       // the choices of the modes tab stay
  };
  static std::vector<Scenario> Build_Scenarios();
  static Scenario Climb_New_User_Scenario();
  static Scenario Climb_Wall_Scenario(int rest_fails);
  static Scenario Jump_New_User_Scenario();
  const Scenario* Find_Scenario(std::string_view name) const;
  void Apply_And_Quit(const Scenario& scenario);

 protected:
  void OnStart() override;
  void OnFrame() override;

 private:
  using Menu = Ref<MenuManager>;  // empty outside the menu
  using Page = PanelPage;
  struct Shown;

  void Draw_Panel_GUI();
  void Draw_Shell();
  float Draw_Header(const PanelPen& pen, float width);
  void Draw_Body();
  void Attempt(const std::function<void()>& act);  // a failure folds everything and is told
  void Choose_Tab(Tab chosen);
  void Scroll_To_Top();
  void Fresh_Install_Pressed();
  float Bottom_Reserve_Px();
  void Run_Pending_Spawn();
  static void Park(const std::string& save);
  void Quit_Soon();

  // --- opening things: the panel hides, and the action runs on the next frame (views_tab.cpp)
  void Spawn(std::string_view label, std::function<void()> action);
  void Spawn_Test(std::string_view label, std::function<void()> action);  // what comes of it later isn't earned
  PanelButton Launcher(std::string_view label, bool available, std::function<void()> action);
  void Draw_Views_Tab(Page& page);

  void Draw_Journey_Tab(Page& page);
  void Draw_Exp_Journey_Steps(Page& page);

  // --- the modes tab and its cards (modes_tab.cpp, cards/)
  void Draw_Modes_Tab(Page& page);
  void Draw_Choice(Page& page, const TesterChoice& choice);
  PanelButton Exit_Test_Button();
  const Policy::CorePolicy& Core() const;
  void Draw_Experience_Card(Page& page, const Menu& menu);
  void Draw_Midnight_Card(Page& page, const Menu& menu);
  void Draw_Phoenix_Card(Page& page, const Menu& menu);
  void Draw_House_Ads_Card(Page& page, const Menu& menu);
  void Draw_House_Promo_Row(Page& page, const char* format, const std::string& name);
  void Draw_House_Ad_Buttons(Page& page);
  void Draw_Share_Cards_Card(Page& page, const Menu& menu);
  void Draw_Share_Readings(Page& page);
  void Draw_Pass_Share(Page& page);
  void Draw_Tenure_Share(Page& page);
  void Share_Real_Card(std::string_view kind, const char* what);
  void Share_Test_Card(const Policy::ShareCards::Moment& moment, const char* what);
  void Invite_To_First_Wall();
  void Draw_Push_Copy_Card(Page& page, const Menu& menu);
  void Draw_Sticky_Monkey_Card(Page& page, const Menu& menu);
  void Draw_Jump_Ahead_Card(Page& page, const Menu& menu);
  void Draw_Jump_Choice(Page& page, const std::string& task);
  void Draw_Jump_Test(Page& page, const std::string& task);
  void Draw_Journey_Day_Card(Page& page, const Menu& menu);
  void Draw_Surfaces(Page& page, int days_played_index, bool first_session);
  void Draw_Mode_Launch_Card(Page& page, const Menu& menu);
  void Draw_Live_State_Card(Page& page, const Menu& menu);
  void Draw_Banner_Buttons(Page& page);
  void Draw_Tester_Overrides(Page& page, const Menu& menu);

  std::vector<Scenario> scenarios;
  std::string open_section;  // of the journey tab
  std::map<std::string, bool, std::less<>> fold_open;
  std::function<void()> pending_spawn;
  std::unique_ptr<Shown> shown;  // what is drawn now
};

// Opens the panel after five quick presses in the top left corner.
class QVAdminTestingGesture final : public engine::Component {
 public:
  static constexpr int RequiredTaps = 5;
  static void Install();  // once the first scene has loaded; does nothing in a build for players

  int tap_count = 0;
  double tap_last = 0;  // real seconds since the start

 protected:
  void OnFrame() override;
};

}  // namespace QV
