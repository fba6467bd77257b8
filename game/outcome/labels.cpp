// The hub's words, the corner logo, the header and what is tinted with them.
#include <algorithm>

#include "base/numbers.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/theming.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/outcome/dot_light_dark_manager.h"
#include "game/outcome/game_hud.h"
#include "game/rules/core_feel.h"
#include "policy/rules/game_look.h"
#include "progress/jump_ahead.h"
#include "progress/medal_label.h"
#include "progress/rules/jump_ahead.h"

namespace QV {

using engine::Guard;

namespace {
constexpr float kWidestWord = 0.78f;  // of the hub; what is wider bends round its edge
constexpr float kSunk = 0.92f, kSinkSeconds = 0.07f;
}  // namespace

void GameHud::Place_Centre_Label() {
  const auto number = dot_game_manager->centre_label.ref();
  if (!number) return;
  Guard("DotGameManager.Place_Centre_Label", [&] {
    engine::Object& label = number->object();
    if (!centre_label_home) centre_label_home = label.position();
    label.set_position(qvP->Whose_Attempt() == Whose::Daily ? engine::Vec3{0, 0, centre_label_home->z}
                                                            : *centre_label_home);
  });
}

void GameHud::Show_Jump_Tries() {
  const auto number = dot_game_manager->centre_label.ref(), word = dot_game_manager->centre_label_2.ref();
  if (!number || !word) return;
  Guard("DotGameManager.Show_Jump_Tries", [&] {
    const int left = QVJumpAhead::Tries_Left(qvP);
    number->set_text(Policy::Text(left));
    number->style.size = 18.6f;
    word->set_text(Policy::JumpAhead::TriesLeftLabel(left));
    word->style.size = 2.9f;
    Place_Centre_Label();
  });
}

void GameHud::Say_On_Hub(std::string_view verdict, float size) {
  engine::Text& word = *dot_game_manager->centre_label_2;
  if (!word_before_verdict) word_before_verdict = word.text();
  word.set_text(verdict);
  word.style.size = size;
  const float width = word.PreferredWidth(verdict);
  const float room = kWidestWord * dot_game_manager->centre_dot->find<engine::Sprite>()->size.x;
  if (width > room) word.style.size *= room / width;
}

void GameHud::Take_Verdict_Back() {
  if (qvP->Whose_Attempt() == Whose::JumpAhead) return Show_Jump_Tries();
  if (!word_before_verdict) return;
  dot_game_manager->centre_label_2->set_text(*word_before_verdict);
  dot_game_manager->centre_label_2->style.size = centre_label_2_home_size;
  word_before_verdict.reset();
}

void GameHud::Restore_Time_Card_Home() {
  if (!time_card_home) return;
  const auto card = time_card.ref();
  engine::Cancel(card);
  card->find<engine::Rect>()->set_position(time_card_home->at);
  card->set_scale(time_card_home->scale);
}

bool GameHud::GetContrastingColor(std::string_view hex) {
  const engine::Colour colour = Parse_Colour(hex.substr(1));
  return Policy::Contrast::Luminance(colour.r, colour.g, colour.b) > 0.5;
}

void GameHud::Setup_Logo_Colors() {
  const bool light =
      qvP->custom_background_color.empty() ? !qvP->dark_mode : GetContrastingColor("#" + qvP->custom_background_color);
  Tint(light ? engine::Colour{0, 0, 0} : engine::Colour{1, 1, 1});
}

void GameHud::Show_Corner_Logo() {
  Guard("DotGameManager.Show_Corner_Logo", [this] {
    const float size = dot_game_manager->Core_Feel().Policy.corner_logo_size;
    if (size <= 0 || qvP->Whose_Attempt() == Whose::Round) return;
    d1_header->set_active(false);
    jj_logo_rect->set_size({size, size});
    jj_object->set_active(true);
  });
}

void GameHud::Sink_Logo(bool held) {
  for (const auto& logo : {jj_object.ref(), plus_object.ref(), d1_header.ref()})
    engine::Tween::Scale(logo, held ? kSunk : 1, kSinkSeconds);
}

void GameHud::Jj_logo_pressed() {
  if (dot_game_manager->game_over) return;
  qvP->Menu_Tap();
  qvP->Debug("Jj_logo_pressed()");
  if (qvP->Whose_Attempt() != Whose::Round) return qvP->LoadNextSceneAsync("Menu");
  if (qvP->rounds_v2_run) qvP->rounds_run_over = true;
  qvP->LoadNextSceneAsync("Dudi");
}

void GameHud::Back_Pressed() {
  if (jj_object->active() || plus_object->active()) Jj_logo_pressed();
}

void GameHud::Set_Medal_Header() {
  Guard("DotGameManager.Set_Medal_Header", [this] {
    const int next = qvP->Next_Medal_Level(), level = qvP->current_level;
    Show_Next_Medal(qvP, d1_header_medal_label);
    if (next < 1) return;
    int previous = 0;
    for (const int medal : qvP->Medal_Ladder())
      if (medal < next) previous = std::max(previous, medal);
    d1_header_progress->amount =
        std::clamp(static_cast<float>(level - previous) / static_cast<float>(std::max(next - previous, 1)), 0.0f, 1.0f);
  });
}

}  // namespace QV
