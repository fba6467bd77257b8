#include "ads/ad_view_manager.h"

#include "ads/banner_room.h"
#include "core/preferences.h"
#include "core/widgets.h"
#include "engine/interface.h"

namespace QV {
namespace {

constexpr int kOverTheScene = 100;  // and under cards

}  // namespace

void QV_Ad_View_Manager::Make() {
  engine::Object::Build("QV_Ad_View_Manager", {}, [](engine::Object& root) {
    root.add<engine::Canvas>(engine::Stack::Scene, kOverTheScene);
    auto& look = root.add<QVLightDarkModeController>();
    auto& strip = Widgets(root, look).Plate("ad_view_background", {}, {}, Widgets::Ink::Ground, 1, 0);
    strip.object().set_active(false);
    root.add<QV_Ad_View_Manager>().ad_view_background = strip.object();
  }).Keep();
}

void QV_Ad_View_Manager::OnEnable() {
  Check_QVP();
  qvP->qv_ad_view_manager = this;
  BannerRoom::Lay_Strip(*ad_view_background->find<engine::Rect>());
}

}  // namespace QV
