// What a pass gives besides the next level, and which boards may appear on share cards.
#include "game/outcome/pass_rewards.h"

#include <algorithm>

#include "core/preferences.h"
#include "core/reliability.h"
#include "core/secure_prefs.h"
#include "core/theming.h"
#include "core/today.h"
#include "core/widgets.h"
#include "engine/engine.h"
#include "engine/guard.h"
#include "game/dot_game_manager.h"
#include "game/outcome/fail_staging.h"
#include "game/outcome/game_hud.h"
#include "game/outcome/rules/pass_hold.h"
#include "game/rules/core_feel.h"
#include "policy/rules/core_policy.h"
#include "policy/rules/retention_policies.h"
#include "policy/rules/simple_surfaces.h"
#include "progress/journey_day_state.h"
#include "progress/play_time_manager.h"
#include "progress/rules/first_days.h"
#include "remote/policy_bridge.h"

namespace QV {

void DotGameManager::Set_Medal_Header() {
  engine::Guard("DotGameManager.Set_Medal_Header", [this] {
    const int next = qvP->Next_Medal_Level(), level = qvP->current_level;
    QVPolicyBridge::Show_Next_Medal(qvP, hud->d1_header_medal_label);
    if (next < 1) return;
    int previous = 0;
    for (const int medal : qvP->Medal_Ladder())
      if (medal < next) previous = std::max(previous, medal);
    hud->d1_header_progress->amount =
        std::clamp(static_cast<float>(level - previous) / static_cast<float>(std::max(next - previous, 1)), 0.0f, 1.0f);
  });
}

static bool Plays_Own_Flat_Level(const QVPreferences& state) {
  return !state.jj_3d_mode && !state.replay_mode && !state.jj_plus_mode && !state.daily_mode;
}

bool DotGameManager::Share_Board_Ladder() {
  return qvP && !intro_welcome_mode && !outMode && !ppMode && Plays_Own_Flat_Level(*qvP);
}
bool DotGameManager::Share_Board_PP() { return qvP && !intro_welcome_mode && ppMode && Plays_Own_Flat_Level(*qvP); }
bool DotGameManager::Share_Pass_Pose() { return qvP && !ppMode && Plays_Own_Flat_Level(*qvP); }

namespace {

using engine::Colour, engine::Guard, engine::Vec2;

constexpr Colour kBlack{0, 0, 0};
constexpr float kGradeY = 921, kGrade = 176;
constexpr float kRecapY = 729;  // where the board's teaching card stands
constexpr Vec2 kRecap{820, 192};
constexpr float kRecapMargin = 72;  // beside its words

engine::Text& Add_Plate(engine::Object& hud, std::string_view name, float y, Vec2 size, Colour colour,
                        Theme::Type type) {
  engine::Object& plate = engine::Object::Make(name, hud);
  plate.add<engine::Rect>(Vec2{0, y}, size);
  auto& image = plate.add<engine::Image>();
  image.colour = colour;
  image.corner = Theme::kCardCorner;
  image.catches_touches = false;
  engine::Object& label = engine::Object::Make("Words", plate);
  label.add<engine::Rect>(Vec2{}, size);
  auto& words = label.add<engine::Text>();
  words.style = Theme::Style(type);
  words.colour = kBlack;
  return words;
}

}  // namespace

// "S" at the first try, "A" after one or two fails; a forgiven shot costs it.
void PassRewards::Set_Level_Grade() {
  Guard("DotGameManager.Set_Level_Grade", [this] {
    const auto* policy = QVPolicyBridge::StreakFor(qvP);
    if (qvP->replay_mode || qvP->jj_plus_mode || !policy || !policy->first_try_beat_enabled) return;
    if (qvP->fail_count > 2 || outcome->fail->forgiven_this_attempt > 0) return;
    const bool first = qvP->fail_count == 0;
    auto& letter =
        Add_Plate(game->hud->object(), "Level_Rating", kGradeY, {kGrade, kGrade}, kBlack, Theme::Type::Title);
    letter.colour = Theme::PassedGround(qvP->dark_mode);
    letter.set_text(first ? "S" : "A");
    const char* count = first ? "grade_s_count" : "grade_a_count";
    ZSecurePrefs::SetInt(count, ZSecurePrefs::GetInt(count) + 1);
    ZSecurePrefs::Save();
  });
}

// What the install day came to, once, where the pass is held long enough to read it.
void PassRewards::Show_D0_Recap_Pass() {
  using Policy::D0Recap;
  Guard("DotGameManager.Show_D0_Recap_Pass", [this] {
    if (qvP->replay_mode || qvP->jj_plus_mode) return;
    const auto& feel = game->Core_Feel();
    const auto* policy = QVPolicyBridge::StreakFor(qvP);
    const bool enabled = policy && policy->d0_recap_enabled &&
                         !Policy::SimpleSurfaces::Suppressed("d0_recap", feel.Simple, &feel.Policy,
                                                             QVJourneyDayState::Days_Played_Index(qvP));
    const std::string today = Today();
    if (!D0Recap::ShouldShow(enabled, qvP->Days_Since_Install(),
                             ZSecurePrefs::GetString("d0_recap_shown_date") == today) ||
        !D0Recap::ReadableOnPass(Policy::PassHold::BaseSecondsFor(feel.FlatPassHold, &feel.Policy, qvP->current_level)))
      return;
    const int passed = qvP->levels_passed_today + 1;
    const double seconds = qvP->qv_play_time_manager ? qvP->qv_play_time_manager->sessionStartTime : 0;
    std::string text = D0Recap::RecapLine(qvP->current_level, passed, static_cast<int>(seconds) / 60);
    if (const auto streak = D0Recap::StreakLine(passed, qvP->play_streak); !streak.empty()) text += "\n" + streak;
    auto& words =
        Add_Plate(game->hud->object(), "D0_Recap", kRecapY, kRecap, kBlack.WithAlpha(Theme::kQuiet), Theme::Type::Text);
    engine::Object& card = *words.object().parent();
    auto& height = card.add_off<SetHUDHeight>();
    height.text_label = words;
    height.rectT = card.find<engine::Rect>();
    height.canvas_group = card.add<engine::Group>();
    height.set_enabled(true);
    words.object().find<engine::Rect>()->set_size({kRecap.x - 2 * kRecapMargin, 0});
    words.set_text(text);
    Balance(words);
    ZSecurePrefs::SetString("d0_recap_shown_date", today);
    ZSecurePrefs::Save();
  });
}

// Not in the game yet: there is no sheet to share a hard pass with.
void PassRewards::Decide_Pass_Share() { pass_share_offered = false; }
void PassRewards::Show_Pass_Share_View() {}

}  // namespace QV
