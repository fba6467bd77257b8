// The hub's words, the corner logo and what is tinted with it.
#include "base/numbers.h"
#include "core/medal_pictures.h"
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
#include "progress/rules/jump_ahead.h"
#include "progress/rules/medals.h"

namespace QV {

using engine::Guard;

namespace {
constexpr float kWidestWord = 0.78f;  // of the hub; what is wider bends round its edge
}

void DotGameManager::Place_Centre_Label() {
  if (!centre_label) return;
  Guard("DotGameManager.Place_Centre_Label", [this] {
    engine::Object& label = centre_label->object();
    if (!centre_label_home) centre_label_home = label.position();
    label.set_position(qvP->Whose_Attempt() == Whose::Daily ? engine::Vec3{0, 0, centre_label_home->z}
                                                            : *centre_label_home);
  });
}

void DotGameManager::Show_Jump_Tries() {
  if (!centre_label || !centre_label_2) return;
  Guard("DotGameManager.Show_Jump_Tries", [this] {
    const int left = QVJumpAhead::Tries_Left(qvP);
    centre_label->set_text(Policy::Text(left));
    centre_label->style.size = 18.6f;
    centre_label_2->set_text(Policy::JumpAhead::TriesLeftLabel(left));
    centre_label_2->style.size = 2.9f;
    Place_Centre_Label();
  });
}

void DotGameManager::Say_On_Hub(std::string_view verdict, float size) {
  if (!word_before_verdict) word_before_verdict = centre_label_2->text();
  centre_label_2->set_text(verdict);
  centre_label_2->style.size = size;
  const float width = centre_label_2->PreferredWidth(verdict);
  const float room = kWidestWord * centre_dot->find<engine::Sprite>()->size.x;
  if (width > room) centre_label_2->style.size *= room / width;
}

void DotGameManager::Take_Verdict_Back() {
  if (qvP->Whose_Attempt() == Whose::JumpAhead) return Show_Jump_Tries();
  if (!word_before_verdict) return;
  centre_label_2->set_text(*word_before_verdict);
  centre_label_2->style.size = centre_label_2_home_size;
  word_before_verdict.reset();
}

void DotGameManager::Restore_Time_Card_Home() {
  if (!time_card_home) return;
  const auto card = hud->time_card.ref();
  engine::Cancel(card);
  card->find<engine::Rect>()->set_position(time_card_home->at);
  card->set_scale(time_card_home->scale);
}

bool DotGameManager::GetContrastingColor(std::string_view hex) {
  const engine::Colour colour = Parse_Colour(hex.substr(1));
  return Policy::Contrast::Luminance(colour.r, colour.g, colour.b) > 0.5;
}

void DotGameManager::Setup_Logo_Colors() {
  const bool light =
      qvP->custom_background_color.empty() ? !qvP->dark_mode : GetContrastingColor("#" + qvP->custom_background_color);
  hud->Tint(light ? engine::Colour{0, 0, 0} : engine::Colour{1, 1, 1});
}

void DotGameManager::Show_Corner_Logo() {
  if (!qvP || !hud) return;
  Guard("DotGameManager.Show_Corner_Logo", [this] {
    const float size = Core_Feel().Policy.corner_logo_size;
    if (size <= 0 || qvP->Whose_Attempt() == Whose::Round) return;
    hud->d1_header->set_active(false);
    hud->jj_logo_rect->set_size({size, size});
    hud->jj_object->set_active(true);
  });
}

void DotGameManager::Jj_logo_pressed() {
  Check_QVP();
  if (game_over) return;
  qvP->Menu_Tap();
  qvP->Debug("Jj_logo_pressed()");
  if (qvP->Whose_Attempt() != Whose::Round) return qvP->LoadNextSceneAsync("Menu");
  if (qvP->rounds_v2_run) qvP->rounds_run_over = true;
  qvP->LoadNextSceneAsync("Dudi");
}

bool DotGameManager::Show_Medal_On(Object& dot) {
  if (!qvP->On_Own_Level()) return false;
  const int arc = Policy::MedalArc::ArcWonByPassing(qvP->current_level);
  const auto medal = arc < 0 ? nullptr : qvP->Medal_Image(arc);
  const auto disc = dot.find<engine::Sprite>();
  if (!medal || !disc) return false;
  disc->picture = Inlay_Medal(*medal, BoardColours::Of(*qvP).ink);
  disc->colour = {1, 1, 1};
  if (const auto number = dot.find_in_children<engine::Text>(true)) number->object().set_active(false);
  return true;
}

}  // namespace QV
