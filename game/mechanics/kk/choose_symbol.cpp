// What the boards with queues on several sides share: the sign that the player chooses, and whether queues have gaps.
#include "core/preferences.h"
#include "core/reliability.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/outcome/game_hud.h"
#include "policy/rules/core/feel.h"
#include "policy/rules/core/mechanics.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

constexpr const char* KKChooseSymbolPath = "KK/kk_choose_symbol";
constexpr engine::Vec2 KKChooseSymbolFromTop{-534.5f, -234.6f};  // beside the logo, also on a wide screen
constexpr float KKChooseSymbolDefaultSize = 79.2f;
constexpr float kLogoX = -510, kLogoBesideSymbolX = -400;

}  // namespace

bool DotGameManager::KK_Queue_Gaps() {
  return engine::Guard("DotGameManager.KK_Queue_Gaps", true, [&] {
    return Policy::OrShipped(QVPolicyBridge::CoreFor<Policy::MechanicsCore>(qvP)).kk_queue_gaps;
  });
}

void DotGameManager::KK_Show_Choose_Symbol(bool show) {
  engine::Guard("DotGameManager.KK_Show_Choose_Symbol", [&] {
    const auto& core = Policy::OrShipped(QVPolicyBridge::CoreFor<Policy::FeelCore>(qvP));
    show = show && qvP->Whose_Attempt() != Whose::Round && !intro_welcome_mode && core.kk_choose_symbol;
    if (show && !kk_choose_symbol) {
      const auto picture = engine::Picture::Load(KKChooseSymbolPath);
      if (!picture)
        return QVReliability::ReportOncePerLaunch("kk_choose_symbol_sprite", "DotGameManager.KK_Show_Choose_Symbol",
                                                  "no picture KK/kk_choose_symbol");
      engine::Object& symbol = Object::Make("KK_Choose_Symbol", hud->object());
      const float size = core.corner_logo_size > 0 ? core.corner_logo_size : KKChooseSymbolDefaultSize;
      auto& place = symbol.add<engine::Rect>();
      place.set_anchors({0.5f, 1}, {0.5f, 1});
      place.set_position(KKChooseSymbolFromTop);
      place.set_size({size, size});
      auto& image = symbol.add<engine::Image>();
      image.picture = picture;
      image.catches_touches = false;
      symbol.ToBack();
      kk_choose_symbol = image;
    }
    KK_Theme_Choose_Symbol();
    if (kk_choose_symbol) kk_choose_symbol->object().set_active(show);
    hud->jj_logo_rect->set_position({show ? kLogoBesideSymbolX : kLogoX, hud->jj_logo_rect->position().y});
  });
}

void DotGameManager::KK_Theme_Choose_Symbol() {
  if (kk_choose_symbol) kk_choose_symbol->colour = hud->jj_logo->colour;
}

}  // namespace QV
