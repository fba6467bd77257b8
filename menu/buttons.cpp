#include "menu/buttons.h"

#include <algorithm>
#include <vector>

#include "base/numbers.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/theme.h"
#include "core/widgets.h"
#include "engine/engine.h"
#include "game/player_settings.h"
#include "menu/ball.h"
#include "menu/daily_entry.h"
#include "menu/menu_manager.h"
#include "menu/rules/chat_button.h"
#include "menu/rules/hand_layout.h"
#include "menu/settings.h"
#include "menu/streak.h"
#include "menu/views/discord_view.h"
#include "platform/games.h"
#include "platform/review.h"
#include "platform/services.h"
#include "platform/share_sheet.h"
#include "policy/rules/core/surfaces.h"
#include "policy/rules/retention_policies.h"
#include "policy/rules/simple_surfaces.h"
#include "progress/journey_day_state.h"
#include "progress/midnight.h"
#include "progress/rules/midnight.h"
#include "remote/experiment_arms.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"

namespace QV {

using engine::Ease, engine::Guard, engine::Tween, engine::Vec2;
using Policy::HandLayout, Policy::MidnightThunder, Policy::MinimalMenu, Policy::SimpleSurfaces, Policy::Text;

namespace {

constexpr float kButtonsAfter = 0.3f;
constexpr float kSmallApart = 342, kSmallRowWide = Theme::kContent - Theme::kDisc;  // from first to last at most

}  // namespace

bool MenuButtons::Leads_Nowhere(std::string_view element) {
  const auto& phone = platform::Services::Get();
  return element == "face" || (element == "leaders" && !phone.games->Exists()) ||
         (element == "share" && !phone.share_sheet->Exists()) || (element == "rate" && !phone.review->Exists());
}

bool MenuButtons::Minimal_Menu_On() {
  if (std::exchange(minimal_menu_decided, true)) return minimal_menu_on;
  minimal_menu_on = Guard("MenuManager.Minimal_Menu_On", false, [this] {
    const bool on =
        MinimalMenu::Active(QVExperiments::Simple_Mode(qvP), QVPolicyBridge::CoreFor<Policy::SurfacesCore>(qvP));
    minimal_menu_day_index = QVJourneyDayState::Days_Played_Index(qvP);
    QVMidnight::Note_Active_Today(qvP);
    return on;
  });
  QVTestLog::Line("SIMPLE", "menu arrival minimal_menu=" + Text(minimal_menu_on) + " day_index=" +
                                Text(minimal_menu_day_index) + " experience_arm=" + QVExperiments::Experience_Arm() +
                                " assigned=" + QVExperiments::Arm("core717"));
  return minimal_menu_on;
}

bool MenuButtons::Nav_Allows(std::string_view element) {
  const bool minimal = Minimal_Menu_On();
  if (Leads_Nowhere(element)) return false;
  if (QVMidnight::On(qvP)) return MidnightThunder::NavShows(element, qvP->level_passed);
  const bool staged = QVJourneyDayState::Stage() != -1;
  return !MinimalMenu::HiddenNow(element, minimal, QVPolicyBridge::CoreFor<Policy::SurfacesCore>(qvP),
                                 minimal_menu_day_index, qvP->first_session && !staged, qvP->current_level);
}

void MenuButtons::Refresh_Minimal_Menu() {
  Guard("MenuManager.Refresh_Minimal_Menu", [this] {
    minimal_menu_decided = false;
    Apply_Minimal_Menu_Layout();
    Set_Nav_Visible(stats_button, Nav_Allows("streak"));
    menu->daily->Set_Daily_Button();
    Set_Face_Button();
    Set_Promo_Button();
    Check_Discord_Display();
    Spread_Small_Buttons();
  });
}

// --- the row of small buttons

void MenuButtons::Check_Discord_Display() {
  const auto& remote = qvP->qv_firebase_manager;
  Set_Nav_Visible(discord_button, remote && remote->show_discord == "on" &&
                                      !Policy::ChatButton::Hidden(remote->discord_promo_strat, qvP->first_session,
                                                                  qvP->total_play_dates, qvP->current_level) &&
                                      Nav_Allows("chat"));
}

void MenuButtons::Discord_Button_Pressed() {
  if (Take_Tap()) QVDiscordView::Open_Chat(qvP);
}

void MenuButtons::Set_Face_Button() {
  Guard("MenuManager.Set_Face_Button", [this] {
    const auto* share = QVPolicyBridge::ShareFor(qvP);
    Set_Nav_Visible(face_button, share && share->face_mode_enabled && Nav_Allows("face"));
  });
}

void MenuButtons::Set_Promo_Button() {
  Set_Nav_Visible(promo_button, qvP->promo_button_enabled && Nav_Allows("promo"));
}

void MenuButtons::Start_Face_Mode() {
  Guard("MenuManager.Start_Face_Mode", [this] { Take_Tap(); });
}

void MenuButtons::Spread_Small_Buttons() {
  std::vector<engine::Object*> shown;
  for (const Part* button : {&share_button, &discord_button, &daily_button, &promo_button, &face_button, &rate_button})
    if ((*button)->active_self()) shown.push_back(button->get());
  const float gaps = static_cast<float>(shown.size()) - 1;
  const float apart = std::min(kSmallApart, kSmallRowWide / std::max(gaps, 1.0f));
  for (std::size_t i = 0; i < shown.size(); ++i) shown[i]->set_x((static_cast<float>(i) - gaps / 2) * apart);
}

// --- the Play row, for either hand

void MenuButtons::Apply_Minimal_Menu_Layout() {
  Guard("MenuManager.Apply_Minimal_Menu_Layout", [this] {
    const bool leaders = Nav_Allows("leaders"), left_handed = Left_Handed();
    Set_Nav_Visible(scores_button, leaders);
    Set_Nav_Visible(rate_button, Nav_Allows("rate"));
    Set_Nav_Visible(share_button, Nav_Allows("share"));
    const bool midnight = QVMidnight::On(qvP);
    auto& scores = *scores_button->find<engine::Rect>();
    auto& play = *play_button->find<engine::Rect>();
    if (!authored) authored = {scores.position().x, play.position().x, play.size()};  // before the first change
    scores.set_position({HandLayout::NavX(authored->scores_x, left_handed), scores.position().y});
    play.set_position(
        {MinimalMenu::PlayButtonX(!leaders, HandLayout::NavX(authored->play_x, left_handed)), play.position().y});
    play.set_size({MidnightThunder::PlayButtonWidth(authored->play_size.x, midnight, !leaders),
                   MidnightThunder::PlayButtonHeight(authored->play_size.y, midnight, !leaders)});
  });
  menu->settings->Apply_Midnight_More_Menu();
}

bool MenuButtons::Left_Handed() {
  return Guard("MenuManager.Left_Handed", false, [this] {
    return HandLayout::IsLeftHanded(
        Policy::OrShipped(QVPolicyBridge::CoreFor<Policy::SurfacesCore>(qvP)).left_hand_mode_enabled,
        QVPlayerSettings::Left_Handed());
  });
}

void MenuButtons::Show_Parts(bool shown) {
  Set_Nav_Visible(main_header, shown);
  Set_Nav_Visible(stats_button, shown && Nav_Allows("streak"));
  Set_Nav_Visible(core_buttons, shown);
  core_buttons->set_y(kButtonsY);
  Apply_Minimal_Menu_Layout();
  menu->streak->Set_Streak_Label();
}

// Every button grows where it stands. Words on it must not overshoot; the ball may.
void MenuButtons::Animate_Start_Views_In(float seconds, bool delay_anim) {
  Logged("Animate_Start_Views_In", [&] {
    const float delay = delay_anim ? kButtonsAfter : 0;
    const auto grow = [&](engine::Object& part) {
      part.set_scale(0);
      Tween::Scale(part, 1, seconds).Ease(Ease::OutCubic).Delay(delay);
    };
    if (!delay_anim) {
      Tween::Scale(menu->ball->hero_main, 1, seconds).Ease(Ease::Spring);
      Tween::MoveLocalY(menu->ball->hero_main, MenuBall::kHeroY, seconds).Ease(Ease::Spring);
    }
    for (const auto& group : {core_buttons.ref(), main_header.ref()})
      for (engine::Object* part : group->children()) grow(*part);
    grow(*stats_button);
  });
}

}  // namespace QV
