#include "core/preferences.h"
#include "engine/guard.h"
#include "game/dot_game_manager.h"
#include "game/outcome/game_hud.h"
#include "game/outcome/iso_view.h"
#include "game/player_settings.h"
#include "policy/rules/iso_view.h"
#include "remote/policy_bridge.h"

namespace QV {

void DotGameManager::Iso_Begin() {
  QVIsoView::Active = {};
  engine::Guard("DotGameManager.Iso_Begin", [&] {
    if (qvP->face_mode || qvP->jj_3d_mode) return;
    const bool chosen = QVPlayerSettings::View_3D();
    if (Policy::IsoView::On(chosen, QVPolicyBridge::CoreFor<Policy::MechanicsCore>(qvP))) QVIsoView::Begin(*this);
  });
  hud->Place_Words({});
}

engine::Vec2 DotGameManager::Logic_Screen(engine::Vec2 pixel) {
  return QVIsoView::Active ? QVIsoView::Active->Logic_Screen(pixel) : pixel;
}
engine::Vec2 DotGameManager::Logic_Delta(engine::Vec2 delta) {
  return QVIsoView::Active ? QVIsoView::Active->Logic_Delta(delta) : delta;
}
Ref<engine::Camera> DotGameManager::View_Camera() {
  return QVIsoView::Active && QVIsoView::Active->View() ? QVIsoView::Active->View() : camera_obj.ref();
}

}  // namespace QV
