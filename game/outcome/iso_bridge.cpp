#include "game/dot_game_manager.h"

namespace QV {

void DotGameManager::Iso_Begin() {}
engine::Vec2 DotGameManager::Logic_Screen(engine::Vec2 pixel) { return pixel; }
engine::Vec2 DotGameManager::Logic_Delta(engine::Vec2 delta) { return delta; }
Ref<engine::Camera> DotGameManager::View_Camera() { return camera_obj; }
bool DotGameManager::Iso_Spin_Applies(const Policy::CorePolicy*, bool) { return false; }
void DotGameManager::Iso_Fail_Spin(const Policy::CorePolicy*, float) {}

}  // namespace QV
