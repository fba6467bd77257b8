#include "admin/admin_testing_view.h"
#include "admin/page.h"
#include "admin/tester_choice.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "menu/buttons.h"
#include "menu/daily_entry.h"
#include "menu/menu_manager.h"
#include "policy/rules/core_policy.h"
#include "remote/policy_bridge.h"

namespace QV {

void QVAdminTestingView::Draw_Modes_Tab(Page& page) {
  using View = QVAdminTestingView;
  static constexpr struct {
    const char* title;
    void (View::*draw)(Page&, const Menu&);
  } kFolds[] = {{"EXPERIENCE  -  7.1.7 core717", &View::Draw_Experience_Card},
                {"MIDNIGHT-THUNDER  -  7.1.7 midnight717", &View::Draw_Midnight_Card},
                {"DEROZEDARODIV  -  7.1.7 phoenix717", &View::Draw_Phoenix_Card},
                {"HOUSE ADS  -  7.1.7", &View::Draw_House_Ads_Card},
                {"SHARE CARDS  -  7.1.7", &View::Draw_Share_Cards_Card},
                {"PUSH COPY  -  7.1.7 pushcopy717", &View::Draw_Push_Copy_Card},
                {"STICKY MONKEY  -  7.1.7", &View::Draw_Sticky_Monkey_Card},
                {"JUMP AHEAD  -  7.1.7 jump717", &View::Draw_Jump_Ahead_Card},
                {"JOURNEY DAY  -  7.1.7 staged reveal", &View::Draw_Journey_Day_Card},
                {"FACE CAMERA AND GESTURE", &View::Draw_Mode_Launch_Card},
                {"LIVE STATE", &View::Draw_Live_State_Card},
                {"TESTER OVERRIDES  -  ads, offers, banners", &View::Draw_Tester_Overrides}};
  const Menu menu = engine::FindAny<MenuManager>();
  for (const auto& fold : kFolds)
    if (page.Fold(fold.title)) (this->*fold.draw)(page, menu);
}

const Policy::CorePolicy& QVAdminTestingView::Core() const { return Policy::OrShipped(QVPolicyBridge::CoreFor(qvP)); }

void QVAdminTestingView::Draw_Choice(Page& page, const TesterChoice& choice) {
  page.Choices<std::string_view>(
      choice.values,
      {choice.allowed, choice.current,
       [choice](std::string_view value) { return choice.before + std::string(choice.label(value)); },
       [this, choice](std::string_view value) {
         status = choice.set(value) ? choice.done(value)
                                    : "Could not set " + std::string(choice.feature) + " - see the console.";
       }},
      choice.height, choice.size);
}

PanelButton QVAdminTestingView::Exit_Test_Button() {
  return {"EXIT TEST - RESTORE MY DATA (closes the app)", [this] { Exit_Test_Mode(); }};
}

void QVAdminTestingView::Draw_Mode_Launch_Card(Page& page, const Menu& menu) {
  const bool here = static_cast<bool>(menu);
  page.Card();
  page.Heading("FACE CAMERA — shoot with your head");
  page.Pairs({Launcher("Daily challenge", here, [menu] { menu->daily->Enter_Daily_Mode(); }),
              Launcher("FACE CAMERA", here, [menu] { menu->buttons->Start_Face_Mode(); })});
  page.Note("Compiled out for this build (JJ_INPUT_PROTOTYPES).");
  page.Note(here ? "FACE CAMERA is forced past its remote flag, as nothing else reaches it. Grant the camera and move "
                   "your head up to fire. HEAD UP fires on upward travel only, ANY MOTION on movement in any "
                   "direction; switching takes effect on the next frame. The readings update live while the panel is "
                   "minimised."
                 : "Greyed because you are not on the Menu scene. Go back to the menu and reopen this panel.");
  page.End_Card(16);
}

}  // namespace QV
