// The card that teaches, and the first hint.
#include <algorithm>
#include <cmath>

#include "core/alert_view_manager.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/outcome/game_hud.h"
#include "policy/rules/iso_view.h"
#include "progress/phoenix.h"

namespace QV {
namespace {

using engine::Ease, engine::Guard, engine::Tween;
using Policy::JJ2Ladder;

constexpr float kSlideSeconds = 0.1f, kLeaveSeconds = 0.2f;
constexpr float kCardMargins = 246;  // beside the text, together
constexpr float kBobBy = 25, kBobSeconds = 0.75f;
constexpr float kMilestoneSeconds = 4;
constexpr float kFadeSeconds = 0.15f, kBelowCard = 16;  // canvas units between it and the last dot that is seen
constexpr std::string_view kNews = "NEW! ";  // not to who has passed the level, or another with the same news

float Off_Screen() { return 2 * static_cast<float>(engine::Screen::width()); }

}  // namespace

void GameHud::Set_Instruction_Card(std::string_view given, float removal_delay, bool once_per_level) {
  const auto row_text = jj2_own_card ? std::string(given) : JJ2Ladder::RowCard(given).value_or("");
  std::string text = QVPhoenix::Shown_Text(qvP, row_text);
  if (text.starts_with(kNews)) {
    news = text.substr(kNews.size());
    if (qvP->Attempt_Level() < qvP->current_level || DotGameManager::Has_Learnt(news)) text = news;
  }
  if (text.empty() || (qvP->Whose_Attempt() == Whose::Round && !jj2_own_card) ||
      (once_per_level && !dot_game_manager->retry_last_dot && qvP->fail_count > 0))
    return;

  const auto card = instruction_card.ref();
  const auto slide_in = [this, card, text] {
    instruction_text->set_text(text);
    Fit_Instruction_Card();
    card->set_x(-Off_Screen());
    Tween::MoveLocalX(card, 0, kSlideSeconds).Ease(Ease::InOutQuad);
  };
  engine::Cancel(card_removal_id);
  engine::Cancel(card);
  const bool in_sight = card->active_self() && std::fabs(card->position().x) < Off_Screen() / 2;
  card->set_active(true);
  if (in_sight)
    Tween::MoveLocalX(card, Off_Screen(), kSlideSeconds).Ease(Ease::InOutQuad).Then(slide_in);
  else
    slide_in();
  if (removal_delay > 0) card_removal_id = After(removal_delay, [this] { Take_Instruction_Card_Away(); });
}

void GameHud::Take_Instruction_Card_Away() {
  const auto card = instruction_card.ref();
  if (!card->active_self()) return;
  engine::Cancel(card_removal_id);
  engine::Cancel(card);
  Tween::MoveLocalX(card, Off_Screen(), kLeaveSeconds).Ease(Ease::OutQuad).Then([card] { card->set_active(false); });
}

void GameHud::Fit_Instruction_Card() {
  Guard("DotGameManager.Fit_Instruction_Card", [this] {
    const auto& text = *instruction_text;
    const auto rect = instruction_card->find<engine::Rect>();
    const float width = text.PreferredWidth(text.text()) + kCardMargins;
    rect->set_size({width, rect->size().y});
    instruction_card->set_scale(static_cast<float>(Policy::IsoView::CardScale(width, engine::Screen::canvas().x)));
  });
}

// Every fifth level or so, where no card has to teach.
void GameHud::JJ2_Milestone_Card(int level) {
  Guard("DotGameManager.JJ2_Milestone_Card", [&] {
    if (dot_game_manager->jj2_row.Teaches || !qvP->On_Own_Level()) return;
    const auto card = JJ2Ladder::MilestoneCard(level);
    if (card) Set_Own_Card(*card, kMilestoneSeconds);
  });
}

void GameHud::Set_Own_Card(std::string_view text, float removal_delay) {
  jj2_own_card = true;
  Guard("DotGameManager.Set_Own_Card", [&] { Set_Instruction_Card(text, removal_delay, removal_delay > 0); });
  jj2_own_card = false;
}

// Or further from the board's middle than a card above it.
bool GameHud::Under_Card(const engine::Object& dot, const engine::Object& card) const {
  if (!card.active_self()) return false;
  const auto camera = dot_game_manager->View_Camera();
  const engine::Vec3 middle = camera->WorldToScreen(dot.world_position());
  const float radius = Mechanic::Disc(dot).radius * camera->PixelsPerUnit(middle.z);
  const engine::Box2 box = card.find<engine::Rect>()->on_screen();
  const bool above = box.centre().y > static_cast<float>(engine::Screen::height()) / 2;
  return above && middle.y + radius > box.y - kBelowCard * engine::Screen::pixels_per_unit() &&
         std::fabs(middle.x - box.centre().x) < box.width / 2 + radius;
}

void GameHud::OnLateFrame() {
  const DotGameManager& game = *dot_game_manager;
  const float step = engine::Time::delta() / kFadeSeconds;
  for (const auto* dots : {&game.dot_queue_raw, &game.blank_top_dot_queue, &game.blanks_dropping})
    for (const auto& dot : *dots) {
      const auto disc = dot ? dot->find<engine::Sprite>() : nullptr;
      if (!disc) continue;
      const bool covered = Under_Card(*dot, *instruction_card) || Under_Card(*dot, *time_card);
      if (!covered && disc->tint.a == 1) continue;  // others may fade its words
      disc->tint.a = std::clamp(disc->tint.a + (covered ? -step : step), 0.0f, 1.0f);
      if (const auto number = dot->find_in_children<engine::Text>()) number->tint.a = disc->tint.a;
    }
}

void GameHud::First_Levels_Instruct() {
  const auto hint = first_try_instruct.ref();
  hint->set_active(true);
  Tween::MoveLocalY(hint, hint->position().y + kBobBy, kBobSeconds).Ease(Ease::InOutSine).PingPong();
}

void GameHud::Create_Pre_Game_Progress_HUD(std::string_view message, float seconds) {
  if (!qvP->On_Own_Level()) return;
  Guard("DotGameManager.Create_Pre_Game_Progress_HUD",
        [&] { qvP->qv_alert_view_manager->Show_Toast(message, seconds); });
}

}  // namespace QV
