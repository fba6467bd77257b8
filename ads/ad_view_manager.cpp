#include "ads/ad_view_manager.h"

#include "ads/banner_room.h"
#include "core/preferences.h"
#include "engine/interface.h"

namespace QV {

void QV_Ad_View_Manager::Make() {
  engine::Object::Build("QV_Ad_View_Manager", {}, [](engine::Object& root) {
    root.add<engine::Canvas>(engine::Stack::Scene);
    // Only room: the scene's own ground, which changes its colour, shows round the banner.
    engine::Object& strip = engine::Object::Make("ad_view_background", root);
    strip.add<engine::Rect>();
    strip.set_active(false);
    root.add<QV_Ad_View_Manager>().ad_view_background = strip;
  }).Keep();
}

void QV_Ad_View_Manager::OnEnable() {
  Check_QVP();
  qvP->qv_ad_view_manager = this;
  BannerRoom::Lay_Strip(*ad_view_background->find<engine::Rect>());
}

}  // namespace QV
